/*
 * Exercises the operators' side of the mock API: users, wallet adjustments, recharge codes and
 * orders, filtered records and alerts. Every test opens a world of its own, calls the API and then
 * compares the answer, or the state behind it, with expected values. Ids such as 'u-demo-02', the
 * balances and the counts come from the state that `createDemoState` builds, so a change to that
 * data has to be carried through here.
 */
import { expect, test } from 'vitest'
import { createStillClock } from '../engine/clock'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'

/**
 * The API is given the very state and clock that are returned, so a test can look behind an answer
 * or move time forward. Time stands still until a test advances it.
 */
function open() {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  return { clock, state, api: createMockQichuanApi({ clock, state }) }
}

type World = ReturnType<typeof open>

// Where an input breaks two rules, the first check speaks.
test.each<[string, (world: World) => Promise<unknown>, code: string, status: number]>([
  [
    'resetting the own password',
    ({ api, state }) => api.admin.resetUserPassword(state.me.id, 'k'),
    'CANNOT_RESET_SELF',
    400,
  ],
  ['a missing user', ({ api }) => api.admin.updateUserStatus('gone', 'active'), 'NOT_FOUND', 404],
  [
    'groups for a missing user',
    ({ api }) => api.admin.setUserModelGroups('gone', ['a', 'a']),
    'USER_NOT_FOUND',
    404,
  ],
  [
    'a group twice',
    ({ api }) => api.admin.setUserModelGroups('u-demo-02', ['earlybird', 'earlybird']),
    'INVALID_GROUP_IDS',
    400,
  ],
  [
    'an archived group',
    ({ api }) => api.admin.setUserModelGroups('u-demo-02', ['earlybird']),
    'GROUP_NOT_FOUND',
    400,
  ],
  ['a long note', ({ api }) => api.admin.setUserNote('u-demo-02', 'x'.repeat(501)), 'NOTE_TOO_LONG', 400],
  [
    'an adjustment of a balance that moved',
    ({ api }) =>
      api.admin.adjustWallet(
        { userId: 'u-demo-02', amountMicrounits: 1, reason: '', expectedCurrentMicrounits: 0 },
        'k',
      ),
    'CONFLICT',
    409,
  ],
  ['the entries of a missing user', ({ api }) => api.admin.ledger({ userId: 'x' }), 'USER_NOT_FOUND', 404],
])('refuses %s and changes nothing', async (_name, call, code, status) => {
  // Two rows pin down the order of checks: ['a', 'a'] for a missing user is answered with the
  // missing user, and 'earlybird' given twice with the repetition, though that group is also
  // archived, as the row after it shows.
  const world = open()
  // A deep copy is needed: a plain reference would still equal itself after a change made in
  // place.
  const before = structuredClone(world.state.adminUsers)
  await expect(call(world)).rejects.toMatchObject({ code, status })
  expect(world.state.adminUsers).toEqual(before)
})

test('users are found by name and status, and changed', async () => {
  const { api } = open()
  const idsOf = async (query: Parameters<typeof api.admin.users>[0]) =>
    (await api.admin.users(query)).items.map(({ id }) => id)
  // The search ignores outer blanks and letter case, and a limit of 1 doesn't cut the three
  // matches short.
  expect(await idsOf({ query: ' GUEST ', limit: 1 })).toHaveLength(3)
  expect(await idsOf({ query: '01' })).toEqual(['u-demo-01'])
  expect(await idsOf({ status: 'suspended' })).toEqual(['u-demo-03'])

  // A note of blanks alone clears the note and comes back as null.
  expect(await api.admin.setUserNote('u-demo-02', '  ')).toEqual({ userId: 'u-demo-02', adminNote: null })
  // An empty list is valid input and takes the user out of all groups.
  expect(await api.admin.setUserModelGroups('u-demo-02', [])).toEqual({ modelGroups: [] })
  const reset = await api.admin.resetUserPassword('u-demo-02', 'k')
  // Expects 'qc' and three groups of four lowercase letters or digits, in the shape of
  // qc-ab12-cd34-ef56.
  expect(reset.tempPassword).toMatch(/^qc(-[a-z\d]{4}){3}$/)
  // Repeating the call with the same key must return the first password, not make a second one.
  expect(await api.admin.resetUserPassword('u-demo-02', 'k')).toEqual(reset)
})

test('an adjustment may leave a debt, which the ledger page of the user shows', async () => {
  const { api, state } = open()
  const entries = state.adminLedger
  const input = { userId: 'u-demo-02', amountMicrounits: -100_000_000, reason: '误充追回' }
  const entry = await api.admin.adjustWallet(input, 'k')
  // The user starts with 3,200,000, so taking 100,000,000 away leaves -96,800,000: an adjustment
  // isn't stopped at zero.
  expect(entry).toMatchObject({ availableAfterMicrounits: -96_800_000, description: '误充追回' })
  // `toBe` compares identity, so the state must still hold the very array read before the
  // adjustment.
  expect(state.adminLedger).toBe(entries)
  expect((await api.admin.ledger({ userId: 'u-demo-02' })).filterUser?.balanceMicrounits).toBe(-96_800_000)

  // Blanks around the user id are dropped before the lookup.
  const third = await api.admin.ledger({ userId: ' u-demo-03 ' })
  expect(third.items.map(({ type }) => type)).toEqual(['adjustment'])
  const found = await api.admin.ledger({ query: 'guest' })
  expect(found.items).toHaveLength(entries.length - 1)
})

