import { pageCacheKey } from '../../../core/storage/keys'
import { asLoadError, type LoadError } from './loadError'
import { PAGE_CACHE_EVENT, type PageCacheChange, readPageCache, writePageCache } from './pageCache'

interface Freshness {
  /** The data shown are a cached or older copy. */
  readonly stale: boolean
  /** A load runs behind the data shown. */
  readonly refreshing: boolean
  /** Why the last load behind the data shown failed, else null. */
  readonly refreshError: LoadError | null
}

export type CachedPageState<T> = Freshness &
  (
    | { readonly status: 'loading'; readonly data?: T; readonly error?: undefined }
    | { readonly status: 'ready'; readonly data: T; readonly error?: undefined }
    | { readonly status: 'error'; readonly data?: undefined; readonly error: LoadError }
  )

/** One page of one user: what it shows, and how loads, changes and other copies of the page alter that. */
export interface CachedPage<T> {
  readonly userId: string | null
  readonly cacheKey: string | null
  read(): CachedPageState<T>
  subscribe(listener: () => void): () => void
  /** Follows the writes of other screens and tabs until the returned function is called. */
  follow(): () => void
  /** The next load keeps the data shown. */
  requestRefresh(): void
  /** Answers the way to drop the result. */
  load(loader: () => Promise<T>): () => void
  /** Says that no load is running. */
  rest(): void
  /** A change that answers undefined leaves everything as it is. */
  mutate(change: (current: T | undefined) => T | undefined): void
}

const SETTLED: Freshness = { stale: false, refreshing: false, refreshError: null }

export function openCachedPage<T>(
  userId: string | null,
  cacheKey: string | null,
  willLoad: boolean,
): CachedPage<T> {
  // Without a user or a key the page is a plain loader.
  const place = userId !== null && cacheKey !== null ? { userId, cacheKey } : null
  const listeners = new Set<() => void>()
  let state: CachedPageState<T> = restore()
  let refreshRequested = false
  // Moves on with every local change and every newer copy; a load that began before it has nothing to say.
  let version = 0

  function restore(): CachedPageState<T> {
    const cached = place && readPageCache(place.userId, place.cacheKey)
    if (!cached) return { ...SETTLED, status: 'loading' }
    return { status: 'ready', data: cached.data as T, stale: true, refreshing: willLoad, refreshError: null }
  }

  function show(next: CachedPageState<T>): void {
    if (isSame(state, next)) return
    state = next
    for (const listener of [...listeners]) listener()
  }

  function adopt(data: T): void {
    version += 1
    show({ ...SETTLED, status: 'ready', data })
  }

  function showLoading(): void {
    const isOldCopy = place !== null && state.stale
    const keepsShowing = state.status === 'ready' && (isOldCopy || refreshRequested)
    refreshRequested = false
    if (keepsShowing) show({ ...state, stale: true, refreshing: true, refreshError: null })
    else show({ ...SETTLED, status: 'loading', ...(state.data !== undefined && { data: state.data }) })
  }

  return {
    userId,
    cacheKey,
    read: () => state,
    subscribe: listener => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },

    follow: () => {
      if (!place) return () => {}
      const onWrite = (event: Event) => {
        const { userId, key, data } = (event as CustomEvent<PageCacheChange>).detail
        if (userId === place.userId && key === place.cacheKey) adopt(data as T)
      }
      const onStorage = ({ key }: StorageEvent) => {
        if (key !== pageCacheKey(place.userId, place.cacheKey)) return
        const entry = readPageCache(place.userId, place.cacheKey)
        if (entry) adopt(entry.data as T)
      }
      window.addEventListener(PAGE_CACHE_EVENT, onWrite)
      window.addEventListener('storage', onStorage)
      return () => {
        window.removeEventListener(PAGE_CACHE_EVENT, onWrite)
        window.removeEventListener('storage', onStorage)
      }
    },

    requestRefresh: () => {
      refreshRequested = true
    },

    load: loader => {
      const startVersion = version
      let isWanted = true
      const isCurrent = () => isWanted && version === startVersion
      const run = async () => {
        try {
          const data = await loader()
          if (!isCurrent()) return
          adopt(data)
          if (place) writePageCache(place.userId, place.cacheKey, data)
        } catch (failure) {
          if (!isCurrent()) return
          const error = asLoadError(failure)
          if (state.status === 'ready') show({ ...state, refreshing: false, refreshError: error })
          else show({ ...SETTLED, status: 'error', error })
        }
      }
      showLoading()
      void run()
      return () => {
        isWanted = false
      }
    },

    rest: () => {
      if (state.refreshing) show({ ...state, refreshing: false })
    },

    mutate: change => {
      const data = change(state.data)
      if (data === undefined) return
      adopt(data)
      if (place) writePageCache(place.userId, place.cacheKey, data)
    },
  }
}

/** The page hears its own writes too; they must not draw the screen again. */
function isSame<T>(a: CachedPageState<T>, b: CachedPageState<T>): boolean {
  return (
    a.status === b.status &&
    Object.is(a.data, b.data) &&
    Object.is(a.error, b.error) &&
    a.stale === b.stale &&
    a.refreshing === b.refreshing &&
    Object.is(a.refreshError, b.refreshError)
  )
}
