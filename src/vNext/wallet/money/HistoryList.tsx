import type { DependencyList, ReactNode } from 'react'
import type { Page } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useBalanceNews } from '../../shell/kit/data/balanceNews'
import { useCachedResource } from '../../shell/kit/data/useCachedResource'
import { usePagedList } from '../../shell/kit/data/usePagedList'
import { CacheStatus, Card, ListFoot, Loaded, Skeleton } from '../../shell/kit/ui'
import { RowLots } from '../../shell/kit/ui/table/RowLots'
import './historyList.css'

/** Fewer rows are seen to be all. */
const MIN_ROWS_WITH_END = 5

interface HistoryListProps<T> {
  readonly label: string
  /** Where the first page is kept for the next visit; null for a filtered list, which is not kept. */
  readonly cacheKey: string | null
  /** See `usePagedList`; a list with other filters has another name. */
  readonly keep?: string
  /** Asks for the first page, or for the one behind a cursor. */
  readonly load: (cursor?: string) => Promise<Page<T>>
  /** A change loads the list again. Give a list with other filters another `key` instead. */
  readonly dependencies: DependencyList
  readonly idOf: (item: T) => string
  /** One `li`. */
  readonly row: (item: T) => ReactNode
  readonly rowHeight: number
  readonly skeletonRows: number
  readonly empty: ReactNode
  /** While true no further page is asked for. */
  readonly held?: boolean
}

/** What happened to the user's money, newest first, page by page. */
export function HistoryList<T>({
  label,
  cacheKey,
  keep,
  load,
  dependencies,
  idOf,
  row,
  rowHeight,
  skeletonRows,
  empty,
  held = false,
}: HistoryListProps<T>) {
  const { t } = useI18n()
  const first = useCachedResource(cacheKey, () => load(), dependencies)
  // What is new moves the border between the first page and the next: kept pages would leave lines out.
  const list = usePagedList({
    first,
    loadPage: load,
    idOf,
    filters: dependencies,
    resetOn: 'arrival',
    keep,
  })
  useBalanceNews(() => {
    // Nobody loses the place that they have come to in a long list, nor the rows that are on their way.
    if (!held && list.furtherCount === 0 && list.foot.phase !== 'loading') first.refresh()
  })
  const { items } = list
  const hasEnd = items.length >= MIN_ROWS_WITH_END && !first.stale

  return (
    <Card flush className="qc-history" aria-label={label}>
      <Loaded state={first} skeleton={<RowSkeletons count={skeletonRows} height={rowHeight} />} noticeless>
        {() =>
          items.length === 0 ? (
            empty
          ) : (
            <ul>
              <RowLots rows={items} guessedRowHeight={rowHeight} draw={lot => lot.map(row)} />
            </ul>
          )
        }
      </Loaded>
      {!held && <ListFoot list={list} end={hasEnd ? t('已显示全部记录') : null} />}
      <CacheStatus state={first} onRetry={first.refresh} align="center" />
    </Card>
  )
}

function RowSkeletons({ count, height }: { readonly count: number; readonly height: number }) {
  const { t } = useI18n()
  return (
    <div className="qc-history-wait" role="status" aria-label={t('加载中')}>
      {Array.from({ length: count }, (_, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike
        <Skeleton key={row} height={height} radius={12} />
      ))}
    </div>
  )
}
