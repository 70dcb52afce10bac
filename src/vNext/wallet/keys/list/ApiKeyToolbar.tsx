import { LayoutGrid, Rows3 } from 'lucide-react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, Choice, FilterRow, SearchInput, SegmentedControl } from '../../../shell/kit/ui'
import { KEY_STATUS_FILTERS, type KeyCounts, type KeyFilter } from '../keyFilters'
import type { KeyListView } from './keyListView'

interface ApiKeyToolbarProps {
  readonly filter: KeyFilter
  readonly onFilter: (filter: KeyFilter) => void
  /** Of the whole list, whatever is filtered. */
  readonly counts: KeyCounts
  readonly batchMode: boolean
  readonly onBatchMode: (on: boolean) => void
  readonly view: KeyListView
  /** Absent where there is room for one view alone. */
  readonly onView?: ((view: KeyListView) => void) | undefined
}

export function ApiKeyToolbar(props: ApiKeyToolbarProps) {
  const { filter, onFilter, counts, batchMode, onBatchMode, view, onView } = props
  const { t } = useI18n()
  return (
    <div className="qc-toolbar qc-keybar">
      <SearchInput
        label={t('搜索名称或密钥前后缀')}
        value={filter.query}
        onChange={query => onFilter({ ...filter, query })}
      />
      <FilterRow label={t('按状态筛选')}>
        {KEY_STATUS_FILTERS.map(({ value, label }) => (
          <Choice
            key={value}
            active={value === filter.status}
            onClick={() => onFilter({ ...filter, status: value })}
          >
            {t(label)}
            <small>{counts[value]}</small>
          </Choice>
        ))}
      </FilterRow>
      <Button
        small
        variant={batchMode ? 'primary' : 'ghost'}
        aria-pressed={batchMode}
        onClick={() => onBatchMode(!batchMode)}
      >
        {t('批量管理')}
      </Button>
      {onView && (
        <SegmentedControl
          kind="tabs"
          iconsOnly
          label={t('视图形态')}
          value={view}
          onChange={onView}
          options={[
            { value: 'table', label: t('表格视图'), icon: <Rows3 size={15} className="qc-icon" /> },
            { value: 'card', label: t('卡片视图'), icon: <LayoutGrid size={15} className="qc-icon" /> },
          ]}
        />
      )}
    </div>
  )
}
