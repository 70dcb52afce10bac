/*
 * Lays out four figures from one finished UsageOverview: cost and requests of today with the
 * month's totals below, the average duration and the active keys. Values are only formatted here,
 * not computed.
 */
import type { UsageOverview } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatGroupedNumber, formatMoney } from '../../shell/kit/format'
import { Kpi } from '../../shell/kit/ui'
import { DurationFigure, Figure, MoneyFigure } from './Figure'

export function TodayFigures({ figures }: { figures: UsageOverview }) {
  const { t } = useI18n()
  // A null duration becomes NO_VALUE in DurationFigure, and Figure drops a unit whose translation
  // is empty. Only today's cost is sized by its length; the month's amount is plain text inside
  // the line below.
  const { today, month, avgDurationMs24h, activeApiKeys } = figures
  return (
    <section className="qc-kpis" aria-label={t('今日统计')}>
      <Kpi
        label={t('今日消耗')}
        value={<MoneyFigure>{formatMoney(today.costMicrounits)}</MoneyFigure>}
        sub={t('本月累计 {amount}', { amount: formatMoney(month.costMicrounits) })}
      />
      <Kpi
        label={t('今日请求')}
        value={<Figure value={formatGroupedNumber(today.requests)} unit={t('次')} />}
        sub={t('本月 {n} 次', { n: formatGroupedNumber(month.requests) })}
      />
      <Kpi label={t('平均响应')} value={<DurationFigure ms={avgDurationMs24h} />} sub={t('近 24 小时')} />
      <Kpi
        label={t('活跃密钥')}
        value={<Figure value={formatGroupedNumber(activeApiKeys)} unit={t('把')} />}
        sub={t('当前启用中')}
      />
    </section>
  )
}
