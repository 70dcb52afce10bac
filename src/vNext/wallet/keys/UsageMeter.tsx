import type { CSSProperties } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatMoney } from '../../shell/kit/format'
import { classes } from '../../shell/kit/ui'
import '../styles/facts.css'
import { usedRatio } from './keySummaries'

const HIGH_RATIO = 0.8

interface UsageMeterProps {
  /** In micro-units, like the limit. */
  readonly used: number
  readonly limit: number
}

/** How much of a limit is spent. */
export function UsageMeter({ used, limit }: UsageMeterProps) {
  const { t } = useI18n()
  const ratio = usedRatio(used, limit)
  return (
    // biome-ignore lint/a11y/useSemanticElements: the browser's own meter cannot be drawn in the page's colours
    <span
      className={classes('qc-meter', ratio >= 1 ? 'is-full' : ratio >= HIGH_RATIO && 'is-high')}
      style={{ '--p': `${Math.min(100, ratio * 100)}%` } as CSSProperties}
      role="meter"
      aria-label={t('已用 {v}，限额 {l}', { v: formatMoney(used), l: formatMoney(limit) })}
      aria-valuemin={0}
      aria-valuemax={limit}
      aria-valuenow={Math.min(used, limit)}
    >
      <i />
    </span>
  )
}