// Each row leads to the price by another way: 52,000,000 at a factor of 1.04 costs 50,000,000;
// 30,000,000 for 29,000,000 gives 1.0345 after rounding; with neither given, the price equals the
// amount. Codes given away for 0 have no factor, hence null.
test.each([
  [{ amountMicrounits: 52_000_000, bonusMultiplier: 1.04 }, 50_000_000, 1.04],
  [{ amountMicrounits: 30_000_000, paidAmountMicrounits: 29_000_000 }, 29_000_000, 1.0345],
  [{ amountMicrounits: 30_000_000 }, 30_000_000, 1],
  [{ amountMicrounits: 30_000_000, paidAmountMicrounits: 0 }, 0, null],
])('codes for %j cost %i each, a factor of %s', async (amounts, paidAmountMicrounits, multiplier) => {
  const { api, state } = open()
  const batch = await api.admin.createRechargeCodes({ ...amounts, quantity: 3, note: ' ' }, 'k')
  expect(batch).toMatchObject({ paidAmountMicrounits, multiplier, note: null })
  // `multiplier &&` lets null pass through for free codes. Otherwise 1.0345 becomes 1,034,500,
  // rounded because the product of fractions may miss the whole number slightly.
  expect(batch.multiplierMicros).toBe(multiplier && Math.round(multiplier * 1_000_000))
  expect(new Set(batch.codes).size).toBe(3)
  // The codes are handed out in the answer to the creation, while the batch kept at the front of
  // the state goes without them.
  expect(state.batches[0]).not.toHaveProperty('codes')
})

test('the codes of a batch are used first, then disabled', async () => {
  const { api, state } = open()
  // Batches are picked by their position in the state, so the order of the seeded batches matters
  // here.
  const [, , third, fourth] = state.batches.map(({ id }) => id)
  const { items } = await api.admin.rechargeCodeBatchCodes(fourth ?? '')
  // Writes one letter per code, with redemption taking precedence over disabling, so a single
  // string checks both the counts, 12 and 88, and the order.
  expect(items.map(code => (code.redeemedAt ? 'r' : code.disabledAt ? 'd' : '-')).join('')).toBe(
    'r'.repeat(12) + 'd'.repeat(88),
  )
  expect(items[1]).toMatchObject({ redeemedByUserId: 'u-demo-02' })

  const disable = () => api.admin.disableRechargeCodeBatch(third ?? '')
  // The batch has 200 codes: 158 are redeemed and stay so, and the other 42 get disabled. The
  // second call finds those 42 already done and moves them to the last count.
  expect(await disable()).toEqual({ disabledCount: 42, redeemedCount: 158, alreadyDisabledCount: 0 })
  expect(await disable()).toEqual({ disabledCount: 0, redeemedCount: 158, alreadyDisabledCount: 42 })
})

test('an order listed as expired can still be credited, once', async () => {
  const { api } = open()
  // The order mustn't turn up as pending, yet crediting it below still has to succeed.
  expect((await api.admin.rechargeOrders({ status: 'pending' })).items).toEqual([])
  const [order] = (await api.admin.rechargeOrders({ status: 'expired', query: 'r20260803' })).items
  const orderNo = order?.orderNo ?? ''
  const credited = await api.admin.creditRechargeOrder(orderNo)
  expect(credited).toMatchObject({ status: 'paid', alreadyCredited: false })
  // The repeated credit returns the same result and differs in its flag alone, so callers can tell
  // that nothing more was added.
  expect(await api.admin.creditRechargeOrder(orderNo)).toEqual({ ...credited, alreadyCredited: true })
})

test('records are filtered by person, state and source', async () => {
  const { api } = open()
  // The conditions apply together, and the blank `source` mustn't shut the record out.
  const { items } = await api.admin.usage({ query: 'guest01', status: 'failed', source: '' })
  expect(items.map(({ id }) => id)).toEqual(['usage-demo-105'])
  expect((await api.admin.anomalies({ source: 'api' })).items).toHaveLength(1)
  expect((await api.admin.auditLogs({ action: 'wallet.adjust' })).items).toHaveLength(1)
})

test('an alert is resolved once', async () => {
  const { api, clock } = open()
  const resolved = await api.admin.resolveOpsAlert('ops-demo-1')
  expect(resolved).toMatchObject({ status: 'resolved', resolvedByUserId: null })
  // Time has to move here: resolving the alert anew would then give a later time, and the
  // comparison below would fail.
  clock.advance(1000)
  expect(await api.admin.resolveOpsAlert('ops-demo-1')).toEqual(resolved)
  expect(await api.admin.opsAlerts()).toEqual({ items: [resolved] })
})
