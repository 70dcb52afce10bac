/*
 * These tests drive the key, usage and leaderboard operations through the assembled mock API, on a
 * state seeded at the time of a clock that stands still. Each test opens its own world, so nothing
 * one test changes reaches the next. The table of refusals checks that a rejected call gives the
 * expected code and leaves keys and secrets as they were. The later tests follow one key or record
 * through several calls, so the order of their steps matters.
 */
import { expect, test } from 'vitest'
import { createStillClock } from '../engine/clock'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'
import { DEV_MACHINE_KEY_ID } from '../state/seeds/keys'

function open() {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  const api = createMockQichuanApi({ clock, state })
  // Finds a seeded key by its display name, so the tests depend on these names being present in
  // the seed.
  const idOf = (name: string) => state.apiKeys.find(apiKey => apiKey.name === name)?.id ?? ''
  return { clock, state, api, idOf }
}

type World = ReturnType<typeof open>
/**
 * Has to lie at or before the time of the still clock, because enabling a key with this expiry
 * must give 'expired'.
 */
const PAST = '2026-09-01T00:00:00Z'
const addresses = (count: number) => Array.from({ length: count }, (_, index) => `10.0.0.${index}`)

// Where an input breaks two rules, the first check speaks.
test.each<[string, (world: World) => Promise<unknown>, code: string, message: string | RegExp]>([
  [
    'a bad address before a bad group',
    ({ api }) =>
      api.apiKeys.create({ name: '', allowedIps: [...addresses(25), 'x'], modelGroupId: 'earlybird' }, 'k'),
    'INVALID_ALLOWED_IPS',
    '这些 IP 无法识别：x',
  ],
  [
    'an archived group',
    ({ api }) => api.apiKeys.create({ name: '', modelGroupId: 'earlybird' }, 'k'),
    'GROUP_NOT_FOUND',
    '分组不存在或已停用',
  ],
  [
    'half a key',
    ({ api }) => api.apiKeys.createBatch({ name: '', count: 2.5, allowedIps: ['x'] }, 'k'),
    'INVALID_API_KEY_BATCH_COUNT',
    '批量数量需为 1–20 的整数',
  ],
  [
    'too many keys',
    ({ api }) => api.apiKeys.createBatch({ name: '', count: 17, allowedIps: ['x'] }, 'k'),
    'API_KEY_COUNT_LIMIT',
    '活跃 Key 总数上限 20 把：当前已有 4 把，本次最多还能再建 16 把',
  ],
  [
    'a blank new name before a bad group',
    ({ api, idOf }) => api.apiKeys.update(idOf('早鸟脚本'), { name: ' ', modelGroupId: 'earlybird' }),
    'INVALID_API_KEY_NAME',
    '密钥名称不能为空',
  ],
  [
    'the whole text of an old key',
    ({ api }) => api.apiKeys.reveal(DEV_MACHINE_KEY_ID),
    'SECRET_NOT_RECOVERABLE',
    /没有保存可显示的密钥$/,
  ],
  [
    'removing a key in use',
    ({ api }) => api.apiKeys.remove(DEV_MACHINE_KEY_ID, 'k'),
    'CONFLICT',
    '请先禁用这把 Key 再删除',
  ],
  ['a key that is gone', ({ api }) => api.apiKeys.rotate('gone', 'k'), 'NOT_FOUND', 'API Key不存在'],
])('refuses %s and changes nothing', async (_name, call, code, message) => {
  const world = open()
  // A deep copy is needed because keySecrets is a Map that the domain changes in place; a plain
  // reference would change along with it and hide the damage.
  const before = structuredClone([world.state.apiKeys, world.state.keySecrets])
  // A plain string works as a pattern here, so a message passes when it contains the text. For the
  // count of 17, the 4 active keys leave room for 16, which is the number the message must offer.
  await expect(call(world)).rejects.toMatchObject({ code, message: expect.stringMatching(message) })
  expect([world.state.apiKeys, world.state.keySecrets]).toEqual(before)
})

