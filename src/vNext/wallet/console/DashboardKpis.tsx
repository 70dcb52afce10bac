/*
 * Sums up a span of days in four figures. Cost, requests and cost per day come from the daily
 * points, while the duration is weighted from the per-model rows. The two sources are independent:
 * without byModel only the duration falls back to NO_VALUE.
 */
import type { DailyUsage, ModelUsage } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatGroupedNumber, formatMoney } from '../../shell/kit/format'
import { Kpi } from '../../shell/kit/ui'
import { DurationFigure, MoneyFigure } from './Figure'
import { averageCost, averageDurationMs, sumOf } from './figures'

interface DashboardKpisProps {
  readonly points: readonly DailyUsage[]
  /** Undefined where it could not be loaded. */
  readonly byModel: readonly ModelUsage[] | undefined
}

export function DashboardKpis({ points, byModel }: DashboardKpisProps) {
  const { t } = useI18n()
  // The number of points serves as the number of days, in the labels and as the divisor, so quiet
  // days need a point too. averageCost divides by at least 1, which makes an empty list average 0.
  const n = points.length
  const cost = sumOf(points, 'costMicrounits')
  return (
    <section className="qc-kpis" aria-label={t('近 {n} 天关键指标', { n })}>
      <Kpi
        label={t('期内消耗')}
        value={<MoneyFigure>{formatMoney(cost)}</MoneyFigure>}
        sub={t('近 {n} 天', { n })}
      />
      <Kpi
        label={t('期内请求')}
        value={formatGroupedNumber(sumOf(points, 'requests'))}
        sub={t('近 {n} 天', { n })}
      />
      <Kpi
        label={t('日均消耗')}
        value={formatMoney(averageCost(cost, n), { maxFrac: 2 })}
        sub={t('期内合计 ÷ 天数')}
      />
      <Kpi
        label={t('平均耗时')}
        value={<DurationFigure ms={averageDurationMs(byModel)} />}
        sub={t('按模型请求数加权')}
      />
    </section>
  )
}
