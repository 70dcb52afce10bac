import { useCallback, useEffect, useRef } from 'react'
import { type KeptPlace, readKept, writeKept } from './keptViews'
import { useKeptPlace } from './useKept'
import type { ListFoot } from './usePagedList'

const MAX_PAGES = 20

interface FurtherPages {
  /** Another one whenever a filter changes. */
  readonly filter: unknown
  readonly foot: ListFoot
  readonly pageCount: number
  readonly loadMore: () => void
}

/** What a list that is shown again still has to load. */
interface Goal {
  readonly filter: unknown
  readonly pageCount: number
}

/**
 * Remembers how many further pages a list has, and loads as many again when its page is shown again: one after
 * another, until a filter changes or one fails. Answers the way to call that off.
 */
export function useKeptPages(
  name: string | undefined,
  { filter, foot, pageCount, loadMore }: FurtherPages,
): () => void {
  const place = useKeptPlace(name && `pages:${name}`)
  const openedAt = useRef<KeptPlace | null>(null)
  const goal = useRef<Goal | null>(null)

  const { phase } = foot
  const isFirstAwaited = phase === 'unknown' || (phase === 'more' && foot.isWaiting)
  useEffect(() => {
    if (!place || phase === 'loading') return
    if (isFirstAwaited) {
      if (openedAt.current !== place) goal.current = { filter, pageCount: readPageCount(place) }
      openedAt.current = place
      return
    }
    // At another step of the history the rows are still those of the last one.
    if (openedAt.current !== place) return
    const isOnTheWay = goal.current?.filter === filter && pageCount < (goal.current?.pageCount ?? 0)
    if (isOnTheWay && phase === 'more') {
      loadMore()
      return
    }
    goal.current = null
    if (pageCount !== readPageCount(place)) writeKept(place, pageCount)
  }, [place, filter, phase, isFirstAwaited, pageCount, loadMore])

  return useCallback(() => {
    goal.current = null
  }, [])
}

function readPageCount(place: KeptPlace): number {
  const stored = readKept(place)
  return typeof stored === 'number' ? Math.min(stored, MAX_PAGES) : 0
}
