import type { Page, UsageRecord } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { type CachedResourceState, useCachedResource } from '../../shell/kit/data/useCachedResource'
import { type PagedList, usePagedList } from '../../shell/kit/data/usePagedList'
import { useReturn } from '../../shell/kit/data/useReturn'

/** Empty texts for everything. */
interface UsageFilter {
  readonly model: string
  readonly apiKeyId: string
}

export interface UsageRecords extends PagedList<UsageRecord> {
  readonly first: CachedResourceState<Page<UsageRecord>>
}

/** Newest first. Only the unfiltered list is kept for the next visit. */
export function useUsageRecords({ model, apiKeyId }: UsageFilter): UsageRecords {
  const { usage } = useApi()
  const loadPage = (cursor?: string) =>
    usage.list({ cursor, model: model || undefined, apiKeyId: apiKeyId || undefined })
  const filters = [usage, model, apiKeyId]
  const isFiltered = model !== '' || apiKeyId !== ''
  const first = useCachedResource(isFiltered ? null : 'usage.first', () => loadPage(), filters)
  const list = usePagedList({
    first,
    loadPage,
    idOf: ({ requestId }) => requestId,
    filters,
    resetOn: 'arrival',
    keep: 'records',
  })
  useReturn(() => {
    // Nobody loses the place that they have come to in a long list, nor the rows that are on their way.
    if (list.furtherCount === 0 && list.foot.phase !== 'loading') first.refresh()
  })
  return { ...list, first }
}
