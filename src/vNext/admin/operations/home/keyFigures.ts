import type { AdminOverview } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { formatCount, formatMoney, formatPercent, NO_VALUE } from '../../../shell/kit/format'
import type { AdminHome } from './loadAdminHome'

/** What lies behind a figure. */
export type HomeDetail = 'users' | 'models' | 'errors'

export interface KeyFigure {
  readonly label: string
  readonly value: string
  readonly sub: string
  readonly isDanger?: boolean
  readonly detail?: HomeDetail
}

const HIGH_ERROR_RATE = 0.05

/** Money as summaries show it. */
export const roundMoney = (microunits: number) => formatMoney(microunits, { maxFrac: 2 })

/** The last 24 hours in figures; those that the backend does not know are left out. */
export function keyFigures(home: AdminHome): KeyFigure[] {
  const { overview } = home
  const { newUsers24h, upstreamCostMicrounits24h: upstreamCost, errorRate24h } = overview
  const period = translate('近 24 小时')
  const unfolds = translate('近 24 小时 · 点开看明细')
  return [
    {
      label: translate('活跃用户'),
      value: formatCount(overview.activeUsers24h),
      sub: unfolds,
      detail: 'users',
    },
    ...(newUsers24h == null
      ? []
      : [{ label: translate('新增用户'), value: formatCount(newUsers24h), sub: period }]),
    {
      label: translate('模型请求数'),
      value: formatCount(overview.requests24h),
      sub: unfolds,
      detail: 'models',
    },
    { label: translate('用户消费'), value: roundMoney(overview.spentMicrounits24h), sub: period },
    ...incomeFigures(overview),
    upstreamCost == null
      ? { label: translate('上游成本'), value: translate('未接入'), sub: translate('暂无可靠统计') }
      : { label: translate('上游成本'), value: roundMoney(upstreamCost), sub: period },
    {
      label: translate('错误率'),
      value: formatPercent(errorRate24h),
      sub: unfolds,
      isDanger: errorRate24h >= HIGH_ERROR_RATE,
      detail: 'errors',
    },
    // Operators do not read the alerts, and "none" would be a guess.
    ...(home.isAdmin ? [alertFigure(home)] : []),
  ]
}

/** What was paid, or, where only that is known, what was credited. */
function incomeFigures({
  cashInflowMicrounits24h: paid,
  rechargeMicrounits24h: credited,
}: AdminOverview): KeyFigure[] {
  const period = translate('近 24 小时')
  if (paid == null) {
    return credited == null
      ? []
      : [{ label: translate('今日收入'), value: roundMoney(credited), sub: period }]
  }
  const sub =
    credited == null
      ? period
      : translate('近 24 小时 · 到账 {credited}（含赠送）', { credited: roundMoney(credited) })
  return [{ label: translate('现金流入（实付）'), value: roundMoney(paid), sub }]
}

function alertFigure({ opsAlerts, areAlertsUnknown }: AdminHome): KeyFigure {
  const label = translate('运营警报')
  if (areAlertsUnknown) return { label, value: NO_VALUE, sub: translate('暂无可靠统计') }
  const isDanger = opsAlerts.length > 0
  const sub = translate(isDanger ? '待处理 · 明细见异常提醒' : '服务端无未处理警报')
  return { label, value: formatCount(opsAlerts.length), sub, isDanger }
}
