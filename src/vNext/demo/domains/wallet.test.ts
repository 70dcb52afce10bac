import { expect, test } from 'vitest'
import { createStillClock } from '../engine/clock'
import { DAY_MS } from '../engine/days'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'

function open() {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  return { clock, state, api: createMockQichuanApi({ clock, state }) }
}

test('the ledger is filtered by type and time before it is cut into pages', async () => {
  const { api } = open()
  const typesOf = async (query: Parameters<typeof api.wallet.transactions>[0]) =>
    (await api.wallet.transactions(query)).items.map(({ type }) => type)

  expect(await typesOf({ type: 'other' })).toEqual(['refund'])
  expect(await typesOf({ type: 'bonus' })).toEqual(['bonus'])
  expect((await api.wallet.transactions()).nextCursor).toBe('4')
  expect(await typesOf({ from: '2026-07-12T13:58:00Z', to: '2026-07-12T22:10:00+08:00' })).toEqual([
    'refund',
    'settle',
  ])
})

test('a recharge code sets the balance, once', async () => {
  const { api } = open()
  await api.checkin.claim('c')
  const first = await api.wallet.redeem(' qc-plum-8391 ', 'k')
  expect(first.wallet).toMatchObject({ availableMicrounits: 136_500_000, displayAvailable: '¥136.50' })
  expect(await api.wallet.redeem(' qc-plum-8391 ', 'k')).toEqual(first)
  const refused = { code: 'INVALID_RECHARGE_CODE', status: 409 }
  await expect(api.wallet.redeem('QC-PLUM-8391', 'k2')).rejects.toMatchObject({
    ...refused,
    message: '该充值码已被使用',
  })
  await expect(api.wallet.redeem('QC-OTHER', 'k3')).rejects.toMatchObject({
    ...refused,
    message: '充值码无效或已被使用',
  })
})

test('a new order is paid at the second question and credited once', async () => {
  const { api } = open()
  const { availableMicrounits: before } = await api.wallet.get()
  const input = { packageId: 'pkg_30', channel: 'zpay' } as const
  const { orderNo, ...created } = await api.wallet.createRechargeOrder(input, 'k')
  expect(orderNo).toBe('QC000001MOCK')
  expect(created).toMatchObject({ paidAmount: '30.00', creditAmount: '33.00' })
  expect(new URL(created.payUrl).searchParams.get('order')).toBe(orderNo)

  expect(await api.wallet.rechargeOrder(orderNo)).toMatchObject({ status: 'pending', wallet: null })
  for (const _ of ['second', 'third']) {
    const { status, wallet } = await api.wallet.rechargeOrder(orderNo)
    expect([status, wallet?.availableMicrounits]).toEqual(['paid', before + 33_000_000])
    expect(wallet).not.toHaveProperty('displayAvailable')
  }
  const [listed] = (await api.wallet.rechargeOrders({ status: 'paid' })).items
  expect(listed).toMatchObject({ orderNo, channelLabel: '支付宝', canRepay: false })
  expect((await api.wallet.createRechargeOrder(input, 'k2')).orderNo).toBe('QC000002MOCK')
})

test('an old unpaid order is listed as expired and can still be paid again', async () => {
  const { api } = open()
  const { items } = await api.wallet.rechargeOrders()
  expect(items.map(({ status }) => status)).toEqual(['pending', 'expired', 'paid', 'expired'])
  const again = (index: number) => api.wallet.rechargeOrderPayment(items[index]?.orderNo ?? '')
  expect([await again(0), await again(1)]).toMatchObject([{ stale: false }, { stale: true }])
  for (const index of [2, 3]) {
    await expect(again(index)).rejects.toMatchObject({ code: 'RECHARGE_ORDER_NOT_PAYABLE', status: 409 })
  }
  await expect(again(9)).rejects.toMatchObject({ message: '充值订单不存在' })
  await expect(api.wallet.rechargeOrder(items[0]?.orderNo ?? '')).rejects.toMatchObject({
    message: '订单不存在',
  })
})

test('the seventh day in a row pays more, and the streak begins again', async () => {
  const { api, clock } = open()
  const paid: unknown[] = []
  for (let day = 2; day <= 8; day++) {
    const { streak, amountMicrounits } = await api.checkin.claim(`day ${day}`)
    paid.push([streak, amountMicrounits])
    clock.advance(DAY_MS)
  }
  expect(paid).toEqual([...[2, 3, 4, 5, 6].map(streak => [streak, 50_000]), [7, 150_000], [1, 50_000]])
  clock.advance(DAY_MS)
  expect(await api.checkin.status()).toMatchObject({ streak: 1, checkedToday: false })
})

test('a day is claimed once, and not at all while the check-in is closed', async () => {
  const { api, state, clock } = open()
  const { wallet } = await api.checkin.claim('k')
  expect(await api.checkin.claim('k2')).toMatchObject({
    granted: true,
    alreadyChecked: true,
    nextAmountMicrounits: 50_000,
    wallet,
  })
  clock.advance(DAY_MS)
  await expect(api.checkin.claim('k')).rejects.toMatchObject({ code: 'IDEMPOTENCY_KEY_REUSED' })

  state.checkinPolicy = { ...state.checkinPolicy, dailyMicrounits: 0 }
  const closed = await api.checkin.claim('k3')
  expect(closed).toMatchObject({ granted: false, reason: 'disabled', enabled: false, checkedToday: false })
  expect(closed).not.toHaveProperty('wallet')
})

test.each([
  [0, true, null],
  [3_000_000, false, null],
  [3_000_000, true, '注册即送 3 元'],
  [2_500_000, true, '注册即送 2.5 元'],
  [2_550_000, true, '注册即送 2.55 元'],
])('a bonus of %i, campaign open: %s, is told as %s', async (inviteeBonusMicrounits, enabled, told) => {
  const { api, state } = open()
  state.referralConfig = { ...state.referralConfig, inviteeBonusMicrounits, enabled }
  const { shareText } = await api.invites.mine()
  expect(shareText.split('\n')).toHaveLength(told ? 4 : 3)
  expect(shareText).toContain(told ?? '邀请码：QC-PLUM-8391')
  expect(shareText).toMatch(/\/start\?invite=QC-PLUM-8391$/)
})
