import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { AUTH_LOCK_LEASE_MS, authLockName, createAuthLock, withStorageTicket } from './authLock'
import { stubDeviceStorage } from './testing'

const NAME = authLockName('https://api.example.com/v2')
const PREFIX = `qc.vnext.auth-lock.v1:${encodeURIComponent(NAME)}:`

let entries: Map<string, string>
beforeEach(() => {
  entries = stubDeviceStorage()
  // No named locks, as on a plain http address.
  vi.stubGlobal('navigator', {})
})
afterEach(() => {
  vi.unstubAllGlobals()
})

const putRecord = (owner: string, phase: string, ticket: number, expiresAt: number) =>
  entries.set(PREFIX + owner, JSON.stringify({ owner, phase, ticket, expiresAt }))

const lockRecords = () => [...entries.keys()].filter(key => key.startsWith('qc.vnext.auth-lock'))

it('belongs to the origin of the API', () => {
  expect(NAME).toBe('qc.vnext.auth-cookie:https://api.example.com')
  expect(authLockName('')).toBe('qc.vnext.auth-cookie')
})

describe('the lock over device storage', () => {
  it('lets one page at a time in, and cleans up after each', async () => {
    let inside = 0
    const visit = () =>
      withStorageTicket(NAME, async lock => {
        inside += 1
        expect(inside).toBe(1)
        await new Promise(resolve => setTimeout(resolve, 10))
        lock.assertCurrent()
        inside -= 1
      })
    await Promise.all([visit(), visit(), visit()])
    expect(lockRecords()).toEqual([])
  })

  it.each([
    ['!', ['the other', 'this page']],
    ['~', ['this page', 'the other']],
  ])('lets the owner that sorts first go first when both drew one ticket (%s)', async (other, expected) => {
    const later = Date.now() + AUTH_LOCK_LEASE_MS
    putRecord(other, 'choosing', 0, later)
    const order: string[] = []
    const visit = withStorageTicket(NAME, () => order.push('this page'))
    // This page reads the tickets once its own record can be seen, and goes in after the same wait.
    await new Promise(resolve => setTimeout(resolve, 80))
    putRecord(other, 'waiting', 1, later)
    await new Promise(resolve => setTimeout(resolve, 200))
    order.push('the other')
    entries.delete(PREFIX + other)
    await visit
    expect(order).toEqual(expected)
  })

  it('tells the task when its record is gone', async () => {
    const visit = withStorageTicket(NAME, lock => {
      lock.assertCurrent()
      entries.clear()
      lock.assertCurrent()
    })
    await expect(visit).rejects.toMatchObject({ code: 'AUTH_COORDINATION_LOST', retryable: true })
  })

  it('does not leave a record behind when the page is left', async () => {
    vi.stubGlobal('window', new EventTarget())
    await withStorageTicket(NAME, () => {
      window.dispatchEvent(new Event('pagehide'))
      expect(lockRecords()).toEqual([])
    })
  })

  it('refuses while a page that changes the session is overdue, and forgets it after a further lease', async () => {
    putRecord('crashed', 'active', 1, Date.now() - 1000)
    await expect(withStorageTicket(NAME, () => 'in')).rejects.toMatchObject({
      code: 'AUTH_COORDINATION_BUSY',
    })
    expect(lockRecords()).toEqual([`${PREFIX}crashed`])

    putRecord('crashed', 'active', 1, Date.now() - AUTH_LOCK_LEASE_MS - 1000)
    await expect(withStorageTicket(NAME, () => 'in')).resolves.toBe('in')
    expect(lockRecords()).toEqual([])
  })

  it('passes over the records of pages that stopped waiting, of a clock that was ahead, and over rubbish', async () => {
    putRecord('gone', 'waiting', 1, Date.now() - 1)
    putRecord('ahead', 'active', 1, Date.now() + 86_400_000)
    entries.set(`${PREFIX}rubbish`, '{"owner":1}')
    await expect(withStorageTicket(NAME, () => 'in')).resolves.toBe('in')
  })
})

describe('the choice of lock', () => {
  it('prefers named locks and then writes nothing to the device', async () => {
    const request = vi.fn((_name: string, _options: object, task: () => unknown) => task())
    vi.stubGlobal('navigator', { locks: { request } })
    const withAuthLock = createAuthLock(NAME, 'cookie')
    await expect(withAuthLock(() => [...entries.keys()])).resolves.toEqual([])
    await expect(withAuthLock(() => Promise.reject(new Error('task')))).rejects.toThrow('task')
    expect(request).toHaveBeenCalledTimes(2)
  })

  it('falls back to device storage when the browser refuses named locks', async () => {
    vi.stubGlobal('navigator', { locks: { request: () => Promise.reject(new Error('SecurityError')) } })
    await expect(createAuthLock(NAME, 'cookie')(() => lockRecords().length)).resolves.toBe(1)
  })

  it('gives up on a tab that keeps the lock, and does nothing when its turn comes after all', async () => {
    let giveLock = async () => {}
    const request = (_name: string, _options: object, task: () => Promise<void>) =>
      new Promise<void>(resolve => {
        giveLock = async () => resolve(task())
      })
    vi.stubGlobal('navigator', { locks: { request } })
    const task = vi.fn()
    await expect(createAuthLock(NAME, 'cookie')(task, 20)).rejects.toMatchObject({
      code: 'AUTH_COORDINATION_BUSY',
    })
    await giveLock()
    expect(task).not.toHaveBeenCalled()
  })

  it('refuses without device storage, which a token session does not need', async () => {
    vi.stubGlobal('localStorage', undefined)
    await expect(createAuthLock(NAME, 'cookie')(() => 'in')).rejects.toMatchObject({
      code: 'DEVICE_STORAGE_BLOCKED',
    })
    await expect(createAuthLock(NAME, 'token')(() => 'in')).resolves.toBe('in')
  })
})
