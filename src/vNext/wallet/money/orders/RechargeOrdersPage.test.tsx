// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { RechargeOrderPayment } from '../../../core/api/types'
import { createApiError } from '../../../core/errors'
import { laterAnswer, openTestPart } from '../../../testing/openTestPart'
import { rechargeOrder } from '../../../testing/records/wallet'
import { PAY_POLL_INTERVAL_MS } from '../../recharge/payPolling'
import { RechargeOrdersPage } from './RechargeOrdersPage'

const payment = (vary: Partial<RechargeOrderPayment> = {}): RechargeOrderPayment => ({
  orderNo: 'A',
  payUrl: 'https://pay.example/A',
  displayPaid: '¥30',
  displayCredit: '¥33.00',
  stale: false,
  ...vary,
})
const pay = vi.fn<(orderNo: string) => Promise<RechargeOrderPayment>>()
const ask = vi.fn()
const list = vi.fn()

const openOrders = () =>
  openTestPart(<RechargeOrdersPage />, {
    wallet: { rechargeOrders: list, rechargeOrderPayment: pay, rechargeOrder: ask },
  })
const openWindow = { closed: false, location: { replace: vi.fn() }, focus: () => {}, close: vi.fn() }

beforeEach(() => {
  vi.stubGlobal('open', () => openWindow)
  list.mockReset().mockResolvedValue({
    items: [
      rechargeOrder({ orderNo: 'A', status: 'expired', canRepay: true }),
      rechargeOrder({ orderNo: 'B', status: 'pending', canRepay: true }),
      rechargeOrder({ orderNo: 'C', status: 'pending', canRepay: false }),
      rechargeOrder({ orderNo: 'D', status: 'canceled', canRepay: true }),
    ],
    nextCursor: null,
  })
  pay.mockReset()
  ask.mockReset().mockResolvedValue({ status: 'pending' })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('pays one order at a time, and loads the list again when the money is there', async () => {
  const page = await openOrders()
  const buttons = [...page.element.querySelectorAll('button')].filter(
    ({ textContent }) => textContent === '重新支付',
  )
  expect(buttons).toHaveLength(2)
  const answer = laterAnswer<RechargeOrderPayment>()
  pay.mockReturnValueOnce(answer.promise)
  vi.useFakeTimers()
  for (const button of buttons) await page.perform(() => button.click())
  expect(pay.mock.calls).toEqual([['A']])
  await page.perform(() => answer.resolve(payment({ stale: true })))
  expect(openWindow.location.replace).toHaveBeenLastCalledWith('https://pay.example/A')
  expect(page.toasts()).toEqual(['这个支付链接可能已经失效，打不开就回充值页重新下单'])

  ask.mockResolvedValue({ status: 'paid', wallet: null })
  await page.until(() => list.mock.calls.length === 2)
  expect(page.toasts()).toContain('充值到账，余额已更新')
})

it.each([
  ['RECHARGE_ORDER_NOT_PAYABLE', 409, '这笔订单已经不能支付了，请刷新查看最新状态', 2],
  ['RATE_LIMITED', 429, '太快了', 1],
  // Only asked for: nothing can have been done.
  ['NETWORK_ERROR', undefined, '太快了', 1],
])('%s closes the window and says why', async (code, status, text, loads) => {
  const page = await openOrders()
  pay.mockRejectedValueOnce(createApiError({ code, message: '太快了', status }))
  openWindow.close.mockClear()
  await page.click('重新支付')
  expect(openWindow.close).toHaveBeenCalledOnce()
  expect(page.toasts()).toEqual([text])
  expect(list).toHaveBeenCalledTimes(loads)
})

it('follows an order that may just be paid in a window opened before', async () => {
  vi.useFakeTimers()
  const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString()
  const items = [4, 6].map(age =>
    rechargeOrder({ orderNo: `${age}`, status: 'pending', createdAt: minutesAgo(age) }),
  )
  list.mockResolvedValue({ items, nextCursor: null })
  ask.mockResolvedValue({ status: 'paid', wallet: null })
  const page = await openOrders()
  await page.perform(() => vi.advanceTimersByTimeAsync(PAY_POLL_INTERVAL_MS))
  expect(ask.mock.calls).toEqual([['4']])
  expect(page.toasts()).toEqual(['充值到账，余额已更新'])
})
