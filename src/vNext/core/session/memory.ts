import type { AuthResult } from '../api/types'
import { createSessionHolder } from './held'
import type { HeldSession, SessionStore } from './types'

const heldFrom = ({ accessToken, refreshToken, user }: AuthResult): HeldSession => ({
  accessToken,
  refreshToken: refreshToken || null,
  user,
})

/** Holds the session for the life of the page: the demo's store. */
export function createMemorySessionStore(initial?: AuthResult): SessionStore {
  const session = createSessionHolder(initial ? heldFrom(initial) : null)
  let epoch = 0

  return {
    refreshTransport: 'token',
    ...session.readers,
    getAuthEpoch: () => epoch,
    ready: () => Promise.resolve(),
    canRestore: () => Boolean(session.current()?.refreshToken),
    captureUserUpdateGuard: () => session.captureGuard(epoch),
    async save(result) {
      epoch += 1
      session.hold(heldFrom(result))
    },
    async updateUser(user, guard) {
      const held = session.matching(user, guard, epoch)
      if (!held) return false
      session.hold({ ...held, user })
      return true
    },
    async clear() {
      epoch += 1
      session.hold(null)
    },
    subscribe: session.subscribe,
  }
}
