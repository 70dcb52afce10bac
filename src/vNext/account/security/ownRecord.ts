import type { QichuanApi } from '../../core/api/QichuanApi'
import type { User } from '../../core/api/types'
import { toApiError } from '../../core/errors'
import type { SessionStore } from '../../core/session/types'
import { isInDoubt } from '../../shell/kit/data/doubt'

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

/** Where a change of the own record had no answer, the record itself tells whether it was made. */
export async function changedRecord(
  { auth }: QichuanApi,
  answer: Promise<User>,
  isMade: (now: User) => boolean,
): Promise<User> {
  try {
    return await answer
  } catch (failure) {
    const now = isInDoubt(toApiError(failure)) ? await auth.me().catch(() => null) : null
    if (now && isMade(now)) return now
    throw failure
  }
}
