/*
 * Defines the columns for usage by provider in two forms, a full table and a compact card, which
 * share the name and the 30-day count. Column labels stay text keys, while the cells translate and
 * format when they are called, so they follow the language of that moment.
 */
import type { WebSearchProviderUsage } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { formatCount, formatDateTime, NO_VALUE } from '../../../shell/kit/format'
import type { Column } from '../../../shell/kit/ui'
import { searchProviderName } from './searchProviders'

/**
 * Null for a provider that was never used; the card cell puts `NO_VALUE` in its place, because it
 * builds a sentence around the value.
 */
const lastUsed = ({ lastUsedAt }: WebSearchProviderUsage) => (lastUsedAt ? formatDateTime(lastUsedAt) : null)

const NAME: Column<WebSearchProviderUsage> = {
  id: 'provider',
  label: '搜索服务',
  place: 'title',
  cell: ({ provider }) => <b>{searchProviderName(provider)}</b>,
}

const RECENT: Column<WebSearchProviderUsage> = {
  id: 'recent',
  label: '近 30 天',
  numeric: true,
  cell: ({ last30d }) => formatCount(last30d),
}

export const USAGE_COLUMNS: readonly Column<WebSearchProviderUsage>[] = [
  NAME,
  { id: 'total', label: '合计', numeric: true, cell: ({ total }) => formatCount(total) },
  { id: 'ok', label: '成功', numeric: true, cell: ({ ok }) => formatCount(ok) },
  { id: 'error', label: '失败', numeric: true, cell: ({ error }) => formatCount(error) },
  RECENT,
  { id: 'last', label: '最近使用', cell: lastUsed },
]

export const USAGE_CARD_COLUMNS: readonly Column<WebSearchProviderUsage>[] = [
  NAME,
  {
    id: 'last',
    label: '最近使用',
    place: 'sub',
    cell: usage =>
      translate('{label}：{value}', { label: translate('最近使用'), value: lastUsed(usage) ?? NO_VALUE }),
  },
  {
    id: 'counts',
    label: '合计 / 成功 / 失败',
    numeric: true,
    // Follows the order of the label: 12 searches with 10 successes and 2 failures read "12 / 10 /
    // 2".
    cell: ({ total, ok, error }) => [total, ok, error].map(formatCount).join(' / '),
  },
  RECENT,
]
