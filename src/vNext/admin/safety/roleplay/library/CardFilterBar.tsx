import { useEffect, useEffectEvent, useState } from 'react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useDebouncedValue } from '../../../../shell/kit/data/useDebouncedValue'
import { Choice, SearchInput } from '../../../../shell/kit/ui'
import type { CardFilter } from './cardFilter'

const SEARCH_DELAY_MS = 200

const STATUSES = [
  { value: '', label: '全部' },
  { value: 'published', label: '在架' },
  { value: 'hidden', label: '隐藏' },
] as const

interface CardFilterBarProps {
  readonly filter: CardFilter
  readonly onFilter: (change: Partial<CardFilter>) => void
  /** Undefined until something was loaded. */
  readonly count:
    | { readonly shown: number; readonly total: number | undefined; readonly hasMore: boolean }
    | undefined
}

export function CardFilterBar({ filter, onFilter, count }: CardFilterBarProps) {
  const { t } = useI18n()
  const [search, setSearch] = useState(filter.search)
  // The list hears of it when the typing pauses, or ends: the other type is searched for the same words.
  const settled = useDebouncedValue(search.trim(), SEARCH_DELAY_MS)
  const find = (search: string) => {
    if (search !== filter.search) onFilter({ search })
  }
  const findSettled = useEffectEvent(find)
  useEffect(() => findSettled(settled), [settled])
  return (
    // biome-ignore lint/a11y/useSemanticElements: older browsers do not know the search element
    <div role="search" className="qc-toolbar qc-rp-find" aria-label={t('搜索内容库')}>
      <SearchInput
        label={t('按名字搜索')}
        value={search}
        onChange={setSearch}
        onBlur={() => find(search.trim())}
      />
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would draw a group */}
      <div className="qc-admin-choices" role="group" aria-label={t('按上下架筛选')}>
        {STATUSES.map(({ value, label }) => (
          <Choice key={value} active={value === filter.status} onClick={() => onFilter({ status: value })}>
            {t(label)}
          </Choice>
        ))}
      </div>
      <i className="qc-spacer" />
      <span className="qc-rp-count" aria-live="polite">
        {count && t(count.hasMore ? '已加载 {n} 条（还有更多）' : '已加载 {n} 条', { n: count.shown })}
        {count?.total !== undefined && t('（共 {total} 条）', { total: count.total })}
      </span>
    </div>
  )
}
