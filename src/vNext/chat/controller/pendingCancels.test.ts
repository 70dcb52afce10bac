// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { createApiError } from '../../core/errors'
import { pendingCancelsKey } from '../../core/storage/keys'
import {
  drainPendingCancels,
  type PendingCancel,
  pendingCancelBackoffMs,
  queuePendingCancel,
  readPendingCancels,
  writePendingCancels,
} from './pendingCancels'

const DAY = 86_400_000
const user = 'u1'
beforeEach(() => writePendingCancels(user, []))

const entry = (requestId: string, more: Partial<PendingCancel> = {}): PendingCancel => ({
  requestId,
  idempotencyKey: `key-${requestId}`,
  createdAt: 0,
  attempts: 0,
  nextAttemptAt: 0,
  ...more,
})
const failure = (status: number | undefined, code = 'X', retryable = false) =>
  createApiError({ code, message: '', status, retryable })
const drain = (cancel: (id: string, key: string) => Promise<void>, now = 0) =>
  drainPendingCancels({ userId: user, cancel, isCurrent: () => true, now: () => now })

test.each([
  ['gone', failure(404), 0],
  ['refused', failure(400), 0],
  ['not worth another try', failure(undefined), 0],
  ['still in progress', failure(409, 'IDEMPOTENCY_IN_PROGRESS'), 1],
  ['too many', failure(429), 1],
  ['offline', failure(undefined, 'NETWORK_ERROR', true), 1],
])('an entry that is answered "%s"', async (_answer, error, left) => {
  writePendingCancels(user, [entry('a')])
  await drain(async () => Promise.reject(error))
  expect(readPendingCancels(user)).toEqual(left ? [entry('a', { attempts: 1, nextAttemptAt: 2000 })] : [])
})

test('a session that ended ends the pass; what was queued meanwhile stays', async () => {
  writePendingCancels(user, [entry('a'), entry('b')])
  const cancel = vi.fn(async () => {
    queuePendingCancel(user, 'c', 'key-c', 0)
    throw failure(401)
  })
  await drain(cancel)
  expect(cancel).toHaveBeenCalledTimes(1)
  expect(readPendingCancels(user).map(({ requestId, attempts }) => [requestId, attempts])).toEqual([
    ['a', 1],
    ['b', 0],
    ['c', 0],
  ])
})

test('waits for its time, and gives up after a day', async () => {
  writePendingCancels(user, [
    entry('old', { nextAttemptAt: 9 * DAY }),
    entry('young', { createdAt: DAY, nextAttemptAt: 2 * DAY }),
  ])
  const cancel = vi.fn(async () => {})
  await drain(cancel, DAY + 1)
  expect(cancel).not.toHaveBeenCalled()
  expect(readPendingCancels(user).map(({ requestId }) => requestId)).toEqual(['young'])
  expect(pendingCancelBackoffMs(12)).toBe(256_000)
})

test('a second stop keeps the first key and makes the entry due; the oldest of 51 goes', () => {
  writePendingCancels(user, [entry('a', { nextAttemptAt: 500 })])
  expect(queuePendingCancel(user, 'a', 'other', 100)).toMatchObject({
    idempotencyKey: 'key-a',
    nextAttemptAt: 100,
  })
  for (let count = 0; count < 50; count += 1) queuePendingCancel(user, `r${count}`, 'key', 0)
  const entries = readPendingCancels(user)
  expect([entries.length, entries[0]?.requestId]).toEqual([50, 'r0'])
})

test('ignores what is no entry', () => {
  const broken = [
    { requestId: '' },
    { attempts: 0.5 },
    { idempotencyKey: 'x'.repeat(257) },
    { nextAttemptAt: undefined },
  ]
  const stored = [null, ...broken.map(part => ({ ...entry('a'), ...part })), entry('good')]
  localStorage.setItem(pendingCancelsKey(user), JSON.stringify(stored))
  expect(readPendingCancels(user)).toEqual([entry('good')])
})
