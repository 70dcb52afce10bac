import { useEffect, useRef } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useNow } from '../../shell/kit/data/useNow'
import { Button, GenerationProgress, Skeleton } from '../../shell/kit/ui'
import { sizeToAspectRatio } from '../works/ImageFrame'
import type { ImageStudio } from './useImageStudio'

const TYPICAL_SECONDS = 45
const LEAVE_DELAY_MS = 20_000

const STAGES = [
  { until: 4, label: '正在理解描述…' },
  { until: 20, label: '正在作画…' },
  { until: 60, label: '正在精修细节…' },
  { until: Number.POSITIVE_INFINITY, label: '还在出图，这次比平时久一些…' },
] as const

/** What is being made now, or still in the background, and for how long. */
export function GeneratingWorks({ studio: { run, awaited, leave } }: { studio: ImageStudio }) {
  const { t } = useI18n()
  const isRunning = run.phase === 'running'
  const element = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // On a phone it stands below the form, out of sight.
    if (isRunning) element.current?.scrollIntoView({ behavior: 'smooth', block: 'nearest' })
  }, [isRunning])

  // Of what may never have left the device there is no progress.
  const isDoubtful = run.phase === 'unconfirmed' || awaited?.isDoubtful
  const startedAt = isRunning ? run.startedAt : isDoubtful ? undefined : awaited?.task.registeredAt
  if (startedAt === undefined) return null
  const progress = (
    <GenerationProgress
      startedAtMs={startedAt}
      typicalSeconds={TYPICAL_SECONDS}
      stages={STAGES.map(({ until, label }) => ({ until, label: t(label) }))}
      hint={t('通常 40–60 秒，偶尔更久 · 完成后自动出现在下方')}
    />
  )
  if (!isRunning) return progress

  const { n: count = 1, size = '' } = run.order.body
  const frames = Array.from({ length: count }, (_, index) => `frame-${index}`)
  return (
    <div ref={element} className="qc-imgmaking">
      {progress}
      <LeaveToBackgroundButton startedAtMs={startedAt} onLeave={leave} />
      <div className="qc-imgworks is-results" role="status" aria-label={t('生成中')}>
        {frames.map(frame => (
          <Skeleton
            key={frame}
            height="auto"
            radius="var(--radius-card)"
            style={{ aspectRatio: sizeToAspectRatio(size) }}
          />
        ))}
      </div>
    </div>
  )
}

interface LeaveToBackgroundButtonProps {
  readonly startedAtMs: number
  readonly onLeave: () => void
}

/** Offered only once the wait has become long. */
function LeaveToBackgroundButton({ startedAtMs, onLeave }: LeaveToBackgroundButtonProps) {
  const { t } = useI18n()
  const now = useNow(1000)
  if (now - startedAtMs < LEAVE_DELAY_MS) return null
  return (
    <Button variant="ghost" onClick={onLeave}>
      {t('先去忙别的：转后台继续，完成后提醒我')}
    </Button>
  )
}
