import type { AdminUsageRecord } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime, formatDuration, formatGroupedNumber, formatMoney } from '../../../shell/format'
import { Chip, type Column } from '../../../shell/ui'
import { CacheWriteBillingDetails } from '../../../wallet/CacheWriteBillingDetails'
import { PurchaseAuditToggle } from './PurchaseAuditToggle'
import { ADMIN_USAGE_STATUS_CHIPS, REQUEST_SOURCE_LABELS } from './usageTexts'

export const OPERATOR_USAGE_COLUMNS: readonly Column<AdminUsageRecord>[] = [
  {
    id: 'time',
    label: '时间',
    place: 'sub',
    cell: ({ createdAt }) => <span className="qc-num">{formatDateTime(createdAt)}</span>,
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
  { id: 'source', label: '来源', place: 'state', cell: ({ source }) => <SourceChip source={source} /> },
  { id: 'status', label: '状态', place: 'state', cell: ({ status }) => <StatusChip status={status} /> },
  {
    id: 'error',
    label: '错误码',
    cell: ({ errorCode }) => errorCode && <code className="qc-admin-code is-danger">{errorCode}</code>,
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

function SourceChip({ source }: { readonly source: string }) {
  const { t } = useI18n()
  return <Chip tone="neutral">{t(REQUEST_SOURCE_LABELS[source] ?? source)}</Chip>
}

function StatusChip({ status }: { readonly status: string }) {
  const { t } = useI18n()
  const { label, tone } = ADMIN_USAGE_STATUS_CHIPS[status] ?? { label: status, tone: 'neutral' }
  return <Chip tone={tone}>{t(label)}</Chip>
}
