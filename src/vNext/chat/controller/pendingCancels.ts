import { type ApiError, toApiError } from '../../core/errors'
import { acceptsLocalData } from '../../core/storage/caches'
import { pendingCancelsKey } from '../../core/storage/keys'
import { deviceStorage, type SafeStorage } from '../../core/storage/safe'

// A stopped answer goes on costing until the backend has heard of the stop. What could not be told yet
// waits here, per user and on the device.

export const PENDING_CANCEL_MAX = 50
export const PENDING_CANCEL_TTL_MS = 86_400_000

const MAX_DELAY_MS = 300_000
const MAX_TEXT_LENGTH = 256

export interface PendingCancel {
  readonly requestId: string
  /** Sent with every attempt. */
  readonly idempotencyKey: string
  readonly createdAt: number
  readonly attempts: number
  readonly nextAttemptAt: number
}

type Storage = Pick<SafeStorage, 'getJson' | 'setJson' | 'remove'>

/** Serves while the device keeps nothing. */
const inMemory = new Map<string, readonly PendingCancel[]>()

const isText = (value: unknown): boolean =>
  typeof value === 'string' && value.length > 0 && value.length <= MAX_TEXT_LENGTH

export function isPendingCancelEntry(value: unknown): value is PendingCancel {
  if (typeof value !== 'object' || value === null) return false
  const { requestId, idempotencyKey, createdAt, attempts, nextAttemptAt } = value as Record<string, unknown>
  return (
    isText(requestId) &&
    isText(idempotencyKey) &&
    Number.isFinite(createdAt) &&
    Number.isInteger(attempts) &&
    Number(attempts) >= 0 &&
    Number.isFinite(nextAttemptAt)
  )
}

export function readPendingCancels(
  userId: string,
  storage: Storage = deviceStorage,
): readonly PendingCancel[] {
  const stored = storage.getJson(pendingCancelsKey(userId))
  if (!Array.isArray(stored)) return inMemory.get(userId) ?? []
  const entries = stored.filter(isPendingCancelEntry).slice(-PENDING_CANCEL_MAX)
  inMemory.set(userId, entries)
  return entries
}

export function writePendingCancels(
  userId: string,
  entries: readonly PendingCancel[],
  storage: Storage = deviceStorage,
): void {
  const kept = entries.slice(-PENDING_CANCEL_MAX)
  inMemory.set(userId, kept)
  if (kept.length === 0) storage.remove(pendingCancelsKey(userId))
  else if (acceptsLocalData(userId)) storage.setJson(pendingCancelsKey(userId), kept)
}

/** A request that is queued already keeps its first key, and is due at once. */
export function queuePendingCancel(
  userId: string,
  requestId: string,
  idempotencyKey: string,
  now = Date.now(),
  storage: Storage = deviceStorage,
): PendingCancel {
  const entries = readPendingCancels(userId, storage)
  const known = entries.find(entry => entry.requestId === requestId)
  const entry: PendingCancel = known
    ? { ...known, nextAttemptAt: Math.min(known.nextAttemptAt, now) }
    : { requestId, idempotencyKey, createdAt: now, attempts: 0, nextAttemptAt: now }
  writePendingCancels(userId, [...entries.filter(other => other !== known), entry], storage)
  return entry
}

export const pendingCancelBackoffMs = (attempts: number): number =>
  Math.min(MAX_DELAY_MS, 1000 * 2 ** Math.min(attempts, 8))

/** "stop" means that the session is at fault: the rest would fail as well. */
export function classifyCancelError({ code, status, retryable }: ApiError): 'remove' | 'stop' | 'retry' {
  if (status === 404 || code === 'NOT_FOUND' || code.endsWith('_NOT_FOUND')) return 'remove'
  if (status === 401 || code === 'UNAUTHORIZED' || code === 'SESSION_EXPIRED') return 'stop'
  if ((status === 409 && code === 'IDEMPOTENCY_IN_PROGRESS') || status === 429 || retryable) return 'retry'
  return 'remove'
}

interface Drain {
  readonly userId: string
  readonly cancel: (requestId: string, idempotencyKey: string) => Promise<void>
  /** Whether this user is still signed in. */
  readonly isCurrent: () => boolean
  readonly now?: () => number
  readonly storage?: Storage
}

/** Sends what is due, one after another. */
export async function drainPendingCancels({
  userId,
  cancel,
  isCurrent,
  now = Date.now,
  storage = deviceStorage,
}: Drain): Promise<void> {
  // Other tabs and newer stops write the same list: it is read again before each change.
  const replace = (requestId: string, next: (entry: PendingCancel) => readonly PendingCancel[]) => {
    const entries = readPendingCancels(userId, storage)
    writePendingCancels(
      userId,
      entries.flatMap(entry => (entry.requestId === requestId ? next(entry) : [entry])),
      storage,
    )
  }

  for (const { requestId, idempotencyKey, createdAt, nextAttemptAt } of readPendingCancels(userId, storage)) {
    if (!isCurrent()) return
    if (now() - createdAt > PENDING_CANCEL_TTL_MS) {
      replace(requestId, () => [])
      continue
    }
    if (nextAttemptAt > now()) continue

    let verdict: ReturnType<typeof classifyCancelError> = 'remove'
    try {
      await cancel(requestId, idempotencyKey)
    } catch (thrown) {
      verdict = classifyCancelError(toApiError(thrown))
    }
    if (!isCurrent()) return
    replace(requestId, entry => {
      if (verdict === 'remove') return []
      const attempts = entry.attempts + 1
      return [{ ...entry, attempts, nextAttemptAt: now() + pendingCancelBackoffMs(attempts) }]
    })
    if (verdict === 'stop') return
  }
}
