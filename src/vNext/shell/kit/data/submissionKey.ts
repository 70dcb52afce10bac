import { makeIdempotencyKey } from '../../../core/idempotency'
import { recordOf } from '../../../core/isRecord'
import { unfinishedStorage } from '../../../core/storage/safe'

/** After a day nobody waits for an answer any more: who asks for the same again wants another one. */
const WAITING_MS = 86_400_000

/**
 * The key of an order that may already be paid for. The same text keeps it until the backend has accepted it,
 * also when the page goes away meanwhile.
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
  const { key, payload } = readSent(storageKey)
  let held = typeof key === 'string' && typeof payload === 'string' ? { key, payload } : null
  return {
    keyFor(payload) {
      if (held?.payload !== payload) {
        held = { key: makeIdempotencyKey(actionName), payload }
        keepSent(storageKey, held)
      }
      return held.key
    },
    unanswered: () => held?.payload ?? null,
    forget() {
      held = null
      unfinishedStorage.remove(storageKey)
    },
  }
}

/** What is kept under a key, each field yet to be examined. */
export function readRecord(key: string): Readonly<Record<string, unknown>> {
  return recordOf(unfinishedStorage.getJson(key))
}

/** The same of something that was sent, for as long as its end may be waited for. */
export function readSent(key: string): Readonly<Record<string, unknown>> {
  const sent = readRecord(key)
  return Date.now() - Number(sent.at) > WAITING_MS ? {} : sent
}

export const keepSent = (key: string, sent: object): void =>
  void unfinishedStorage.setJson(key, { ...sent, at: Date.now() })
