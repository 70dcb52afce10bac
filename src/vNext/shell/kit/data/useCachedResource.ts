import {
  type DependencyList,
  useCallback,
  useLayoutEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react'
import { useSession } from '../../../core/contexts'
import { type CachedPage, type CachedPageState, openCachedPage } from './cachedPage'
import { useDoubt } from './doubt'
import { useDependencies } from './useDependencies'
import { useLatest } from './useLatest'

export type CachedResourceState<T> = CachedPageState<T> & {
  /** Loads again and shows that it does, unless the data shown are an older copy anyway. */
  readonly reload: () => void
  /** Loads again behind the data shown. */
  readonly refresh: () => void
  /** Replaces the data here, in the cache and on every other screen that shows them. */
  readonly mutate: CachedPage<T>['mutate']
}

export interface CachedResourceOptions {
  /** While false nothing is loaded; a cached copy shows all the same. */
  readonly enabled?: boolean
}

/**
 * Shows the signed-in user's last copy of a page at once and loads a fresh one behind it. Without a cache
 * key it is a plain loader.
 */
export function useCachedResource<T>(
  cacheKey: string | null,
  load: () => Promise<T>,
  dependencies: DependencyList,
  { enabled = true }: CachedResourceOptions = {},
): CachedResourceState<T> {
  const { user } = useSession()
  const page = usePage<T>(user?.id ?? null, cacheKey, enabled)
  const state = useSyncExternalStore(page.subscribe, page.read)
  const [attempt, setAttempt] = useState(0)
  const run = useDependencies([attempt, ...dependencies])
  const latestLoad = useLatest(load)

  // Layout effects: no other screen can write between the first look at the cache and the first listening,
  // and data of the old dependencies are never painted as those of the new ones.
  useLayoutEffect(() => page.follow(), [page])
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new run starts a new load.
  useLayoutEffect(() => {
    if (enabled) return page.load(() => latestLoad.current())
    page.rest()
  }, [page, enabled, run, latestLoad])

  const reload = useCallback(() => setAttempt(count => count + 1), [])
  const refresh = useCallback(() => {
    page.requestRefresh()
    reload()
  }, [page, reload])
  useDoubt(refresh)
  return useMemo(() => ({ ...state, reload, refresh, mutate: page.mutate }), [state, reload, refresh, page])
}

/** The page of this user and key; another user's data are gone in the very render that names the new one. */
function usePage<T>(userId: string | null, cacheKey: string | null, willLoad: boolean): CachedPage<T> {
  const [held, setHeld] = useState(() => openCachedPage<T>(userId, cacheKey, willLoad))
  if (held.userId === userId && held.cacheKey === cacheKey) return held
  const next = openCachedPage<T>(userId, cacheKey, willLoad)
  setHeld(next)
  return next
}
