// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { RechargeChannel, RechargeOptions, RechargePackage } from '../../../core/api/types'
import { demoAuthResult } from '../../../core/demo/session'
import { createApiError, createNetworkError } from '../../../core/errors'
import { laterAnswer, openTestPart } from '../../../testing/openTestPart'
import { rechargeOrder, wallet } from '../../../testing/records/wallet'
import { PAY_POLL_INTERVAL_MS } from '../../recharge/payPolling'
import { RechargePage } from './RechargePage'

const pack = (yuan: number, bonus = 0): RechargePackage => ({
  id: `pkg_${yuan}`,
  displayPaid: `¥${yuan}`,
  displayCredit: `¥${yuan + bonus}.00`,
  paidAmountMicrounits: yuan * 1_000_000,
  creditAmountMicrounits: (yuan + bonus) * 1_000_000,
  bonusLabel: null,
})
const CHANNELS: RechargeChannel[] = [
  { id: 'xunhu', label: '微信支付' },
  { id: 'zpay', label: '支付宝' },
]

const PAID = { orderNo: 'QC1', status: 'paid', displayPaid: '¥30', displayCredit: '¥33.00' } as const
const create = vi.fn()
const windows: { closed: boolean; url: string }[] = []
const open = vi.fn((): Window | null => {
  const opened = {
    closed: false,
    url: '',
    opener: window,
    location: { replace: (url: string) => Object.assign(opened, { url }) },
    focus: () => {},
    close: () => Object.assign(opened, { closed: true }),
  }
  windows.push(opened)
  return opened as unknown as Window
})
const seen = () => windows.map(({ closed, url }) => ({ closed, url }))

const openPage = (options: Partial<RechargeOptions> = {}, wallet: Partial<QichuanApi['wallet']> = {}) =>
  openTestPart(<RechargePage />, {
    wallet: {
      rechargeOptions: async () => ({ channels: CHANNELS, packages: [pack(10), pack(30, 3)], ...options }),
      createRechargeOrder: create,
      rechargeOrders: async () => ({ items: [], nextCursor: null }),
      ...wallet,
    },
  })

