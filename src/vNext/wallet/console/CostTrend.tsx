import type { ReactNode } from 'react'
import type { DailyUsage } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatMoney } from '../../shell/kit/format'
import { routeHref } from '../../shell/kit/routing/route'
import { buttonClass, StateBlock } from '../../shell/kit/ui'
import './costTrend.css'
import { DailyCostChart } from './DailyCostChart'
import { averageCost, sumOf } from './figures'

interface CostTrendProps {
  /** Oldest first. */
  readonly days: readonly DailyUsage[]
  readonly height?: number
  /** Below the chart. */
  readonly children?: ReactNode
}

/** What the last days cost, or that nothing was used in them. */
export function CostTrend({ days, height, children }: CostTrendProps) {
  const { t } = useI18n()
  if (days.some(({ requests }) => requests > 0)) {
    return (
      <>
        <DailyCostChart points={days} height={height} />
        {children}
      </>
    )
  }
  return (
    <StateBlock
      title={t('近 {days} 日暂无消耗', { days: days.length })}
      hint={t('开始对话或使用 API Key 调用后，这里会画出每日消耗曲线')}
      action={<ChatLink />}
    />
  )
}

/** Where a first request can be made. */
export function ChatLink() {
  const { t } = useI18n()
  return (
    <a className={buttonClass({ variant: 'ghost', small: true })} href={routeHref('/chat')}>
      {t('去聊天')}
    </a>
  )
}

export function CostChartSummary({ days }: { days: readonly DailyUsage[] }) {
  const { t } = useI18n()
  const total = sumOf(days, 'costMicrounits')
  return (
    <p className="qc-chart-sum">
      <span>
        {t('今日')}
        <b>{formatMoney(days.at(-1)?.costMicrounits ?? 0)}</b>
      </span>
      <span>
        {t('近 {n} 日累计', { n: days.length })}
        <b>{formatMoney(total)}</b>
      </span>
      <span>
        {t('日均')}
        <b>{formatMoney(averageCost(total, days.length), { maxFrac: 2 })}</b>
      </span>
    </p>
  )
}
