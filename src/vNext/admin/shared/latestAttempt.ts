import { endsAttempts, isApiError } from '../../core/errors'
import { makeIdempotencyKey } from '../../core/idempotency'

/** By then an attempt without an answer has ended, and the list shows how: who presses again means it anew. */
const ATTEMPT_MS = 120_000

/**
 * For changes that undo each other, such as on and off. One whose answer was lost is sent again under its
 * idempotency key, but only while nothing else was sent: after that it is meant anew, and under its old key the
 * backend would not carry it out.
 */
export function createLatestAttempt(actionName: string) {
  let latest: { readonly change: string; readonly key: string; readonly begunAt: number } | null = null
  return async <T>(change: string, send: (key: string) => Promise<T>): Promise<T> => {
    if (latest?.change !== change || Date.now() - latest.begunAt > ATTEMPT_MS) {
      latest = { change, key: makeIdempotencyKey(actionName), begunAt: Date.now() }
    }
    try {
      const result = await send(latest.key)
      latest = null
      return result
    } catch (failure) {
      if (isApiError(failure) && endsAttempts(failure)) latest = null
      throw failure
    }
  }
}