beforeEach(() => {
  sessionStorage.clear()
  vi.stubGlobal('open', open)
  windows.length = 0
  create.mockReset().mockResolvedValue({
    orderNo: 'QC1',
    payUrl: 'https://pay.example/QC1',
    paidAmount: '30.00',
    creditAmount: '33.00',
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('opens the payment window in the press, before the order is there', async () => {
  const page = await openPage()
  create.mockImplementation(async () => {
    expect(windows).toHaveLength(1)
    return { orderNo: 'QC1', payUrl: 'https://pay.example/QC1', paidAmount: '35.00', creditAmount: '33.00' }
  })
  await page.click('去支付')
  expect(create).toHaveBeenCalledExactlyOnceWith(
    { packageId: 'pkg_30', channel: 'xunhu' },
    expect.stringMatching(/^qc-recharge-order-/),
  )
  expect(seen()).toEqual([{ closed: false, url: 'https://pay.example/QC1' }])
  expect(page.text()).toContain('等待支付完成 · ¥35')
  expect(page.text()).toContain('本单实付 ¥35、到账 ¥33.00，而你点的时候这一档显示的是实付 ¥30、到账 ¥33.00')
  expect(page.has('去支付')).toBe(false)
})

it('says that the browser blocked the window, and opens it at the next press', async () => {
  const page = await openPage()
  open.mockReturnValueOnce(null).mockReturnValueOnce(null)
  await page.click('去支付')
  expect(page.text()).toContain('浏览器拦住了支付页面')
  await page.click('重新打开支付页')
  expect(page.text()).toContain('已打开支付页面')
})

it('does not claim an open payment page when the browser of the phone shell refuses it', async () => {
  const page = await openPage()
  vi.stubGlobal('androidBridge', {})
  vi.stubGlobal('Capacitor', {
    PluginHeaders: [{ name: 'PayBrowser', methods: [{ name: 'open', rtype: 'promise' }] }],
    nativePromise: () => Promise.reject(new Error('refused')),
  })
  await page.click('去支付')
  await page.until('拦住了支付页面')
  expect(windows).toEqual([])
})

it.each([
  ['is sent again under the same key', createNetworkError(), '再试一次也只会生效一次', true],
  [
    'is a new one when the channel failed',
    createApiError({ code: 'CHANNEL_ERROR', message: '渠道繁忙', status: 502, retryable: true }),
    '渠道繁忙',
    false,
  ],
])('an order that failed %s', async (_case, error, told, isSame) => {
  const page = await openPage()
  create.mockRejectedValueOnce(error)
  await page.click('去支付')
  expect(seen()).toEqual([{ closed: true, url: '' }])
  expect(page.text()).toContain(told)
  await page.click('重试')
  const [first, second] = create.mock.calls.map(([, key]) => key)
  expect(first === second).toBe(isSame)
  expect(page.text()).toContain('等待支付完成')
})

it('keeps an order that is set aside in sight while another is placed', async () => {
  const page = await openPage()
  await page.click('去支付')
  await page.click('我不充了')
  await page.click('先不付了')
  expect(page.text()).toContain('还有一笔没付完的订单 · ¥30')
  create.mockResolvedValueOnce({ orderNo: 'QC2', payUrl: '', paidAmount: '10', creditAmount: '10' })
  await page.click('¥10到账等额')
  await page.click('去支付')
  expect(page.text()).toContain('等待支付完成 · ¥10')
  await page.click('继续等待')
  expect(page.text()).toContain('等待支付完成 · ¥30')
  expect(page.find('¥30到账 ¥33.00').getAttribute('aria-checked')).toBe('true')
  expect(page.text()).toContain('还有一笔没付完的订单 · ¥10')
})

it('follows an order that was still being placed when another one was paid', async () => {
  vi.useFakeTimers()
  const page = await openPage()
  await page.click('去支付')
  await page.click('我不充了')
  await page.click('先不付了')
  const second = laterAnswer<object>()
  create.mockReturnValueOnce(second.promise)
  await page.click('去支付')
  page.replace({ wallet: { rechargeOrder: async () => ({ ...PAID, wallet: wallet() }) } })
  await page.perform(() => vi.advanceTimersByTimeAsync(PAY_POLL_INTERVAL_MS))
  await page.until('充值成功')
  expect(page.has('选择充值金额')).toBe(false)
  await page.perform(() => second.resolve({ orderNo: 'QC2', payUrl: '', paidAmount: '30', creditAmount: '' }))
  expect(page.text()).toContain('等待支付完成 · ¥30')
})

it('waits on when a phone has dropped the page during the payment, but not when the user has left it', async () => {
  const page = await openPage()
  await page.click('去支付')
  const kept = { ...sessionStorage }
  await page.show(null)
  await page.show(<RechargePage />)
  expect(page.text()).not.toContain('等待支付完成')
  await page.show(null)
  // Nobody tells a page that it is dropped.
  Object.assign(sessionStorage, kept)
  await page.show(<RechargePage />)
  expect(page.text()).toContain('等待支付完成 · ¥30')
  // Nor does an expired sign-in mean that the user has left.
  await page.perform(() => page.session.clear())
  await page.perform(() => page.session.save(demoAuthResult))
  expect(page.text()).toContain('等待支付完成 · ¥30')
})

it('points to an order from before a reload, unless it shows one itself', async () => {
  const items = [rechargeOrder({ status: 'pending', displayPaid: '¥100' })]
  const page = await openPage({}, { rechargeOrders: async () => ({ items, nextCursor: null }) })
  expect(page.text()).toContain('还有一笔没付完的订单 · ¥100')
  expect(page.find('查看').getAttribute('href')).toBe('#/wallet/orders')
  await page.click('去支付')
  await page.click('我不充了')
  await page.click('先不付了')
  expect(page.text()).toContain('还有一笔没付完的订单 · ¥30')
  expect(page.text()).not.toContain('· ¥100')
})

it('points to recharge codes where nothing can be paid online', async () => {
  const page = await openPage({ channels: [] })
  expect(page.has('去支付')).toBe(false)
  expect(page.find('去兑换充值码').getAttribute('href')).toBe('#/wallet')
})
