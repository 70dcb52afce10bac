import { createIdempotentAction } from '../../core/idempotency'
import type { ChatCore } from './chatCore'
import { drainPendingCancels, queuePendingCancel } from './pendingCancels'

const DRAIN_EVERY_MS = 15_000

export interface CancelQueue {
  /** Tells the backend to stop, now or as soon as it can be reached. */
  cancel(requestId: string): void
  start(): () => void
}

export function createCancelQueue(core: ChatCore): CancelQueue {
  const { api, userId, clock, isSignedIn } = core
  let isDraining = false
  let hasNewCancel = false

  async function drain() {
    if (isDraining || !isSignedIn()) return
    isDraining = true
    do {
      hasNewCancel = false
      await drainPendingCancels({ userId, cancel: api.chat.cancel, isCurrent: isSignedIn, now: clock.now })
      // An answer stopped during the pass costs money until it is told, too.
    } while (hasNewCancel && isSignedIn())
    isDraining = false
  }

  return {
    cancel(requestId) {
      queuePendingCancel(userId, requestId, createIdempotentAction('cancel').key, clock.now())
      hasNewCancel = true
      void drain()
    },

    start() {
      let stopWaiting = () => {}
      const drainAndWait = () => {
        void drain()
        stopWaiting = clock.after(DRAIN_EVERY_MS, drainAndWait)
      }
      drainAndWait()
      const unsubscribe = core.onReturn(() => void drain())
      return () => {
        stopWaiting()
        unsubscribe()
      }
    },
  }
}
