// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'
import { createApiError, createNetworkError } from '../../../core/errors'
import { laterAnswer, openTestPart } from '../../../testing/openTestPart'
import { ledgerLine, wallet } from '../../../testing/records/wallet'
import * as codeShop from '../../recharge/codeShop'
import { RedeemCard } from '../balance/RedeemCard'
import { ShopPickupCards } from './ShopPickupCards'
import { parseShopOrderInfo } from './shopOrderInfo'

vi.mock('../../recharge/codeShop')
const shop = vi.mocked(codeShop)

const info = (status: unknown, cards: unknown = [], code: unknown = 1) =>
  JSON.stringify({ code, data: { status, response: { cards } } })

it.each([
  [info(1, ['  ', 7, 'QC-R-A']), { kind: 'paid', cards: ['QC-R-A'] }],
  [info(1, []), { kind: 'pending' }],
  [info(1, 'QC-R-A'), { kind: 'pending' }],
  [info('1', ['QC-R-A']), { kind: 'pending' }],
  [info(2), { kind: 'closed' }],
  [info(1, ['QC-R-A'], '1'), { kind: 'unknown' }],
  ['{"code":1}', { kind: 'unknown' }],
  ['<html>', { kind: 'unknown' }],
  ['null', { kind: 'unknown' }],
])('reads %s', (text, expected) => {
  expect(parseShopOrderInfo(text)).toEqual(expected)
})

const redeem = vi.fn()
const openCards = () => openTestPart(<ShopPickupCards />, { wallet: { redeem } })
const refused = createApiError({ code: 'INVALID_RECHARGE_CODE', message: '该充值码已被使用', status: 409 })

beforeEach(() => {
  vi.resetAllMocks()
  localStorage.clear()
  shop.readNativePendingOrder.mockResolvedValue({ tradeNo: 'T1', origin: 'https://shop.example' })
  redeem.mockResolvedValue({ transaction: ledgerLine(), wallet: wallet() })
})

it('a refused code does not hold up the others, and is left though the shop lists them all again', async () => {
  shop.fetchNativePendingOrderInfo.mockResolvedValue(info(1, ['qc-r-a', 'QC-R-B', 'QC-R-C']))
  redeem.mockResolvedValueOnce({ transaction: ledgerLine(), wallet: wallet() }).mockRejectedValueOnce(refused)
  const page = await openCards()
  await page.click('立即兑换')
  const codes = () => [...page.element.querySelectorAll('code')].map(code => code.textContent)
  expect(codes()).toEqual(['QC-R-B'])
  expect(page.text()).toContain('该充值码已被使用')

  await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  expect(shop.fetchNativePendingOrderInfo).toHaveBeenCalledTimes(2)
  expect(codes()).toEqual(['QC-R-B'])
  // The page is left and opened again.
  await page.show(null)
  await page.show(<ShopPickupCards />)
  expect(codes()).toEqual(['QC-R-B'])

  await page.click('立即兑换')
  expect(redeem.mock.calls.map(([code]) => code)).toEqual(['QC-R-A', 'QC-R-B', 'QC-R-C', 'QC-R-B'])
  expect(page.toasts()).toEqual(['兑换成功，余额已到账'])
  expect(shop.clearNativePendingOrder).toHaveBeenCalledOnce()
  expect(page.text()).toBe('')
})

it('does not bring back a code that was redeemed while the shop was asked', async () => {
  shop.fetchNativePendingOrderInfo.mockResolvedValueOnce(info(1, ['QC-R-A', 'QC-R-B']))
  const page = await openCards()
  const late = laterAnswer<string>()
  shop.fetchNativePendingOrderInfo.mockReturnValueOnce(late.promise)
  await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  redeem.mockResolvedValueOnce({ transaction: ledgerLine(), wallet: wallet() }).mockRejectedValueOnce(refused)
  await page.click('立即兑换')
  await page.perform(() => late.resolve('<html>'))
  expect([...page.element.querySelectorAll('code')].map(code => code.textContent)).toEqual(['QC-R-B'])
})

it('leaves out a code that was redeemed by hand', async () => {
  shop.fetchNativePendingOrderInfo.mockResolvedValue(info(1, ['QC-R-HAND', 'QC-R-B']))
  const page = await openCards()
  await page.show(<RedeemCard onRedeemed={() => {}} />)
  await page.type('充值码', 'qc-r-hand')
  await page.click('兑换')
  await page.show(<ShopPickupCards />)
  expect([...page.element.querySelectorAll('code')].map(code => code.textContent)).toEqual(['QC-R-B'])
})

