import { useI18n } from '../../core/i18n/LanguageProvider'
import { CacheStatus, Card, ErrorState, ListFoot, StateBlock } from '../../shell/kit/ui'
import { SkeletonRows } from '../../shell/kit/ui/SkeletonRows'
import { RowLots } from '../../shell/kit/ui/table/RowLots'
import { UsageEntry } from './UsageEntry'
import { type ModelNames, usageModelName } from './usageModels'
import type { UsageRecords } from './useUsageRecords'

const ENTRY_HEIGHT = 69

interface UsageListProps {
  readonly records: UsageRecords
  readonly names: ModelNames
  readonly isFiltered: boolean
}

export function UsageList({ records, names, isFiltered }: UsageListProps) {
  const { t } = useI18n()
  const { first, items } = records
  if (first.status === 'loading') return <SkeletonRows count={5} height={72} radius={12} />
  return (
    <>
      <Card flush aria-label={t('用量记录')}>
        {first.status === 'error' && <ErrorState error={first.error} onRetry={first.reload} />}
        {first.status === 'ready' && items.length === 0 && <NoRecords isFiltered={isFiltered} />}
        {items.length > 0 && (
          <ul className="qc-usage-lots">
            <RowLots
              rows={items}
              guessedRowHeight={ENTRY_HEIGHT}
              draw={lot =>
                lot.map(record => (
                  <UsageEntry
                    key={record.requestId}
                    record={record}
                    modelName={usageModelName(record, names)}
                  />
                ))
              }
            />
          </ul>
        )}
      </Card>
      {/* An older copy's cursor leads nowhere certain; while it is renewed the button waits in its place. */}
      {(!first.stale || first.refreshing) && <ListFoot list={records} end={null} />}
      <CacheStatus state={first} onRetry={first.refresh} align="center" />
    </>
  )
}

function NoRecords({ isFiltered }: { isFiltered: boolean }) {
  const { t } = useI18n()
  return (
    <StateBlock
      title={t('暂无用量记录')}
      hint={t(isFiltered ? '换一个筛选条件试试' : '开始对话或使用 API Key 调用后，这里会展示每次消耗')}
    />
  )
}
