import { cloneResult } from './copies'
import { refusal } from './errors'
import { compareText } from './paging'
import { STREAM_COMPLETION } from './replayableStream'

interface Entry {
  readonly request: unknown
  readonly result: Promise<unknown>
}

export interface Idempotency {
  /** Runs once per action and key; a repeated call gets the first run's result as it was then. */
  idempotent<T>(action: string, key: string, requestBody: unknown, run: () => T | Promise<T>): Promise<T>
  /** Lets the next call with this key run afresh. */
  forgetIdempotent(action: string, key: string): void
}

/** The value with the entries of every record in one fixed order. */
export function canonicalJson(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(canonicalJson)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(
    Object.entries(value)
      .sort(([a], [b]) => compareText(a, b))
      .map(([key, entry]) => [key, canonicalJson(entry)]),
  )
}

/** Whether two canonical requests say the same. Their texts are long, so they are only made for this. */
export const isSameRequest = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

export function createIdempotency(): Idempotency {
  const entries = new Map<string, Entry>()
  const entryKey = (action: string, key: string) => `${action}\0${key}`

  return {
    forgetIdempotent: (action, key) => void entries.delete(entryKey(action, key)),

    async idempotent<T>(action: string, key: string, requestBody: unknown, run: () => T | Promise<T>) {
      const name = entryKey(action, key)
      const request = canonicalJson(requestBody)
      const known = entries.get(name)
      if (known) {
        if (!isSameRequest(known.request, request)) {
          throw refusal(409, 'IDEMPOTENCY_KEY_REUSED', '同一幂等键不能用于不同请求内容')
        }
        return cloneResult((await known.result) as T)
      }

      const forget = () => {
        if (entries.get(name) === entry) entries.delete(name)
      }
      // The entry must stand before the run starts, so that a duplicate arriving meanwhile finds it.
      const result = Promise.resolve()
        .then(run)
        .then(
          value => {
            streamCompletion(value)?.catch(forget)
            return cloneResult(value)
          },
          error => {
            forget()
            throw error
          },
        )
      const entry: Entry = { request, result }
      entries.set(name, entry)
      return cloneResult(await result)
    },
  }
}

function streamCompletion(value: unknown): Promise<void> | undefined {
  if (typeof value !== 'object' || value === null || !(STREAM_COMPLETION in value)) return undefined
  const completion = value[STREAM_COMPLETION]
  return completion instanceof Promise ? completion : undefined
}