test('a batch is numbered, newest first, and keeps its secrets until they are rotated', async () => {
  const { api } = open()
  const { items } = await api.apiKeys.createBatch({ name: 'ci', count: 3, modelGroupId: 'standard' }, 'k')
  expect(items.map(({ name }) => name)).toEqual(['ci-1', 'ci-2', 'ci-3'])
  // Each key of a batch is put at the front of the list, so ci-3 comes first here although it is
  // last in the batch's own answer.
  const [newest] = await api.apiKeys.list()
  expect(newest).toMatchObject({ name: 'ci-3', rpmLimit: 60, modelGroup: { available: true } })
  expect(newest).not.toHaveProperty('secret')

  const id = newest?.id ?? ''
  const { secret, prefix, suffix } = await api.apiKeys.reveal(id)
  expect(secret).toBe(items[2]?.secret)
  // The length covers the fixed prefix together with the random codes of 4, 24 and 4.
  expect(secret).toHaveLength(40)
  expect(secret.startsWith(prefix) && secret.endsWith(suffix)).toBe(true)
  const rotated = await api.apiKeys.rotate(id, 'k2')
  expect(rotated.secret).not.toBe(secret)
  expect((await api.apiKeys.reveal(id)).secret).toBe(rotated.secret)
})

test('the status follows switch and expiry', async () => {
  const { api, idOf } = open()
  const id = idOf('归档脚本')
  // This key starts out disabled, and a past expiry does not turn that into 'expired': the switch
  // outranks the date.
  expect(await api.apiKeys.update(id, { expiresAt: PAST, totalLimitMicrounits: null })).toMatchObject({
    status: 'disabled',
    totalLimitMicrounits: null,
    name: '归档脚本',
  })
  expect(await api.apiKeys.enable(id, 'k')).toMatchObject({ status: 'expired' })
  expect(await api.apiKeys.update(id, { expiresAt: null })).toMatchObject({ status: 'active' })
  // The four keys active in the seed and the one just revived make five.
  expect(await api.apiKeys.disableAll('k')).toEqual({ disabled: 5 })
  await api.apiKeys.remove(id, 'k')
  // Removing a key that is already gone succeeds quietly, unlike rotating one.
  await api.apiKeys.remove(id, 'k2')
  expect(await api.apiKeys.list()).toHaveLength(4)
})

test('use is told as that of the signed-in user, by key and by month', async () => {
  const { api, state } = open()
  const { items } = await api.usage.list({ apiKeyId: DEV_MACHINE_KEY_ID })
  expect(items).toHaveLength(2)
  const all = await api.usage.list()
  expect(new Set(all.items.map(({ user }) => user?.id))).toEqual(new Set([state.me.id]))

  // The month begins at midnight in UTC+8, which is 16:00 UTC on the day before.
  expect(await api.usage.summary()).toMatchObject({ since: '2026-08-31T16:00:00.000Z', requests: 0 })
  const [record] = state.usage
  // The copied record sits exactly on the month's first moment and is counted, so the lower bound
  // is inclusive.
  if (record) state.usage = [{ ...record, createdAt: '2026-09-01T00:00:00+08:00' }, ...state.usage]
  expect(await api.usage.summary()).toMatchObject({ requests: 1, costMicrounits: record?.costMicrounits })
})

test('the leaderboard is built in until it is refreshed', async () => {
  const { api, clock } = open()
  expect(await api.leaderboard.get()).toMatchObject({ isSeed: true, updatedAt: '2026-07-31T04:54:47.830Z' })
  const { fetchedAt, models } = await api.admin.refreshLeaderboard()
  // Moving the clock on shows that updatedAt keeps the time of the refresh and not the time of
  // reading.
  clock.advance(1000)
  const refreshed = await api.leaderboard.get()
  expect(refreshed).toMatchObject({ isSeed: false, updatedAt: fetchedAt })
  expect(refreshed.models).toHaveLength(models)
})
