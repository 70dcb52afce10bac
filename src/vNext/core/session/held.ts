import type { User } from '../api/types'
import type { HeldSession, UserUpdateGuard } from './types'

/** The session a store shows, with its revision and listeners: what all three stores have in common. */
export function createSessionHolder(initial: HeldSession | null) {
  let held = initial
  let revision = 0
  const listeners = new Set<() => void>()

  return {
    current: () => held,
    /** The part of a store's interface that only reads. */
    readers: {
      getAccessToken: () => held?.accessToken ?? null,
      getRefreshToken: () => held?.refreshToken ?? null,
      getUser: () => held?.user ?? null,
      getRevision: () => revision,
    },
    hold(next: HeldSession | null) {
      held = next
      revision += 1
      for (const listener of [...listeners]) listener()
    },
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => {
        listeners.delete(listener)
      }
    },
    captureGuard(epoch: number): UserUpdateGuard | null {
      return held && { userId: held.user.id, revision, epoch }
    },
    /** The held session, when the guard still describes it and the new profile belongs to its user. */
    matching(user: User, guard: UserUpdateGuard, epoch: number): HeldSession | null {
      const unchanged = guard.revision === revision && guard.epoch === epoch
      return held && unchanged && held.user.id === user.id && held.user.id === guard.userId ? held : null
    },
  }
}
