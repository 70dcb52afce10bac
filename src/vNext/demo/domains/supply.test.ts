/*
 * Exercises the supply operations through the admin side of the mock API, on a clock that moves
 * only when a test advances it. Each call to open builds its own clock and state, so balances,
 * search keys and quotas start afresh. The auto-probe settings are the exception: they are shared
 * by all clients and outlive the test that changes them.
 */
import { expect, test } from 'vitest'
import type { MockScenarioId } from '../../core/demo/scenarios'
import { createStillClock } from '../engine/clock'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'

function open(scenario: MockScenarioId = 'normal') {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  const { admin } = createMockQichuanApi({ getScenario: () => scenario, clock, state })
  return { clock, state, admin }
}

test('the health report adds its requests up', async () => {
  // The sums follow from the watched models: 24 + 40 + 40 + 18 + 0 requests make 122. Every 2nd of
  // 24 and every 7th of 40 fail, which gives 12 + 5 = 17.
  const { totals, items } = await open().admin.modelHealth(60)
  expect(totals).toEqual({
    models: 5,
    healthy: 2,
    unstable: 1,
    failing: 1,
    idle: 1,
    requests: 122,
    failed: 17,
  })
  // Averages cover successful requests only, in the order of the watched list. The first model's
  // 12 successes add 382 ms on average to its base of 2200; the idle model has none, hence null.
  expect(items.map(({ avgDurationMs }) => avgDurationMs)).toEqual([2582, 1950, 1144, 1315, null])
  // This model has two channels, but one carries the disabled mark.
  expect(items[1]).toMatchObject({ enabledRouteCount: 1, singleRoute: true })
  expect(items[4]).toMatchObject({ successRate: null, lastRequestAt: null, lastError: null })
})

test('turning the probe on sweeps once, for every client of the page', async () => {
  const { admin, clock } = open()
  const settings = { enabled: true, intervalMinutes: 5 }
  const { lastSweepAt, channels } = await admin.setModelHealthAutoProbe(settings)
  expect(channels.map(({ success }) => success)).toEqual([true, false])
  clock.advance(60_000)
  // The probe is already on, so a minute later this call must keep the old sweep time.
  expect(await admin.setModelHealthAutoProbe({ ...settings, timeoutRetry: false })).toMatchObject({
    lastSweepAt,
    timeoutRetry: false,
  })
  // A new client with its own state still sees the settings made through the first one.
  expect((await open().admin.modelHealth(60)).autoProbe).toMatchObject({ enabled: true, lastSweepAt })
  // The cast gets a wrong type past the compiler to reach the check made at run time.
  await expect(
    admin.setModelHealthAutoProbe({ enabled: false, intervalMinutes: 5, timeoutRetry: 'no' as never }),
  ).rejects.toMatchObject({ code: 'INVALID_AUTO_PROBE' })
  await expect(open('forbidden').admin.setModelHealthAutoProbe(settings)).rejects.toMatchObject({
    code: 'FORBIDDEN',
  })
})

test('a search key is known by its end alone, and its provider starts at once', async () => {
  const { admin, state } = open()
  // One character too short, one too long, and one with blanks inside.
  for (const apiKey of ['1234567', 'x'.repeat(513), 'with a blank']) {
    await expect(admin.saveWebSearchConfig({ provider: 'bocha', apiKey })).rejects.toMatchObject({
      code: 'INVALID_SEARCH_API_KEY',
    })
  }
  await expect(admin.activateWebSearchProvider('bocha')).rejects.toMatchObject({
    code: 'SEARCH_PROVIDER_NOT_CONFIGURED',
  })
  // The outer blanks are trimmed before the suffix is taken, so it ends in 8 and not in a space.
  expect(await admin.saveWebSearchConfig({ provider: 'bocha', apiKey: ' 12345678 ' })).toMatchObject({
    provider: 'bocha',
    configured: true,
    keySuffix: '5678',
  })
  // The start of the key must not be left anywhere in the stored providers.
  expect(JSON.stringify(state.webSearchProviders)).not.toContain('1234')
  // Without an argument the active provider is cleared, which saving the key made bocha.
  expect(await admin.clearWebSearchConfig()).toMatchObject({ provider: 'bocha', configured: false })
})

test('an official quota goes before one typed by hand, but not in the answer to typing it', async () => {
  const { admin } = open()
  const quotaOf = async () => (await admin.webSearchQuota()).items[1]
  expect(await quotaOf()).toMatchObject({
    provider: 'tavily',
    kind: 'official',
    remaining: 863,
    manual: null,
  })
  const saved = await admin.saveWebSearchQuota({ provider: 'tavily', remaining: 500 })
  // The answer to typing a figure shows that figure; the next read puts the official one first
  // again.
  expect(saved).toMatchObject({ kind: 'manual', remaining: 500, official: null })
  expect(await quotaOf()).toMatchObject({ kind: 'official', manual: { entered: 500 } })
  // Below zero, one above the maximum, and a fraction.
  for (const remaining of [-1, 100_000_000, 0.5]) {
    await expect(admin.saveWebSearchQuota({ provider: 'tavily', remaining })).rejects.toMatchObject({
      code: 'INVALID_QUOTA_REMAINING',
    })
  }
  // The official figure still exists, but the answer to clearing leaves it out as well.
  expect(await admin.clearWebSearchQuota('tavily')).toMatchObject({ kind: 'none', remaining: null })
})

