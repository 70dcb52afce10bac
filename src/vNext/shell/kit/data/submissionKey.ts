import { makeIdempotencyKey } from '../../../core/idempotency'
import { recordOf } from '../../../core/isRecord'
import { tabStorage } from '../../../core/storage/safe'

/**
 * The key of an order that may already be paid for. The same text keeps it until the backend has accepted it,
 * also across a reload of the tab.
 */
export interface SubmissionKey {
  keyFor(payload: string): string
  /** The text that was last sent and not accepted, as far as is known. */
  unanswered(): string | null
  /** The next request is a new one, whatever it asks for. */
  forget(): void
}

/** `storageKey` names the user between its dots, so that it goes with them. */
export function createSubmissionKey(storageKey: string, actionName: string): SubmissionKey {
  const { key, payload } = readRecord(storageKey)
  let held = typeof key === 'string' && typeof payload === 'string' ? { key, payload } : null
  return {
    keyFor(payload) {
      if (held?.payload !== payload) {
        held = { key: makeIdempotencyKey(actionName), payload }
        tabStorage.setJson(storageKey, held)
      }
      return held.key
    },
    unanswered: () => held?.payload ?? null,
    forget() {
      held = null
      tabStorage.remove(storageKey)
    },
  }
}

/** What the tab keeps under a key, each field yet to be examined. */
export function readRecord(key: string): Readonly<Record<string, unknown>> {
  return recordOf(tabStorage.getJson(key))
}
