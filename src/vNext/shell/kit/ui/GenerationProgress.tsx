import type { ReactNode } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useNow } from '../data/useNow'
import { formatElapsed } from '../format'
import './progress.css'

/** How far a task of a typical length probably is; it never promises the end. */
export function estimateTaskProgress(elapsedSeconds: number, typicalSeconds: number): number {
  if (elapsedSeconds <= 0) return 0
  const pace = 0.55 * Math.max(1, typicalSeconds)
  return Math.min(97, Math.round(97 * (1 - Math.exp(-elapsedSeconds / pace))))
}

export interface GenerationStage {
  /** In seconds from the start. */
  readonly until: number
  readonly label: string
}

interface GenerationProgressProps {
  readonly startedAtMs: number
  readonly typicalSeconds: number
  readonly stages: readonly GenerationStage[]
  /** Reported by the task itself; without it the bar follows the estimate. */
  readonly realPercent?: number | undefined
  readonly hint?: ReactNode
}

export function GenerationProgress({
  startedAtMs,
  typicalSeconds,
  stages,
  realPercent,
  hint,
}: GenerationProgressProps) {
  const { t } = useI18n()
  const elapsed = useElapsedSeconds(startedAtMs)
  const isReal = typeof realPercent === 'number'
  const percent = isReal
    ? Math.min(100, Math.max(0, Math.round(realPercent)))
    : estimateTaskProgress(elapsed, typicalSeconds)
  const stage = stages.find(({ until }) => until > elapsed) ?? stages.at(-1)

  return (
    <div className="qc-genprog" role="status">
      <div className="qc-genprog-row">
        <span>{stage?.label ?? t('生成中…')}</span>
        <span>
          {isReal && t('约 {pct}% · ', { pct: percent })}
          {t('已等待 {elapsed}', { elapsed: formatElapsed(elapsed) })}
        </span>
      </div>
      <div className="qc-genprog-bar">
        <i style={{ transform: `scaleX(${percent / 100})` }} />
      </div>
      {hint && <p className="qc-hint">{hint}</p>}
    </div>
  )
}

function useElapsedSeconds(startedAtMs: number): number {
  return Math.max(0, Math.floor((useNow(1000) - startedAtMs) / 1000))
}