it('sends a code whose answer was lost elsewhere as the same redemption', async () => {
  shop.fetchNativePendingOrderInfo.mockResolvedValue(info(1, ['QC-R-LOST']))
  redeem.mockRejectedValueOnce(createNetworkError())
  const page = await openCards()
  await page.show(<RedeemCard onRedeemed={() => {}} />)
  await page.type('充值码', 'qc-r-lost')
  await page.click('兑换')
  expect(page.text()).toContain('再试一次也只会生效一次')
  await page.show(<ShopPickupCards />)
  await page.click('立即兑换')
  const [byHand, byShop] = redeem.mock.calls
  expect(byShop).toEqual(byHand)
})

it('keeps what it has when the shop cannot be asked, and forgets a closed order', async () => {
  shop.fetchNativePendingOrderInfo.mockRejectedValueOnce(new Error('offline'))
  const page = await openCards()
  expect(page.text()).toContain('有一笔店铺买码订单')
  shop.fetchNativePendingOrderInfo.mockResolvedValueOnce(info(1, ['QC-R-A']))
  await page.click('刷新')
  expect(page.text()).toContain('店铺买码订单已发码')
  shop.fetchNativePendingOrderInfo.mockResolvedValueOnce(info(0)).mockResolvedValueOnce(info(2))
  const comeBack = () => page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  await comeBack()
  expect(page.text()).toContain('店铺买码订单已发码')
  await comeBack()
  expect(page.text()).toBe('')
  expect(shop.clearNativePendingOrder).toHaveBeenCalledOnce()
})

it('keeps the codes of an order while the next one is placed, and does not let the shell forget that', async () => {
  shop.fetchNativePendingOrderInfo.mockResolvedValueOnce(info(1, ['QC-R-A']))
  const page = await openCards()
  const codes = () => [...page.element.querySelectorAll('code')].map(code => code.textContent)
  const comeBack = () => page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  // The shell remembers the latest order alone.
  shop.readNativePendingOrder.mockResolvedValue({ tradeNo: 'T2', origin: 'https://shop.example' })
  for (const answer of [info(0), info(2), info(1, ['QC-R-B']), info(1, ['QC-R-B'])]) {
    shop.fetchNativePendingOrderInfo.mockResolvedValueOnce(answer)
    await comeBack()
    expect(codes()).toContain('QC-R-A')
  }
  expect(codes()).toEqual(['QC-R-A', 'QC-R-B'])

  shop.readNativePendingOrder.mockResolvedValue({ tradeNo: 'T3', origin: 'https://shop.example' })
  await page.click('立即兑换')
  expect(redeem.mock.calls.map(([code]) => code)).toEqual(['QC-R-A', 'QC-R-B'])
  expect(shop.clearNativePendingOrder).not.toHaveBeenCalled()
})

it('shows the next order alone when it is found while the codes before it are redeemed or dismissed', async () => {
  shop.fetchNativePendingOrderInfo.mockResolvedValueOnce(info(1, ['QC-R-A']))
  const page = await openCards()
  const findNext = async (tradeNo: string, code: string, meanwhile: () => Promise<void>) => {
    const late = laterAnswer<string>()
    shop.readNativePendingOrder.mockResolvedValue({ tradeNo, origin: 'https://shop.example' })
    shop.fetchNativePendingOrderInfo.mockReturnValueOnce(late.promise)
    await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
    await meanwhile()
    await page.perform(() => late.resolve(info(1, [code])))
  }
  const codes = () => [...page.element.querySelectorAll('code')].map(code => code.textContent)
  const redeemed = laterAnswer<object>()
  redeem.mockReturnValueOnce(redeemed.promise)
  await findNext('T2', 'QC-R-B', () => page.click('立即兑换'))
  await page.perform(() => redeemed.resolve({ transaction: ledgerLine(), wallet: wallet() }))
  expect(codes()).toEqual(['QC-R-B'])
  await findNext('T3', 'QC-R-C', () => page.click('已拿到码，不再提示'))
  expect(codes()).toEqual(['QC-R-C'])
})
