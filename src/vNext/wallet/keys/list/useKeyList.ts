import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import type { ApiKey } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { pageCacheKey } from '../../../core/storage/keys'
import { deviceStorage } from '../../../core/storage/safe'
import { type CachedResourceState, useCachedResource } from '../../../shell/data/useCachedResource'
import { createShownKeys, type ShownKeys } from './shownKeys'

const CACHE_KEY = 'apikeys'

export interface KeyList {
  readonly resource: CachedResourceState<ApiKey[]>
  /** Null while there is nothing to show. */
  readonly keys: readonly ApiKey[] | null
  readonly shown: ShownKeys
}

export function useKeyList(): KeyList {
  const { apiKeys } = useApi()
  const { user } = useSession()
  const [shown] = useState(createShownKeys)
  const resource = useCachedResource(CACHE_KEY, () => shown.load(apiKeys.list), [apiKeys])
  const { status, data } = resource
  useLayoutEffect(() => {
    if (data) shown.deliver(data)
  }, [shown, data])
  const keys = useSyncExternalStore(shown.subscribe, shown.read)

  // Changes are not written to the device. What lies there from before them must not greet the user next time.
  useEffect(() => {
    if (keys && user && shown.isAhead()) deviceStorage.remove(pageCacheKey(user.id, CACHE_KEY))
  }, [keys, user, shown])

  return { resource, keys: status === 'ready' ? keys : null, shown }
}
