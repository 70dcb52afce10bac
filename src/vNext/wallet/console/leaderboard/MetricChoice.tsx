/*
 * Offers the metrics as a radio group made of buttons. The parent holds the choice: clicks and
 * keys both report through onChange, and the new value comes back as a prop. Buttons lack the
 * arrow keys and the single tab stop of real radios, so useOptionKeys supplies the key handler and
 * tab indexes.
 */
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { classes } from '../../../shell/kit/ui'
import { useOptionKeys } from '../../../shell/kit/ui/useOptionKeys'
import { LEADERBOARD_METRICS, type MetricId } from './metrics'

/**
 * Built once, as the metrics are fixed. The labels stay text keys until rendering, so they follow
 * the current language.
 */
const OPTIONS = LEADERBOARD_METRICS.map(({ id, label }) => ({ value: id, label }))

interface MetricChoiceProps {
  readonly value: MetricId
  readonly onChange: (metric: MetricId) => void
}

export function MetricChoice({ value, onChange }: MetricChoiceProps) {
  const { t } = useI18n()
  const { group, onKeyDown, tabIndexOf } = useOptionKeys(OPTIONS, value, onChange)
  return (
    <div
      ref={group}
      className="qc-lead-metrics"
      role="radiogroup"
      aria-label={t('排序指标')}
      onKeyDown={onKeyDown}
    >
      {OPTIONS.map(option => (
        // biome-ignore lint/a11y/useSemanticElements: a radio input cannot be drawn as a chip
        <button
          key={option.value}
          type="button"
          role="radio"
          aria-checked={option.value === value}
          className={classes('qc-choice', option.value === value && 'is-active')}
          tabIndex={tabIndexOf(option)}
          onClick={() => onChange(option.value)}
        >
          {t(option.label)}
        </button>
      ))}
    </div>
  )
}
