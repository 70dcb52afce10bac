import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { RechargeOrderState, RechargeOrderStatus } from '../../../core/api/types'
import { wallet } from '../../../testing/records/wallet'
import { dismissedOrders, firstActiveOrder, type LocalRechargeOrder } from '../../recharge/localOrders'
import { PAY_POLL_INTERVAL_MS } from '../../recharge/payPolling'
import { createOrderDesk } from './orderDesk'

const order = (orderNo: string): LocalRechargeOrder => ({
  orderNo,
  packageId: 'pkg_30',
  channelId: 'xunhu',
  paidLabel: '¥30',
  creditLabel: '¥33.00',
  payUrl: `https://pay.example/${orderNo}`,
  opened: true,
  priceChange: null,
  dismissed: false,
})

/** A desk whose orders are in the state that the test says. */
function openDesk() {
  const states = new Map<string, Partial<RechargeOrderState> & { status: RechargeOrderStatus }>()
  const asked: string[] = []
  const onCredited = vi.fn()
  const desk = createOrderDesk({
    ask: async orderNo => {
      asked.push(orderNo)
      const { status = 'pending', ...state } = states.get(orderNo) ?? {}
      return { orderNo, status, displayPaid: '¥30', displayCredit: '¥33.00', wallet: null, ...state }
    },
    onCredited,
    timers: {
      setInterval: (callback, ms) => Number(setInterval(callback, ms)),
      clearInterval: id => clearInterval(id),
    },
  })
  return { desk, states, asked, onCredited, close: desk.open(), state: desk.store.getState }
}
const pass = (rounds: number) => vi.advanceTimersByTimeAsync(rounds * PAY_POLL_INTERVAL_MS)

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

it('follows an order that was set aside, and shows its money when it comes', async () => {
  const { desk, states, state, onCredited } = openDesk()
  desk.add(order('a'))
  desk.setAside('a')
  desk.add(order('b'))
  states.set('a', { status: 'paid' })
  await pass(2)
  // Paid, but not in the balance yet.
  expect(state().orders).toHaveLength(2)
  const paid = wallet({ availableMicrounits: 119_500_000 })
  states.set('a', { status: 'paid', wallet: paid })
  await pass(1)
  expect(state().paidWallet).toBe(paid)
  expect(firstActiveOrder(state().orders)?.orderNo).toBe('b')
  expect(onCredited).toHaveBeenCalledOnce()
})

it.each([
  ['expired', 'a', false],
  ['canceled', 'b', true],
] as const)(
  'drops an order that is %s, and says so only of the one waited for',
  async (status, orderNo, told) => {
    const { desk, states, state } = openDesk()
    desk.add(order('a'))
    desk.add(order('b'))
    states.set(orderNo, { status })
    await pass(1)
    expect(state().orders.map(({ orderNo }) => orderNo)).toEqual([orderNo === 'a' ? 'b' : 'a'])
    expect(state().wasClosed).toBe(told)
  },
)

it('asks again about an order given up only when the user wants it or comes back', async () => {
  const { desk, asked, state } = openDesk()
  desk.add(order('a'))
  await pass(101)
  expect(state().givenUp).toEqual(['a'])
  desk.setAside('a')
  await pass(5)
  expect(asked).toHaveLength(100)
  desk.waitOn('a')
  await pass(101)
  expect([asked.length, state().givenUp]).toEqual([200, ['a']])
  desk.reopened('a', false)
  await pass(1)
  expect([asked.length, state().orders[0]?.opened]).toEqual([201, false])
  await pass(100)
  desk.cameBack()
  await pass(1)
  expect([asked.length, state().givenUp]).toEqual([301, []])
})

it('rests while the page is away and goes on when it is back', async () => {
  const { desk, asked, state, close } = openDesk()
  desk.add(order('a'))
  close()
  await pass(3)
  expect(asked).toEqual([])
  desk.open()
  await pass(1)
  expect([asked, dismissedOrders(state().orders)]).toEqual([['a'], []])
})
