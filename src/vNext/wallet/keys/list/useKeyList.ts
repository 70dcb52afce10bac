import { useLayoutEffect, useState, useSyncExternalStore } from 'react'
import type { ApiKey } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { pageCacheKey } from '../../../core/storage/keys'
import { deviceStorage } from '../../../core/storage/safe'
import { type CachedResourceState, useCachedResource } from '../../../shell/kit/data/useCachedResource'
import { useReturn } from '../../../shell/kit/data/useReturn'
import { createShownKeys, type ShownKeys } from './shownKeys'

const CACHE_KEY = 'apikeys'

export interface KeyList {
  readonly resource: CachedResourceState<ApiKey[]>
  /** Null while there is nothing to show. */
  readonly keys: readonly ApiKey[] | null
  readonly shown: ShownKeys
}

/** Outlives the page: a change may end after the user has left it, and whoever comes back must see it. */
let held: { readonly userId: string; readonly shown: ShownKeys } | null = null

function shownKeysOf(userId: string): ShownKeys {
  if (held?.userId === userId) return held.shown
  const shown = createShownKeys()
  // Changes are not written to the device. What lies there from before them must not greet the user next time.
  shown.subscribe(() => {
    if (shown.isAhead()) deviceStorage.remove(pageCacheKey(userId, CACHE_KEY))
  })
  held = { userId, shown }
  return shown
}

export function useKeyList(): KeyList {
  const { apiKeys } = useApi()
  const { user } = useSession()
  const [shown] = useState(() => shownKeysOf(user?.id ?? ''))
  const resource = useCachedResource(CACHE_KEY, () => shown.load(apiKeys.list), [apiKeys])
  const { status, data, refresh } = resource
  useLayoutEffect(() => {
    if (data) shown.deliver(data)
  }, [shown, data])
  const keys = useSyncExternalStore(shown.subscribe, shown.read)

  // A key may have been stopped in another tab, or on another device.
  useReturn(refresh)

  return { resource, keys: status === 'ready' ? keys : null, shown }
}