// Missing days mean 30, values below 1 are raised to 1, fractions are cut off, and 90 is the most.
test.each([
  [undefined, 30],
  [0, 1],
  [7.9, 7],
  [365, 90],
])('searches over %s days show %i rows, also without data', async (days, rows) => {
  const usage = await open().admin.webSearchUsage(days)
  expect(usage.daily).toHaveLength(rows)
  expect(usage.daily.at(-1)).toMatchObject({ date: '2026-09-15', total: usage.today })
  // The total does not depend on the days asked for: 118 older searches are added to the last 30
  // days.
  expect(usage.total).toBe(usage.last30d + 118)
  const empty = await open('empty').admin.webSearchUsage(days)
  // Without data the same dates are listed, with zeros.
  expect(empty.daily.map(({ date }) => date)).toEqual(usage.daily.map(({ date }) => date))
  expect(empty).toMatchObject({ total: 0, today: 0, lastUsedAt: null })
})

test('a refresh asks only the suppliers whose credential it has', async () => {
  const { admin, state } = open()
  const manual = state.upstreamBalances[2]
  await admin.createUpstreamBalance({ name: ' ', kind: 'moonshot', amountMicrounits: 5 }, 'k')
  await admin.createUpstreamBalance(
    { kind: 'deepseek', credential: ' sk-123456 ', amountMicrounits: 5 },
    'k2',
  )
  const balances = await admin.refreshUpstreamBalances()
  // One refresh takes 1,230,000 off, so this source started at 412,350,000.
  expect(balances[0]?.amountMicrounits).toBe(411_120_000)
  expect(balances[2]).toMatchObject({ ...manual })
  // The first new source has no credential and keeps its 5. The second has one, and 5 less
  // 1,230,000 stops at 0.
  expect(balances.slice(3)).toMatchObject([
    { name: '未命名上游', amountMicrounits: 5, lastError: '未配置凭据', sortOrder: 3 },
    { amountMicrounits: 0, credentialSuffix: '3456', lastError: null, sortOrder: 4 },
  ])
})

test('a changed balance keeps what was not sent, and its last reading unless a new one came', async () => {
  const { admin, state, clock } = open()
  // A copy is needed because an update changes the stored object in place.
  const stored = structuredClone(state.upstreamBalances[0])
  const update = (input: Parameters<typeof admin.updateUpstreamBalance>[1], key: string) =>
    admin.updateUpstreamBalance('ubs_kkai', input, key)
  const now = new Date(clock.now()).toISOString()

  // A blank name keeps the old one, while null clears the credential and the amount. A cleared
  // amount is no reading, so lastFetchedAt stays as stored.
  const change = { name: ' ', credential: null, amountMicrounits: null }
  expect(await update(change, 'k')).toEqual({
    ...stored,
    hasCredential: false,
    credentialSuffix: null,
    amountMicrounits: null,
    balanceScope: 'key_quota',
    estimatedCnyMicrounits: null,
    updatedAt: now,
  })
  expect(await update({ amountMicrounits: 7 }, 'k2')).toMatchObject({
    amountMicrounits: 7,
    lastFetchedAt: now,
  })
  await expect(admin.updateUpstreamBalance('none', {}, 'k3')).rejects.toMatchObject({
    message: '上游余额源不存在',
  })
  await admin.deleteUpstreamBalance('none', 'k')
  // The key k2 already served an update, yet this delete takes effect: the same key may be used
  // for different operations.
  await admin.deleteUpstreamBalance('ubs_kkai', 'k2')
  expect(state.upstreamBalances.map(({ id }) => id)).toEqual(['ubs_deepseek', 'ubs_manual'])
})

test('a balance is worth what its units cost, and is fresh once a refresh could read it', async () => {
  const { admin, clock } = open()
  const input = {
    kind: 'newapi-account',
    credential: 'token',
    amountMicrounits: 9_230_000,
    currency: 'UNIT',
  } as const
  const { id } = await admin.createUpstreamBalance(input, 'k')
  // 9.23 units at 0.25 yuan each make 2.3075 yuan, or 2,307,500 microunits.
  const priced = await admin.updateUpstreamBalance(id, { cnyPerUnitMicrounits: 250_000 }, 'k2')
  expect(priced).toMatchObject({ balanceScope: 'account', estimatedCnyMicrounits: 2_307_500 })
  // An amount given by hand is no successful refresh.
  expect(priced.lastSuccessAt).toBeUndefined()

  clock.advance(1000)
  const refreshed = await admin.refreshUpstreamBalances()
  // The refresh leaves 9,230,000 - 1,230,000 = 8,000,000, and a quarter of that is 2,000,000.
  expect(refreshed.at(-1)).toMatchObject({
    cnyPerUnitMicrounits: 250_000,
    estimatedCnyMicrounits: 2_000_000,
    lastSuccessAt: new Date(clock.now()).toISOString(),
  })
})
