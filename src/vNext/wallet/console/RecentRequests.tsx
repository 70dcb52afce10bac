/*
 * Shows usage records as a table, or a StateBlock with a chat link when there are none. Records
 * carry only the id of their key, so the key column looks up its suffix in the key list. That is
 * why the columns are built from the keys and not once for the module.
 */
import { useMemo } from 'react'
import type { ApiKey, UsageRecord } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { translate } from '../../core/i18n/translate'
import { formatDateTime, formatDuration, formatMoney, NO_VALUE } from '../../shell/kit/format'
import { type Column, DataTable, StateBlock } from '../../shell/kit/ui'
import { RequestStatus } from './ConsoleStatus'
import { ChatLink } from './CostTrend'
import './foldedRows.css'

/** Undefined as long as nobody knows the keys. */
type KnownKeys = readonly ApiKey[] | undefined

interface RecentRequestsProps {
  readonly records: readonly UsageRecord[]
  /**
   * Undefined and empty differ: with an empty list each record that has a key id reads as deleted,
   * with undefined it shows NO_VALUE.
   */
  readonly keys: KnownKeys
}

export function RecentRequests({ records, keys }: RecentRequestsProps) {
  const { t } = useI18n()
  // The columns keep their identity until the keys change. This stands before the early return
  // because React needs the same hooks in each render.
  const columns = useMemo(() => columnsFor(keys), [keys])
  if (records.length === 0) {
    return (
      <StateBlock
        title={t('暂无请求记录')}
        hint={t('开始对话或使用 API Key 调用后，这里会展示最近的请求')}
        action={<ChatLink />}
      />
    )
  }
  return (
    <DataTable
      label={t('最近请求')}
      phone="fold"
      rows={records}
      idOf={({ requestId }) => requestId}
      columns={columns}
    />
  )
}

const columnsFor = (keys: KnownKeys): readonly Column<UsageRecord>[] => [
  { id: 'time', label: '时间', cell: ({ createdAt }) => formatDateTime(createdAt) },
  {
    id: 'model',
    label: '模型',
    place: 'title',
    cell: ({ model }) => <code className="qc-mono">{model}</code>,
  },
  { id: 'key', label: '密钥', cell: ({ apiKeyId }) => apiKeySuffixLabel(keys, apiKeyId) },
  {
    id: 'status',
    label: '状态',
    cell: ({ status }) => (
      <span className="qc-fold-end">
        <RequestStatus status={status} />
      </span>
    ),
  },
  {
    id: 'duration',
    label: '耗时',
    numeric: true,
    place: 'line',
    // Older records do not say it.
    cell: ({ durationMs }: Partial<UsageRecord>) =>
      durationMs == null ? NO_VALUE : formatDuration(durationMs),
  },
  {
    id: 'cost',
    label: '消耗',
    numeric: true,
    place: 'state',
    cell: ({ costMicrounits }) => <b>{formatMoney(costMicrounits)}</b>,
  },
]

/**
 * The order of the checks matters. A record without a key id is in-app use even while the keys are
 * unknown, and unknown keys must be ruled out before the search, or an existing key would be
 * called deleted. A found key with suffix "ab12" gives "····ab12".
 */
function apiKeySuffixLabel(keys: KnownKeys, apiKeyId: string | null | undefined): string {
  if (!apiKeyId) return translate('App 内')
  if (!keys) return NO_VALUE
  const key = keys.find(({ id }) => id === apiKeyId)
  return key ? `····${key.suffix}` : translate('已删除')
}
