import { endsAttempts, isApiError } from '../../../core/errors'
import { makeIdempotencyKey } from '../../../core/idempotency'

/**
 * How long an action keeps its idempotency key. While it does, the backend carries the action out once,
 * however often it is sent.
 *
 * - `unchanged`: while the same input is sent again, until it succeeds. For forms that create something.
 * - `success`: per target, across all failures. For what must never happen twice, such as placing an order.
 * - `answer`: per target, until the backend has answered, be it with a refusal. For switches and row actions,
 *   which may be wanted again with another outcome.
 */
export type KeyLife = 'unchanged' | 'success' | 'answer'

/** By target, as JSON can hold them. */
export type HeldKeys = Readonly<Record<string, { readonly key: string; readonly fingerprint: string }>>

export interface ActionKeys {
  /** `target` is what the action is done to; `input` all that is sent. */
  keyFor(target: string, input: unknown): string
  succeeded(target: string): void
  failed(target: string, error: unknown): void
  /** The next action is a new one, whatever is sent. */
  forget(): void
  /** For whoever keeps them beyond the life of the page. */
  held(): HeldKeys
  /** Takes over what an earlier page has held. */
  resume(held: HeldKeys): void
}

/** Files have no text of their own: two different ones would pass for the same input. */
const describeFile = (_key: string, value: unknown): unknown =>
  value instanceof Blob
    ? [value.type, value.size, value instanceof File && [value.name, value.lastModified]]
    : value

/** Tells one input from another without its words: drafts keep it on the device, where no secret may lie. */
export function digestOf(text: string): string {
  const sums = [31, 16_777_619].map(factor => {
    let sum = text.length
    for (let index = 0; index < text.length; index += 1) {
      sum = (Math.imul(sum, factor) + text.charCodeAt(index)) | 0
    }
    return sum
  })
  return sums.join(' ')
}

export function createActionKeys(actionName: string, life: KeyLife): ActionKeys {
  const held = new Map<string, HeldKeys[string]>()
  return {
    keyFor(target, input) {
      const fingerprint = life === 'unchanged' ? digestOf(JSON.stringify(input, describeFile) ?? '') : ''
      const last = held.get(target)
      if (last?.fingerprint === fingerprint) return last.key
      const key = makeIdempotencyKey(actionName)
      held.set(target, { key, fingerprint })
      return key
    },
    succeeded: target => void held.delete(target),
    failed(target, error) {
      if (life === 'answer' && isApiError(error) && endsAttempts(error)) held.delete(target)
    },
    forget: () => held.clear(),
    held: () => Object.fromEntries(held),
    resume(known) {
      for (const [target, last] of Object.entries(known)) held.set(target, last)
    },
  }
}
