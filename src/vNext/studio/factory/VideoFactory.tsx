import { Clapperboard } from 'lucide-react'
import { useRef, useState } from 'react'
import { useStore } from 'zustand'
import type { Wallet } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { LowBalanceBanner } from '../shared/LowBalanceBanner'
import { StudioGo } from '../shared/StudioGo'
import { useRefusal } from '../shared/useRefusal'
import type { Factory } from './createFactory'
import type { VideoFactoryProps } from './factoryProps'
import { RunNotices } from './RunNotices'
import { SeriesSettings } from './SeriesSettings'
import { ShotList } from './ShotList'
import { StoryForm } from './StoryForm'
import { planSeries, type SeriesPlan } from './seriesPlan'
import { useFactory } from './useFactory'
import './factory.css'

/** A short story becomes a series of shots. */
export function VideoFactory(props: VideoFactoryProps) {
  return <UserFactory key={props.userId} {...props} />
}

function UserFactory(props: VideoFactoryProps) {
  const { t } = useI18n()
  const form = useRef<HTMLDivElement>(null)
  const factory = useFactory(props, form)
  const state = useStore(factory.store)
  const [openedWith] = useState(state.seriesId)
  const plan = planSeries(state, props.wallet)
  const hasSeries = state.seriesId !== null
  return (
    <>
      <div ref={form} className="qc-factory">
        <StoryForm factory={factory} />
        {hasSeries && (
          <>
            <ShotList factory={factory} isNew={state.seriesId !== openedWith} />
            <SeriesSettings factory={factory} plan={plan} />
            <RunNotices factory={factory} plan={plan} />
            <p className="qc-hint qc-fac-note">{t('每一镜独立生成；某镜被拦或失败不影响其余镜头')}</p>
          </>
        )}
      </div>
      {hasSeries && <BatchButton factory={factory} plan={plan} wallet={props.wallet} />}
    </>
  )
}

const PROGRESS_TEXTS = {
  upload: '正在上传角色图（第 {n} 镜）…',
  submit: '正在提交第 {n} 镜…',
} as const

interface BatchButtonProps {
  readonly factory: Factory
  readonly plan: SeriesPlan
  readonly wallet: Wallet | null
}

function BatchButton({ factory, plan, wallet }: BatchButtonProps) {
  const { t } = useI18n()
  const { isShooting, progress, balanceError } = useStore(factory.store)
  const refusal = useRefusal(balanceError, wallet)
  const { acceptedCount, openCount, canSubmitSeries, cost } = plan
  const isResumed = acceptedCount > 0 && openCount > 0
  return (
    <StudioGo
      cost={cost}
      busy={isShooting}
      disabled={!canSubmitSeries}
      onClick={factory.submitSeries}
      notices={
        <>
          {!isShooting && (
            <LowBalanceBanner
              from="videos"
              refusal={refusal && refusal + t('；已拍的镜头照常生成，充值后点「续拍」继续')}
              warning={t('可用余额不足以拍完整组，请先充值')}
              cost={cost}
              wallet={wallet}
            />
          )}
          {progress && (
            <p className="qc-hint qc-fac-note" role="status">
              {t(PROGRESS_TEXTS[progress.step], { n: progress.shotNo })}
            </p>
          )}
        </>
      }
    >
      <Clapperboard size={17} className="qc-icon" />
      {t(isResumed ? '续拍 {n} 镜' : '连拍 {n} 镜', { n: openCount })}
    </StudioGo>
  )
}
