import { API_ERROR_CODES, type ApiError, createApiError, isApiError } from '../errors'
import { translate } from '../i18n/translate'
import { randomUuid } from '../idempotency'
import { createPromiseQueue, type PromiseQueue } from '../promiseQueue'
import type { RefreshTransport } from '../session/types'
import { deviceStorage } from '../storage/safe'
import { waitAtMost } from './timeLimit'

export const AUTH_LOCK_LEASE_MS = 120_000
const HEARTBEAT_MS = 5000
/** How long the other tabs may take to see what this one wrote to the device, or told them. */
const NEWS_MS = 60
/** What took longer may have slept meanwhile. */
const NAP_MS = 1000
/** A phone may put a tab to sleep that holds the lock; the others don't wait until somebody looks at it again. */
const LONGEST_WAIT_MS = 30_000

export interface AuthLockContext {
  /** Fails when another page may have taken the lock over; asked before the session is changed. */
  assertCurrent(): void
}

/**
 * Runs a task while no other tab changes the session, or fails when its turn does not come in time. A task must
 * not ask for the lock again.
 */
export type WithAuthLock = <T>(
  task: (lock: AuthLockContext) => T | Promise<T>,
  patienceMs?: number,
) => Promise<T>

const AUTH_LOCK_PHASES: readonly unknown[] = ['choosing', 'waiting', 'active'] satisfies AuthLockPhase[]
type AuthLockPhase = 'choosing' | 'waiting' | 'active'

interface AuthLockRecord {
  owner: string
  phase: AuthLockPhase
  ticket: number
  expiresAt: number
}

/** Held by the platform or the page itself, so that it cannot be lost. */
const SAFE_LOCK: AuthLockContext = { assertCurrent: () => undefined }

const pageQueues = new Map<string, PromiseQueue>()

/** Runs tasks of one name one after the other, whichever client of the page asks. */
export function runInPageQueue<T>(name: string, task: () => T | Promise<T>): Promise<T> {
  const queue = pageQueues.get(name) ?? createPromiseQueue()
  pageQueues.set(name, queue)
  return queue(task)
}

export function authLockName(baseUrl: string): string {
  try {
    return `qc.vnext.auth-cookie:${new URL(baseUrl).origin}`
  } catch {
    // An empty base is the page's own origin, to which locks and device storage belong anyway.
    return 'qc.vnext.auth-cookie'
  }
}

export function createAuthLock(name: string, refreshTransport: RefreshTransport): WithAuthLock {
  return async (task, patienceMs = LONGEST_WAIT_MS) => {
    if (refreshTransport === 'token') {
      return answerBeforeRelease(task, patienceMs, visit => runInPageQueue(name, () => visit(SAFE_LOCK)))
    }

    // Named locks may work all the same, but no session could be kept.
    probeDeviceStorage(`qc.vnext.auth-lock-probe.v1:${encodeURIComponent(name)}`)

    // Missing in old browsers and on plain http addresses.
    const locks = globalThis.navigator?.locks
    if (locks) {
      let started = false
      try {
        return await answerBeforeRelease(task, patienceMs, visit =>
          locks.request(name, { mode: 'exclusive' }, () => {
            started = true
            return visit(SAFE_LOCK)
          }),
        )
      } catch (failure) {
        if (started || isApiError(failure)) throw failure
      }
    }
    return answerBeforeRelease(task, patienceMs, visit =>
      runInPageQueue(name, () => withStorageTicket(name, visit)),
    )
  }
}

/**
 * Answers when the task is done, and gives the lock back a moment later: the tab that takes it next has heard
 * by then what the task changed. Otherwise it would renew a session that is new, and end it for this tab.
 */
function answerBeforeRelease<T>(
  task: (lock: AuthLockContext) => T | Promise<T>,
  patienceMs: number,
  takeLock: (visit: (lock: AuthLockContext) => Promise<void>) => Promise<void>,
): Promise<T> {
  return new Promise((resolve, reject) => {
    const askedAt = Date.now()
    let isWanted = true
    const patience = waitAtMost(patienceMs, () => {
      isWanted = false
      reject(authCoordinationBusy())
    })
    takeLock(async lock => {
      patience.end()
      if (!isWanted) return
      await newsSince(askedAt)
      try {
        resolve(await task(lock))
      } catch (failure) {
        reject(failure)
      }
      await newsArrived()
    }).catch(reject)
  })
}

export const newsArrived = () => new Promise<void>(resolve => setTimeout(resolve, NEWS_MS))

/** A tab that wakes up hears a moment later what the others have done since it fell asleep. */
export async function newsSince(time: number): Promise<void> {
  if (Date.now() - time > NAP_MS) await newsArrived()
}

function probeDeviceStorage(key: string): void {
  const works = deviceStorage.set(key, '1') && deviceStorage.get(key) === '1'
  if (deviceStorage.remove(key) && works) return
  throw createApiError({
    code: API_ERROR_CODES.STORAGE_BLOCKED,
    message: translate('浏览器不让本站保存数据，登录状态留不住；请在浏览器设置里允许本站的 Cookie 后重试'),
  })
}

