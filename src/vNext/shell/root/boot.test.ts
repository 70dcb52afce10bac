import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { demoAuthResult, demoUser } from '../../core/demo/session'
import { type ApiErrorInput, createApiError } from '../../core/errors'
import { createMemorySessionStore } from '../../core/session/memory'
import type { SessionStore } from '../../core/session/types'
import { bootClient } from './boot'

const noCachedUser: SessionStore = { ...createMemorySessionStore(), canRestore: () => true }

function start(store: SessionStore, me: () => Promise<unknown>) {
  const wipeAllLocalData = vi.fn()
  const api = { auth: { me } } as unknown as QichuanApi
  const wipeUserLocalData = vi.fn()
  const wipes = { wipeAllLocalData, wipeUserLocalData }
  const boot = bootClient({ store, restores: true, createClient: async () => api, ...wipes })
  return { boot, ...wipes }
}

it.each<[string, ApiErrorInput | TypeError, string, boolean]>([
  ['refused', { code: 'SESSION_EXPIRED', message: '登录已过期', status: 401 }, 'ready', true],
  ['refused by a firewall', { code: 'FORBIDDEN', message: '', status: 403 }, 'blocked', false],
  ['unreachable', new TypeError('Failed to fetch'), 'blocked', false],
  ['without storage', { code: 'DEVICE_STORAGE_BLOCKED', message: '' }, 'blocked', false],
  ['down', { code: 'SERVER_ERROR', message: '', status: 503, retryable: true }, 'blocked', false],
])('starts when the restore is %s', async (_, failure, phase, wipes) => {
  const thrown = failure instanceof Error ? failure : createApiError(failure)
  const { boot, wipeAllLocalData } = start(noCachedUser, () => Promise.reject(thrown))
  const state = await boot
  expect(state.phase).toBe(phase)
  if (state.phase === 'blocked') expect(state.message).not.toBe('')
  expect(wipeAllLocalData).toHaveBeenCalledTimes(wipes ? 1 : 0)
})

it('removes what a cached user has left on the device when their session turns out to be over', async () => {
  const store = createMemorySessionStore(demoAuthResult)
  const { boot, wipeUserLocalData } = start(store, async () => {
    await store.clear()
    throw createApiError({ code: 'SESSION_EXPIRED', message: '登录已过期', status: 401 })
  })
  await boot
  await vi.waitFor(() => expect(wipeUserLocalData).toHaveBeenCalledWith(demoUser.id))
})

it('shows a cached user the page before the backend has answered, then takes the fresh profile', async () => {
  const store = createMemorySessionStore(demoAuthResult)
  let answer = (_: unknown) => {}
  const { boot } = start(store, () => new Promise(resolve => (answer = resolve)))
  expect((await boot).phase).toBe('ready')
  answer({ ...demoUser, displayName: '林舟' })
  await vi.waitFor(() => expect(store.getUser()?.displayName).toBe('林舟'))
})

it('starts as soon as the renewed session names its user, without waiting for the profile', async () => {
  const store: SessionStore = { ...createMemorySessionStore(), canRestore: () => true }
  const { boot } = start(store, async () => {
    await store.save(demoAuthResult)
    return new Promise(() => {})
  })
  expect((await boot).phase).toBe('ready')
})
