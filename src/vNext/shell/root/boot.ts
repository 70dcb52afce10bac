import type { QichuanApi } from '../../core/api/QichuanApi'
import { isPageServed } from '../../core/diagnostics/pageServed'
import { isStaleChunkError } from '../../core/diagnostics/recovery'
import { API_ERROR_CODES, type ApiError, toApiError } from '../../core/errors'
import type { SessionStore } from '../../core/session/types'

export type BootState =
  | { readonly phase: 'starting' }
  | { readonly phase: 'ready'; readonly api: QichuanApi }
  /** The backend could not be asked, so nobody knows whether the user is signed in. */
  | { readonly phase: 'blocked'; readonly message: string; readonly cause: 'network' | 'site-storage' }
  | { readonly phase: 'failed'; readonly message: string }

export type RestoreVerdict = 'signed-out' | 'blocked'

export interface BootSteps {
  readonly store: SessionStore
  /** Only the live client has a session to bring back; the demo starts signed in. */
  readonly restores: boolean
  readonly createClient: () => Promise<QichuanApi>
  readonly wipeAllLocalData: () => void
  readonly wipeUserLocalData: (userId: string) => void
}

/** Starts the client and, where a session may still live, asks the backend who is signed in. */
export async function bootClient({
  store,
  restores,
  createClient,
  wipeAllLocalData,
  wipeUserLocalData,
}: BootSteps): Promise<BootState> {
  try {
    await store.ready()
    const api = await createClient()
    if (restores && store.canRestore()) {
      const cachedUser = store.getUser()
      const restore = restoreSession(api, store)
      // A cached user sees the page at once; the answer only refreshes the profile.
      if (cachedUser) {
        void restore.then(failure => {
          // The page may not be there yet to notice that its user has gone.
          const isGone = failure !== null && isSessionGone(failure) && store.getUser()?.id !== cachedUser.id
          if (isGone) wipeUserLocalData(cachedUser.id)
        })
        return { phase: 'ready', api }
      }
      // A renewed session names its user before the profile has come.
      const failure = await Promise.race([restore, untilSignedIn(store)])
      if (failure && !store.getUser()) {
        if (classifyRestoreFailure(failure) === 'blocked') {
          const cause = failure.code === API_ERROR_CODES.STORAGE_BLOCKED ? 'site-storage' : 'network'
          return { phase: 'blocked', message: failure.message || 'restore blocked', cause }
        }
        if (isSessionGone(failure)) wipeAllLocalData()
      }
    }
    // Another tab may have signed in without this one hearing of it.
    store.subscribe(() => {
      if (!store.getUser() && store.canRestore()) void restoreSession(api, store)
    })
    return { phase: 'ready', api }
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error)
    // The client itself comes over the network.
    const isOffline = isStaleChunkError(error) && !(await isPageServed())
    return isOffline ? { phase: 'blocked', message, cause: 'network' } : { phase: 'failed', message }
  }
}

function untilSignedIn(store: SessionStore): Promise<null> {
  return new Promise(resolve => {
    const look = () => {
      if (!store.getUser()) return
      unsubscribe()
      resolve(null)
    }
    const unsubscribe = store.subscribe(look)
    look()
  })
}

async function restoreSession(api: QichuanApi, store: SessionStore): Promise<ApiError | null> {
  const guard = store.captureUserUpdateGuard()
  try {
    const user = await api.auth.me()
    if (guard && user !== store.getUser()) await store.updateUser(user, guard)
    return null
  } catch (error) {
    return toApiError(error)
  }
}

export function classifyRestoreFailure(failure: unknown): RestoreVerdict {
  const error = toApiError(failure)
  if (isSessionGone(error)) return 'signed-out'
  const couldNotAsk = error.code === API_ERROR_CODES.STORAGE_BLOCKED || error.retryable
  // The backend tells whoever has no session to sign in. Another refusal is that of a firewall or a hotel.
  return couldNotAsk || error.status !== undefined ? 'blocked' : 'signed-out'
}

const isSessionGone = ({ code, status }: ApiError) =>
  code === API_ERROR_CODES.SESSION_EXPIRED || code === API_ERROR_CODES.UNAUTHORIZED || status === 401
