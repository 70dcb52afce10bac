import { formatCount, formatPercent } from '../../../../shell/kit/format'
import type { Column } from '../../../../shell/kit/ui'
import { NOTABLE_ERROR_RATE } from '../homeAlerts'
import { roundMoney } from '../keyFigures'
import { hurting } from './DetailDialog'

interface Activity {
  readonly requests: number
  readonly failed: number
  readonly errorRate: number
  readonly spentMicrounits: number
}

export const errorRateCell = ({ errorRate }: Pick<Activity, 'errorRate'>) =>
  hurting(formatPercent(errorRate), errorRate >= NOTABLE_ERROR_RATE)

/** What users and models have in common. */
export const ACTIVITY_COLUMNS: readonly Column<Activity>[] = [
  { id: 'requests', label: '请求数', numeric: true, cell: ({ requests }) => formatCount(requests) },
  {
    id: 'failed',
    label: '失败',
    numeric: true,
    cell: ({ failed }) => hurting(formatCount(failed), failed > 0),
  },
  { id: 'errorRate', label: '错误率', numeric: true, cell: errorRateCell },
  {
    id: 'spent',
    label: '消费',
    numeric: true,
    place: 'state',
    cell: ({ spentMicrounits }) => roundMoney(spentMicrounits),
  },
]
