import { useEffect, useEffectEvent } from 'react'
import type { ModerationEvent } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useKept } from '../../../shell/kit/data/useKept'
import { usePagedList } from '../../../shell/kit/data/usePagedList'
import { ALL_EVENTS, type FeedFilter, feedQuery } from './moderationTables'

const MODERATION_REFRESH_MS = 30_000

export const eventId = ({ id }: ModerationEvent) => id

export type MonitorFeed = ReturnType<typeof useMonitorFeed>

/**
 * The filter's decisions, newest first, and their count of a day; both are read anew every half minute.
 * @param isReading somebody reads on from a row: the list stays as it is
 */
export function useMonitorFeed(isReading: boolean) {
  const { admin } = useApi()
  const [filter, setFilter] = useKept('filter', ALL_EVENTS)
  const [isLive, setIsLive] = useKept('live', true)

  const load = (cursor?: string) => admin.moderationEvents({ ...feedQuery(filter), cursor })
  // Another record with the same words in it is a wish to look again.
  const filters = [admin, filter]
  const first = useAsyncResource(async () => ({ ...(await load()), filter }), filters, {
    keepDataOnError: true,
  })
  const list = usePagedList({
    first,
    loadPage: load,
    idOf: eventId,
    filters,
    resetOn: 'load',
    keep: 'events',
  })
  const summary = useAsyncResource(() => admin.moderationSummary(24), [admin], { keepDataOnError: true })

  const refresh = () => {
    list.reset()
    first.reload()
    summary.reload()
  }
  const onTick = useEffectEvent(() => {
    // Further pages would be gone from under the reader's eyes.
    if (!isReading && list.furtherCount === 0) refresh()
  })
  useEffect(() => {
    if (!isLive) return
    const timer = setInterval(() => onTick(), MODERATION_REFRESH_MS)
    return () => clearInterval(timer)
  }, [isLive])

  return {
    filter,
    narrow: (next: Partial<FeedFilter>) => setFilter(now => ({ ...now, ...next })),
    isLive,
    setIsLive,
    first,
    list,
    /** The rows in sight are still those of another filter. */
    isAwaiting: first.data?.filter !== filter,
    summary,
    refresh,
  }
}
