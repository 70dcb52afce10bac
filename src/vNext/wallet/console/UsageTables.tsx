/*
 * Draws usage by model and usage by key as two tables that share their cost column. The column
 * lists live at module level and so stay the same between renders. Text inside cells is therefore
 * translated late, by the Tokens component with its hook or by calling translate when a cell is
 * drawn.
 */
import type { KeyUsage, ModelUsage } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { translate } from '../../core/i18n/translate'
import {
  formatDateTime,
  formatDuration,
  formatGroupedNumber,
  formatMoney,
  NO_VALUE,
} from '../../shell/kit/format'
import { type Column, DataTable } from '../../shell/kit/ui'
import './foldedRows.css'

/**
 * The cell asks for nothing but costMicrounits, so it fits the rows of both tables. The const
 * assertion keeps place as the literal 'state' instead of a plain string.
 */
const COST = {
  id: 'cost',
  label: '消耗',
  numeric: true,
  place: 'state',
  cell: ({ costMicrounits }: { readonly costMicrounits: number }) => (
    <b>{formatMoney(costMicrounits, { maxFrac: 2 })}</b>
  ),
} as const

const MODEL_COLUMNS: readonly Column<ModelUsage>[] = [
  {
    id: 'model',
    label: '模型',
    place: 'title',
    cell: ({ model }) => <code className="qc-mono">{model}</code>,
  },
  { id: 'requests', label: '请求', numeric: true, cell: ({ requests }) => formatGroupedNumber(requests) },
  {
    id: 'input',
    label: '输入 tokens',
    numeric: true,
    place: 'line',
    cell: ({ inputTokens }) => <Tokens count={inputTokens} word="输入" />,
  },
  {
    id: 'output',
    label: '输出 tokens',
    numeric: true,
    place: 'line',
    cell: ({ outputTokens }) => <Tokens count={outputTokens} word="输出" />,
  },
  {
    id: 'duration',
    label: '平均耗时',
    numeric: true,
    place: 'line',
    // Only null counts as missing; a duration of 0 is still formatted.
    cell: ({ avgDurationMs }) => (
      <span className="qc-fold-end">{avgDurationMs === null ? NO_VALUE : formatDuration(avgDurationMs)}</span>
    ),
  },
  COST,
]

/**
 * The model name is the row's id, so a model may occur only once in items.
 */
export function UsageByModelTable({ items }: { items: readonly ModelUsage[] }) {
  const { t } = useI18n()
  return (
    <DataTable
      label={t('按模型统计')}
      phone="fold"
      rows={items}
      idOf={({ model }) => model}
      columns={MODEL_COLUMNS}
    />
  )
}

/** On a phone there is no heading above the number: a short word says what it counts. */
function Tokens({ count, word }: { count: number; word: string }) {
  const { t } = useI18n()
  return (
    <>
      <span className="qc-fold-word">{t(word)} </span>
      {formatGroupedNumber(count)}
    </>
  )
}

const KEY_COLUMNS: readonly Column<KeyUsage>[] = [
  { id: 'key', label: '密钥', place: 'title', cell: usage => <b>{keyName(usage)}</b> },
  { id: 'requests', label: '请求', numeric: true, cell: ({ requests }) => formatGroupedNumber(requests) },
  {
    id: 'used',
    label: '最近使用',
    cell: ({ lastUsedAt }) => (
      <span className="qc-fold-end">{lastUsedAt ? formatDateTime(lastUsedAt) : NO_VALUE}</span>
    ),
  },
  COST,
]

/**
 * Usage without a key gets the id 'in-app', which leaves room for one such row beside those with
 * key ids.
 */
export function UsageByKeyTable({ items }: { items: readonly KeyUsage[] }) {
  const { t } = useI18n()
  return (
    <DataTable
      label={t('按密钥统计')}
      phone="fold"
      rows={items}
      idOf={({ apiKeyId }) => apiKeyId ?? 'in-app'}
      columns={KEY_COLUMNS}
    />
  )
}

/**
 * A null id wins over any name. The || also catches an empty name, which ?? would let through as a
 * blank cell.
 */
const keyName = ({ apiKeyId, name }: KeyUsage): string =>
  apiKeyId === null ? translate('App 内使用') : name || translate('未命名密钥')
