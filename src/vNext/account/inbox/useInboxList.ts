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
  /** Tells the backend that the user has seen everything. */
  readonly markSeen: (api: QichuanApi) => Promise<void>
  readonly markRead: (userId: string) => void
}

export interface InboxList<T> extends PagedList<T> {
  readonly first: CachedResourceState<Page<T>>
  /** This backend has no such list. */
  readonly isMissing: boolean
  /** For the entry that the user came to see: nothing counts as seen before it has been in view. */
  readonly news: RefCallback<Element>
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
  const [isReached, news] = useCameInView()
  const isShown = isReached || list.items.length === 0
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
    if (!userId || !page || unread === 0 || !isInSight || !isShown) return
    // What came after the list was loaded is fetched first: nothing counts as seen that was not there to see.
    if (shownFor.current !== unread) refresh()
    else void markSeen(userId)
  }, [userId, page, unread, isInSight, isShown, refresh, markSeen])

  return { ...list, first, news, isMissing: isMissing(first.error ?? first.refreshError) }
}

const isMissing = (error: unknown): boolean =>
  isApiError(error) && (error.status === 404 || error.code === API_ERROR_CODES.NOT_FOUND)

function useCameInView(): readonly [boolean, RefCallback<Element>] {
  const [hasCome, setHasCome] = useState(typeof IntersectionObserver !== 'function')
  const watch = useCallback((element: Element | null) => {
    if (!element || typeof IntersectionObserver !== 'function') return
    const observer = new IntersectionObserver(entries => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) setHasCome(true)
    })
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  return [hasCome, watch]
}

function followVisibility(listener: () => void): () => void {
  document.addEventListener('visibilitychange', listener)
  return () => document.removeEventListener('visibilitychange', listener)
}
