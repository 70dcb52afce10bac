/*
 * Sums up the window above the list: one chip for each known status with its number of models,
 * then the requests, the failures and the age of the report.
 */
import type { ModelHealthReport, ModelHealthStatus } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Chip, classes } from '../../../shell/kit/ui'
import { HEALTH_STATUS_CHIPS } from './healthTables'
import { healthRelativeTime } from './healthTexts'

/**
 * Fixes the order of the chips, from good to bad with the idle ones last. A status has to be added
 * here too before its total shows.
 */
const STATUSES: readonly ModelHealthStatus[] = ['healthy', 'unstable', 'failing', 'idle']

interface HealthTotalsProps extends Pick<ModelHealthReport, 'totals' | 'generatedAt'> {
  /** Others will take their place. */
  readonly isAwaiting: boolean
}

export function HealthTotals({ totals, generatedAt, isAwaiting }: HealthTotalsProps) {
  const { t } = useI18n()
  // Renamed to match the placeholders of the sentence below.
  const { requests: n, failed: m } = totals
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for what can be filled in
    <div
      className={classes('qc-health-bar', isAwaiting && 'is-awaiting')}
      role="group"
      aria-label={t('健康汇总')}
    >
      {STATUSES.map(status => (
        <Chip key={status} tone={HEALTH_STATUS_CHIPS[status].tone}>
          {t(HEALTH_STATUS_CHIPS[status].label)} {totals[status]}
        </Chip>
      ))}
      <p>
        {t('窗口内 {n} 次请求，失败 {m} 次', { n, m })} · {t('更新于')} {healthRelativeTime(generatedAt)}
      </p>
    </div>
  )
}