/**
 * A lock over device storage for browsers without named locks: every page draws a ticket, and the lowest
 * one goes first. Leases tell the record of a page that is gone from that of a slow one. Before a page reads
 * the others' records it waits until they can see its own.
 */
export async function withStorageTicket<T>(
  name: string,
  task: (lock: AuthLockContext) => T | Promise<T>,
): Promise<T> {
  const prefix = `qc.vnext.auth-lock.v1:${encodeURIComponent(name)}:`
  const owner = randomUuid()
  const key = prefix + owner

  const write = (phase: AuthLockPhase, ticket: number) => {
    const record: AuthLockRecord = { owner, phase, ticket, expiresAt: Date.now() + AUTH_LOCK_LEASE_MS }
    return deviceStorage.setJson(key, record)
  }
  const remove = () => {
    deviceStorage.remove(key)
  }
  /** The own record, as long as no other page has removed or replaced it. */
  const own = (ticket: number) => {
    const record = readRecord(key)
    return record?.ticket === ticket ? record : null
  }

  let heartbeat: ReturnType<typeof setInterval> | undefined
  try {
    globalThis.window?.addEventListener('pagehide', remove, { once: true })
    if (!write('choosing', 0)) throw authCoordinationLost()
    await newsArrived()
    const ticket = Math.max(0, ...scanRecords(prefix).map(record => record.ticket)) + 1
    if (!write('waiting', ticket)) throw authCoordinationLost()
    heartbeat = setInterval(() => {
      const record = own(ticket)
      if (record && (record.phase === 'active' || record.expiresAt > Date.now())) write(record.phase, ticket)
    }, HEARTBEAT_MS)
    await newsArrived()

    while (!isNext(owner, ticket, scanRecords(prefix))) {
      await new Promise(resolve => setTimeout(resolve, 25 + Math.floor(Math.random() * 25)))
    }
    const waiting = own(ticket)
    if (waiting?.phase !== 'waiting' || waiting.expiresAt <= Date.now()) throw authCoordinationLost()
    if (!write('active', ticket)) throw authCoordinationLost()
    return await task({
      assertCurrent: () => {
        if (own(ticket)?.phase !== 'active') throw authCoordinationLost()
      },
    })
  } finally {
    clearInterval(heartbeat)
    globalThis.window?.removeEventListener('pagehide', remove)
    remove()
  }
}

function isNext(owner: string, ticket: number, records: readonly AuthLockRecord[]): boolean {
  const others = records.filter(record => record.owner !== owner)
  if (others.some(record => record.phase === 'active' && record.expiresAt <= Date.now())) {
    throw authCoordinationBusy()
  }
  return !others.some(
    other =>
      other.phase !== 'waiting' ||
      (other.ticket > 0 && other.ticket < ticket) ||
      (other.ticket === ticket && other.owner < owner),
  )
}

/** The records that count; unreadable ones and those of pages that are gone are removed. */
function scanRecords(prefix: string): AuthLockRecord[] {
  return deviceStorage
    .keys()
    .filter(key => key.startsWith(prefix))
    .flatMap(key => {
      const record = readRecord(key)
      if (record && Date.now() < record.expiresAt + graceMs(record) && !isFarAhead(record)) return [record]
      deviceStorage.remove(key)
      return []
    })
}

/**
 * An overdue page that was changing the session may still finish, so others refuse at first. After a
 * further lease it is taken for dead; should it wake up, its `assertCurrent` fails.
 */
const graceMs = (record: AuthLockRecord) => (record.phase === 'active' ? AUTH_LOCK_LEASE_MS : 0)

/** Written before the device's clock was set back: its page would have renewed it since. */
const isFarAhead = ({ expiresAt }: AuthLockRecord) => expiresAt > Date.now() + 2 * AUTH_LOCK_LEASE_MS

function readRecord(key: string): AuthLockRecord | null {
  const value = deviceStorage.getJson(key)
  if (typeof value !== 'object' || value === null) return null
  const { owner, phase, ticket, expiresAt } = value as Record<keyof AuthLockRecord, unknown>
  if (typeof owner !== 'string' || typeof ticket !== 'number' || typeof expiresAt !== 'number') return null
  return isPhase(phase) ? { owner, phase, ticket, expiresAt } : null
}

const isPhase = (value: unknown): value is AuthLockPhase => AUTH_LOCK_PHASES.includes(value)

const authCoordinationBusy = (): ApiError =>
  createApiError({
    code: 'AUTH_COORDINATION_BUSY',
    message: translate('另一个页面的登录操作尚未安全结束，请关闭旧页面后重试'),
    retryable: true,
  })

const authCoordinationLost = (): ApiError =>
  createApiError({
    code: 'AUTH_COORDINATION_LOST',
    message: translate('登录状态已在其他页面更新，请重试'),
    retryable: true,
  })
