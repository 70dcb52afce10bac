import { type ReactNode, useEffect, useRef } from 'react'
import { useStore } from 'zustand'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Banner, Spinner } from '../../shell/kit/ui'
import { hasSlotJob } from '../shared/slotJobs'
import type { Factory } from './createFactory'
import { ROLE_IMAGE_SLOT } from './factoryState'
import type { SeriesPlan } from './seriesPlan'

/** What keeps the series from being shot, and what the last run ran into. */
export function RunNotices({ factory, plan }: { factory: Factory; plan: SeriesPlan }) {
  const { t } = useI18n()
  const state = useStore(factory.store)
  const { roleError, uploadFailure, skipRoleRef, roleDataUrl, isShooting } = state
  const shootWithoutRole = () => {
    factory.set({ skipRoleRef: true, uploadFailure: null })
    void factory.submitSeries()
  }
  const button = (text: string, onClick: () => void, disabled = isShooting): ReactNode => (
    <button type="button" className="is-action" disabled={disabled} onClick={onClick}>
      {t(text)}
    </button>
  )
  const notices = useRef<HTMLDivElement>(null)
  // The button that was pressed may stand far from here.
  useEffect(() => {
    if (uploadFailure) notices.current?.scrollIntoView?.({ block: 'center' })
  }, [uploadFailure])
  return (
    <div ref={notices} className="qc-stack qc-fac-notice">
      {plan.isRoleRefused && (
        <Banner tone="danger">
          {t('当前视频模型尚未认证角色参考图能力；请更换模型、移除角色图，或选择不带角色图开拍。')}
          {button('就这样不带角色图开拍', () => factory.set({ skipRoleRef: true }))}
        </Banner>
      )}
      {plan.isRoleMissing && <Banner tone="warn">{t('该档为图生视频专享，请先上传参考图')}</Banner>}
      {roleError && <Banner tone="danger">{roleError}</Banner>}
      {roleDataUrl !== null && skipRoleRef && (
        <Banner>
          {t('本组已按你的选择「不带角色图开拍」：这张角色图暂不参与，后面续拍的镜头同样不带。')}
          {button('改回带角色图续拍', () => factory.set({ skipRoleRef: false }))}
        </Banner>
      )}
      {uploadFailure && (
        <Banner tone="danger">
          <p>
            {t('角色图在第 {n} 镜没能上传：{reason}', {
              n: uploadFailure.shotNo,
              reason: uploadFailure.reason,
            })}
          </p>
          <p>
            {t(
              '整组已停下：一镜都没提交，也没有扣费。再点一次开拍按钮就重试，已经传成功的镜不会重复上传；要是一直传不上，多半是这张角色图过期了（角色图只保 3 小时），移除后重新选一张再拍。',
            )}
          </p>
          {button('就这样不带角色图开拍', shootWithoutRole, !plan.canSubmitSeries)}
          <p>{t('（这一组往后每一镜都不带角色图，包括中途停下后的续拍；人物可能变脸）')}</p>
        </Banner>
      )}
      {hasSlotJob(state.roleJobs, ROLE_IMAGE_SLOT) && (
        <p className="qc-hint qc-fac-wait" role="status">
          <Spinner size={14} />
          <span>
            {t(
              '角色图还在压缩，通常一两秒。压完才能开拍——现在开拍每一镜都不带角色图，人物会变脸，钱按秒照扣。',
            )}
          </span>
        </p>
      )}
    </div>
  )
}
