import { type RefCallback, useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { Page, PageQuery } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { API_ERROR_CODES, isApiError } from '../../core/errors'
import { type CachedResourceState, useCachedResource } from '../../shell/kit/data/useCachedResource'
import { type PagedList, usePagedList } from '../../shell/kit/data/usePagedList'
import { isPageHidden, subscribeInbox } from '../../shell/kit/inbox'

/** A list whose new entries count as unread until the user has seen it. */
export interface InboxSource<T> {
  readonly cacheKey: string
  readonly load: (api: QichuanApi, query?: PageQuery) => Promise<Page<T>>
  readonly countUnread: (userId: string | undefined) => number
  /** The id of what is newest: an entry, or a part of one. */
  readonly newsOf: (items: readonly T[]) => string | undefined
  /** Tells the backend that the user has seen everything. */
  readonly markSeen: (api: QichuanApi) => Promise<void>
  readonly markRead: (userId: string) => void
}

export interface InboxList<T> extends PagedList<T> {
  readonly first: CachedResourceState<Page<T>>
  /** This backend has no such list. */
  readonly isMissing: boolean
  /** For each element that may be the newest: nothing counts as seen while that one is out of view. */
  readonly newsRef: (id: string) => RefCallback<Element> | undefined
}

/** A list of the inbox, which is marked seen once it shows what was counted and the user can see it. */
export function useInboxList<T extends { readonly id: string }>(source: InboxSource<T>): InboxList<T> {
  const api = useApi()
  const userId = useSession().user?.id
  /** The unread count that the list was last loaded for. Copies that other tabs bring later show as much. */
  const shownFor = useRef(0)

  const first = useCachedResource(source.cacheKey, async () => {
    const unread = source.countUnread(userId)
    const page = await source.load(api)
    shownFor.current = unread
    return page
  }, [api, source])
  const list = usePagedList({
    first,
    loadPage: cursor => source.load(api, { cursor }),
    idOf: item => item.id,
    resetOn: 'arrival',
    keep: source.cacheKey,
  })

  const unread = useSyncExternalStore(subscribeInbox, () => source.countUnread(userId))
  const isInSight = useSyncExternalStore(followVisibility, () => !isPageHidden())
  const [isNewsInView, newsRef] = useInView(source.newsOf(list.items))
  // A new first page drops those behind it, which somebody may be reading.
  const mayRenew = isNewsInView || list.furtherCount === 0
  const page = first.status === 'ready' && !first.stale ? first.data : null
  const { refresh } = first
  const markSeen = useCallback(
    async (userId: string) => {
      try {
        await source.markSeen(api)
        shownFor.current = 0
        source.markRead(userId)
      } catch {
        // The red dot stays; the next look at the list tries again.
      }
    },
    [api, source],
  )
  useEffect(() => {
    if (!userId || !page || unread === 0 || !isInSight) return
    // What came after the list was loaded is fetched first: nothing counts as seen that was not there to see.
    if (shownFor.current !== unread) {
      if (mayRenew) refresh()
    } else if (isNewsInView) void markSeen(userId)
  }, [userId, page, unread, isInSight, isNewsInView, mayRenew, refresh, markSeen])

  return { ...list, first, newsRef, isMissing: isMissing(first.error ?? first.refreshError) }
}

const isMissing = (error: unknown): boolean =>
  isApiError(error) && (error.status === 404 || error.code === API_ERROR_CODES.NOT_FOUND)

/** Whether the element of that id is in view, and the way to name the element. Without an id nothing is missed. */
function useInView(id: string | undefined): readonly [boolean, InboxList<never>['newsRef']] {
  const canTell = typeof IntersectionObserver === 'function'
  const [idInView, setIdInView] = useState<string | null>(null)
  const watch = useCallback(
    (element: Element | null) => {
      if (!element || !id || !canTell) return
      const observer = new IntersectionObserver(entries =>
        setIdInView(entries.at(-1)?.isIntersecting ? id : null),
      )
      observer.observe(element)
      return () => observer.disconnect()
    },
    [id, canTell],
  )
  return [!canTell || !id || idInView === id, other => (other === id ? watch : undefined)]
}

function followVisibility(listener: () => void): () => void {
  document.addEventListener('visibilitychange', listener)
  return () => document.removeEventListener('visibilitychange', listener)
}
