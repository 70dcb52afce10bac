import type { AdminUsageRecord } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { formatDateTime, formatDuration, formatGroupedNumber, formatMoney } from '../../../shell/kit/format'
import { Chip, type Column } from '../../../shell/kit/ui'
import { CacheWriteBillingDetails } from '../../../wallet/CacheWriteBillingDetails'
import { Breakable } from '../../shared/Breakable'
import { REQUEST_SOURCE_LABELS } from '../../shared/requestSources'
import { PurchaseAuditToggle } from './PurchaseAuditToggle'
import { ADMIN_USAGE_STATUS_CHIPS } from './usageTexts'

// Functions, not components: there are thousands of rows, and each is drawn anew when the language changes.
const sourceChip = ({ source }: AdminUsageRecord) => (
  <Chip tone="neutral">{translate(REQUEST_SOURCE_LABELS[source] ?? source)}</Chip>
)

function statusChip({ status }: AdminUsageRecord) {
  const { label, tone } = ADMIN_USAGE_STATUS_CHIPS[status] ?? { label: status, tone: 'neutral' }
  return <Chip tone={tone}>{translate(label)}</Chip>
}

export const OPERATOR_USAGE_COLUMNS: readonly Column<AdminUsageRecord>[] = [
  {
    id: 'time',
    label: '时间',
    place: 'sub',
    cell: ({ createdAt }) => formatDateTime(createdAt),
  },
  {
    id: 'user',
    label: 'aop.thUser',
    place: 'title',
    cell: ({ user }) => (
      <span className="qc-usages-name" title={user.email}>
        {user.displayName || user.email}
      </span>
    ),
  },
  {
    id: 'model',
    label: '模型',
    cell: ({ modelId, modelDisplayName }) =>
      modelDisplayName === modelId ? (
        <code className="qc-admin-code">{modelId}</code>
      ) : (
        <span className="qc-usages-name" title={modelDisplayName}>
          {modelDisplayName}
        </span>
      ),
  },
  {
    id: 'tokens',
    label: '输入 / 输出 tokens',
    numeric: true,
    cell: ({ inputTokens, outputTokens }) =>
      `${formatGroupedNumber(inputTokens)} / ${formatGroupedNumber(outputTokens)}`,
  },
  {
    id: 'cost',
    label: '费用',
    numeric: true,
    cell: ({ costMicrounits }) =>
      costMicrounits > 0 ? <b>{formatMoney(costMicrounits)}</b> : formatMoney(costMicrounits),
  },
  {
    id: 'duration',
    label: '耗时',
    numeric: true,
    place: 'none',
    cell: ({ durationMs }) => durationMs !== null && formatDuration(durationMs),
  },
  { id: 'source', label: '来源', place: 'state', cell: sourceChip },
  { id: 'status', label: '状态', place: 'state', cell: statusChip },
  {
    id: 'error',
    label: '错误码',
    cell: ({ errorCode }) =>
      errorCode && (
        <code className="qc-admin-code is-danger">
          <Breakable text={errorCode} />
        </code>
      ),
    words: ({ errorCode }) => errorCode ?? '',
  },
  {
    id: 'cacheWrites',
    label: '缓存写入计费明细',
    wrap: true,
    place: 'line',
    cell: record => <CacheWriteBillingDetails usage={record} />,
  },
]

/** What was paid to suppliers is for administrators only. */
export const ADMIN_USAGE_COLUMNS: readonly Column<AdminUsageRecord>[] = [
  ...OPERATOR_USAGE_COLUMNS,
  {
    id: 'purchase',
    label: '采购核对',
    wrap: true,
    place: 'line',
    cell: record => <PurchaseAuditToggle record={record} />,
  },
]
