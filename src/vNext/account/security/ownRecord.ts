import type { User } from '../../core/api/types'
import type { SessionStore } from '../../core/session/types'

/**
 * To be called before the backend is asked to change the user's own record. What it gives takes the answer
 * over, and says no once another account has signed in. Null when nobody is signed in.
 */
export function expectOwnRecord(store: SessionStore): ((changed: User) => Promise<boolean>) | null {
  const guard = store.captureUserUpdateGuard()
  return (
    guard &&
    (async changed => {
      if (await store.updateUser(changed, guard)) return true
      // The same request may have renewed the sign-in on its way, which moves the session on too.
      const renewed = store.captureUserUpdateGuard()
      return renewed?.userId === guard.userId && store.updateUser(changed, renewed)
    })
  )
}
