import { ImagePlus, X } from 'lucide-react'
import { type ChangeEvent, useRef } from 'react'
import { useStore } from 'zustand'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Chip, IconButton, Spinner } from '../../shell/kit/ui'
import { hasSlotJob } from '../shared/slotJobs'
import type { Factory } from './createFactory'
import { ROLE_IMAGE_SLOT } from './factoryState'
import type { SeriesPlan } from './seriesPlan'

/** The face that every shot starts from. */
export function RoleImage({ factory, plan }: { factory: Factory; plan: SeriesPlan }) {
  const { t } = useI18n()
  const { roleDataUrl, roleJobs, isShooting, isRoleLost } = useStore(factory.store)
  const input = useRef<HTMLInputElement>(null)
  const isCompressing = hasSlotJob(roleJobs, ROLE_IMAGE_SLOT)
  const onPick = (event: ChangeEvent<HTMLInputElement>) => {
    const [file] = event.target.files ?? []
    // Emptied, so that the same file can be chosen again.
    event.target.value = ''
    if (file) void factory.pickRole(file)
  }
  const lostNote = isRoleLost && (
    <p className="qc-hint">
      {t(
        '已找回上次的分镜草稿；当时选过的角色图带不回来，请重新选同一张再续拍，否则后续镜头都不带角色图（人物可能变脸）。',
      )}
    </p>
  )
  if (!plan.takesRole && roleDataUrl === null) return lostNote || null
  return (
    <>
      <div className="qc-fac-role">
        {isCompressing ? (
          <Chip tone="neutral">
            <Spinner size={12} />
            {t('角色图处理中…')}
          </Chip>
        ) : roleDataUrl !== null ? (
          <span className="qc-fac-role-pic">
            <img src={roleDataUrl} alt={t('角色图预览')} />
            <IconButton label={t('移除角色图')} disabled={isShooting} onClick={factory.removeRole}>
              <X size={12} className="qc-icon" />
            </IconButton>
          </span>
        ) : (
          <button
            type="button"
            className="qc-choice"
            disabled={isShooting}
            onClick={() => input.current?.click()}
          >
            <ImagePlus size={15} className="qc-icon" />
            {t(plan.needsRole ? '角色图（该档必选）' : '角色图（可选）')}
          </button>
        )}
        <input ref={input} type="file" accept="image/*" hidden onChange={onPick} />
        <span>{t('每一镜都会从这张图起手；手机流量场景注意：每镜各上传一份')}</span>
      </div>
      {lostNote}
    </>
  )
}
