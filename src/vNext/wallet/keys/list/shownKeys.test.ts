import { expect, test } from 'vitest'
import type { ApiKeysApi } from '../../../core/api/QichuanApi'
import type { ApiKey } from '../../../core/api/types'
import { type ApiError, createApiError, createNetworkError } from '../../../core/errors'
import { laterAnswer } from '../../../testing/laterAnswer'
import { apiKey } from '../../../testing/records/apiKeys'
import { createKeyBackend } from './keyBackend'
import { createShownKeys } from './shownKeys'

const [a, b, c] = ['a', 'b', 'c'].map(id => apiKey({ id, status: 'active' })) as [ApiKey, ApiKey, ApiKey]

function open(keys: ApiKey[]) {
  const shown = createShownKeys()
  shown.deliver(keys)
  const ids = () => shown.read()?.map(({ id }) => id)
  const statusOf = (id: string) => shown.read()?.find(key => key.id === id)?.status
  /** A load that ends when the test says so, and is shown then. */
  const load = () => {
    const answer = laterAnswer<ApiKey[]>()
    const loaded = shown.load(() => answer.promise)
    return async (keys: ApiKey[]) => {
      answer.resolve(keys)
      shown.deliver(await loaded)
    }
  }
  return { shown, ids, statusOf, load }
}

test('a list asked for before a change cannot undo it, one asked for after it replaces all', async () => {
  const { shown, ids, statusOf, load } = open([a, b])
  const finishOld = load()
  shown.put({ ...a, status: 'disabled' })
  shown.remove('b')
  await finishOld([a, b])
  expect([ids(), statusOf('a')]).toEqual([['a'], 'disabled'])
  // Another tab may hand on its own old copy.
  shown.deliver([a, b])
  expect([ids(), statusOf('a')]).toEqual([['a'], 'disabled'])

  await load()([a, b])
  expect([ids(), statusOf('a'), shown.isAhead()]).toEqual([['a', 'b'], 'active', false])
})

test('new keys stay on top of a list that does not know them yet', async () => {
  const { shown, ids, load } = open([a])
  const finishOld = load()
  shown.add([b])
  // The same again, after an answer that was lost.
  shown.add([b])
  shown.add([c])
  expect(ids()).toEqual(['c', 'b', 'a'])
  await finishOld([a])
  expect(ids()).toEqual(['b', 'c', 'a'])
})

/** A backend that notes what it is asked under which idempotency key, and fails when told to. */
function backendOver(shown: ReturnType<typeof createShownKeys>) {
  const calls: { name: string; id: string; key: string }[] = []
  const failures: ApiError[] = []
  const answer =
    <Result>(name: string, result: (id: string) => Result) =>
    async (id: string, key: string) => {
      calls.push({ name, id, key })
      if (failures.length > 0) throw failures.shift()
      return result(id)
    }
  const operations = {
    enable: answer('enable', () => undefined),
    disable: answer('disable', () => {}),
    disableAll: (key: string) => answer('disableAll', () => ({ disabled: 1 }))('', key),
    remove: answer('remove', () => {}),
    rotate: answer('rotate', id => ({ ...apiKey({ id, prefix: 'new' }), secret: 'new-secret' })),
  }
  const backend = createKeyBackend(operations as unknown as ApiKeysApi, shown)
  const keysOf = (name: string) => calls.filter(call => call.name === name).map(({ key }) => key)
  /** Without a status nobody knows whether the request arrived. */
  const failNext = (status?: number) =>
    failures.push(status ? createApiError({ code: 'X', message: 'x', status }) : createNetworkError())
  return { backend, calls, keysOf, failNext }
}

test('a repeated change is the same request until the backend has answered', async () => {
  const { shown } = open([a, b])
  const { backend, keysOf, failNext } = backendOver(shown)
  failNext()
  await expect(backend.disable(a)).rejects.toThrow()
  failNext(500)
  await expect(backend.disable(a)).rejects.toThrow()
  await backend.disable(a)
  const [lost, refused, done] = keysOf('disable')
  expect(refused).toBe(lost)
  expect(done).not.toBe(refused)
})

test('what became of an unanswered change is told by the next list, and asked for again it is another one', async () => {
  const { shown, ids, load } = open([a, b])
  const { backend, calls, keysOf, failNext } = backendOver(shown)
  failNext()
  await expect(backend.disable(a)).rejects.toThrow()
  await load()([{ ...a, status: 'disabled' }, b])
  await backend.disable(a)
  expect(calls).toHaveLength(1)
  // Enabled in another tab. Under its old key the backend would take the new request for the first one.
  await load()([a, b])
  await backend.disable(a)
  expect(new Set(keysOf('disable')).size).toBe(2)

  failNext()
  await expect(backend.remove(a)).rejects.toThrow()
  await load()([b])
  await backend.remove(a)
  expect([keysOf('remove').length, ids()]).toEqual([1, ['b']])
})

test('all keys are stopped anew when another may run since a stop that went without an answer', async () => {
  const { shown } = open([a, { ...b, status: 'disabled' }])
  const { backend, keysOf, failNext } = backendOver(shown)
  const fail = (change: () => Promise<unknown>) => {
    failNext()
    return expect(change()).rejects.toThrow()
  }
  const starts = [() => backend.enable(b), () => fail(() => backend.enable(b)), () => shown.add([c])]
  for (const start of starts) {
    await fail(backend.disableAll)
    await start()
  }
  await backend.disableAll()
  expect(new Set(keysOf('disableAll')).size).toBe(4)
})

test('a rotation stays the same one until it succeeds or another key is rotated', async () => {
  const { shown } = open([a, b])
  const { backend, keysOf, failNext } = backendOver(shown)
  for (const key of [a, a, b]) {
    failNext(500)
    await expect(backend.rotate(key)).rejects.toThrow()
  }
  const rotated = await backend.rotate(a)
  await backend.rotate({ ...a, prefix: rotated.prefix })
  const [first, second, , ...others] = keysOf('rotate')
  expect(second).toBe(first)
  expect(new Set([first, ...others]).size).toBe(3)
  expect(rotated.secret).toBe('new-secret')
  expect(JSON.stringify(shown.read())).not.toContain('new-secret')
})

test('an active key is disabled before it is deleted, and shows so when the rest fails', async () => {
  const { shown, ids, statusOf } = open([a])
  const { backend, calls, failNext } = backendOver(shown)
  failNext(500)
  await expect(backend.remove(a)).rejects.toThrow()
  expect([calls.map(({ name }) => name), statusOf('a')]).toEqual([['disable'], 'active'])

  const removal = backend.remove(a)
  await Promise.resolve()
  failNext(500)
  await expect(removal).rejects.toThrow()
  expect(statusOf('a')).toBe('disabled')
  await backend.remove(a)
  expect(calls.map(({ name }) => name)).toEqual(['disable', 'disable', 'remove', 'remove'])
  expect(ids()).toEqual([])
})

test('a backend that answers an enabling with nothing leaves a whole key', async () => {
  const old = apiKey({ id: 'old', status: 'disabled', expiresAt: '2020-01-01T00:00:00Z' })
  const { shown, statusOf } = open([{ ...a, status: 'disabled' }, old])
  const { backend } = backendOver(shown)
  await backend.enable(a)
  await backend.enable(old)
  expect([statusOf('a'), statusOf('old')]).toEqual(['active', 'expired'])
})
