// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import { createApiError } from '../../../core/errors'
import { openTestPage } from '../../../testing/openTestPage'
import { adminRechargeOrder, codeBatch, rechargeCode } from '../../../testing/records/wallet'
import { AdminCodesPage } from './AdminCodesPage'

type Admin = Partial<QichuanApi['admin']>

const open = (admin: Admin = {}) => openTestPage(<AdminCodesPage />, { replace: { admin } })
const pageOf =
  <T,>(...items: T[]) =>
  async () => ({ items, nextCursor: null })
const offline = createApiError({ code: 'NETWORK_ERROR', message: '没有网络', retryable: true })

it('repeats a lost creation under its key, and makes a new batch in the next opening', async () => {
  const create = vi.fn<QichuanApi['admin']['createRechargeCodes']>()
  create.mockRejectedValueOnce(offline).mockRejectedValueOnce(offline)
  create.mockImplementation(async () => ({ ...codeBatch({ quantity: 2 }), codes: ['QC-1', 'QC-2'] }))
  const batches = vi.fn(pageOf(codeBatch()))
  const page = await open({ createRechargeCodes: create, rechargeCodeBatches: batches })

  await page.click('生成充值码')
  await page.click('生成')
  expect(page.has('[role=alert]')).toBe(true)
  // The codes may exist: the list must not hide them.
  expect(batches).toHaveBeenCalledTimes(2)
  await page.click('生成')
  await page.type('备注（可选）', '第二批')
  await page.click('生成')
  await page.press('Escape')
  expect((page.find('充值码') as HTMLTextAreaElement).value).toBe('QC-1\nQC-2')
  await page.click('我已保存，关闭')

  await page.click('生成充值码')
  await page.type('备注（可选）', '第二批')
  await page.click('生成')
  const keys = create.mock.calls.map(([, key]) => key)
  expect(keys[1]).toBe(keys[0])
  expect(new Set(keys).size).toBe(3)
})

it('asks for the same batch when the page is loaded again before the answer', async () => {
  const create = vi.fn<QichuanApi['admin']['createRechargeCodes']>().mockRejectedValue(offline)
  const page = await open({ createRechargeCodes: create })
  await page.click('生成充值码')
  await page.type('备注（可选）', '第一批')
  await page.click('生成')
  await page.show(null)
  await page.show(<AdminCodesPage />)
  await page.click('生成')
  const [first, again] = create.mock.calls
  expect(again).toEqual(first)
  expect(Date.parse(first?.[0].expiresAt ?? '')).toBeGreaterThan(Date.now())
})

it('sends only the price that was typed last', async () => {
  const create = vi.fn<QichuanApi['admin']['createRechargeCodes']>().mockRejectedValue(offline)
  const page = await open({ createRechargeCodes: create })
  const textIn = (label: string) => (page.find(label) as HTMLInputElement).value
  await page.click('生成充值码')
  await page.type('单张面额（元）', '52')
  await page.type('每码实付（元，可选）', '50')
  expect(textIn('赠送倍率（可选）')).toBe('1.04')
  await page.click('生成')
  await page.type('赠送倍率（可选）', '1.1')
  expect(textIn('每码实付（元，可选）')).toBe('47.27')
  await page.click('生成')
  const [first, second] = create.mock.calls.map(([input]) => input)
  expect([first?.paidAmountMicrounits, first?.bonusMultiplier]).toEqual([50_000_000, undefined])
  expect([second?.paidAmountMicrounits, second?.bonusMultiplier]).toEqual([undefined, 1.1])
})

it('voids what remains of a batch, and reads its unfolded codes anew', async () => {
  const batch = codeBatch({ quantity: 100, redeemedCount: 40, disabledCount: 5 })
  const codes = vi.fn(async () => ({ items: [rechargeCode()] }))
  const disable = vi.fn(async () => ({ disabledCount: 55, redeemedCount: 40, alreadyDisabledCount: 5 }))
  const page = await open({
    rechargeCodeBatches: pageOf(batch, codeBatch({ id: 'used', redeemedCount: 100, disabledCount: 0 })),
    rechargeCodeBatchCodes: codes,
    disableRechargeCodeBatch: disable,
  })
  expect(page.text()).toContain('已兑完')
  await page.perform(() => page.element.querySelector<HTMLElement>('tbody td:nth-child(3)')?.click())
  expect(page.text()).toContain('QC-R-7FK…0000未兑换')

  await page.click('作废')
  expect(page.find('[role=dialog]').textContent).toContain('未兑换的 55 张，已兑换的 40 张')
  await page.click('作废')
  expect(disable).toHaveBeenCalledExactlyOnceWith(batch.id)
  expect(page.toasts()).toEqual(['已作废 55 张未兑换的充值码'])
  expect(codes).toHaveBeenCalledTimes(2)
})

it('finds an order and credits it by hand, and says when that had been done before', async () => {
  const order = adminRechargeOrder({ status: 'expired', paidAt: null })
  const orders = vi.fn<QichuanApi['admin']['rechargeOrders']>(
    pageOf(order, adminRechargeOrder({ orderNo: 'R2' })),
  )
  const page = await open({
    rechargeOrders: orders,
    creditRechargeOrder: async () => ({
      orderNo: order.orderNo,
      status: 'paid',
      alreadyCredited: true,
      paidAt: order.createdAt,
      creditAmountMicrounits: order.creditAmountMicrounits,
    }),
  })
  await page.click('充值订单')
  await page.type('搜索充值订单', ' a@b.c ')
  await page.press('Enter', { isComposing: true })
  expect(orders).toHaveBeenCalledTimes(1)
  await page.press('Enter')
  expect(orders.mock.lastCall?.[0]).toMatchObject({ query: 'a@b.c', status: undefined })

  await page.click('补单入账')
  expect(page.find('[role=dialog]').textContent).toContain('该单已超 24 小时支付窗口')
  await page.click('确认已收款，补单')
  expect(page.toasts()).toEqual(['该订单此前已入账（幂等保护），本次未重复加钱'])
  expect(orders).toHaveBeenCalledTimes(3)

  // The open tab stays as it is, one that is opened anew has no filter.
  await page.click('充值订单')
  expect(orders).toHaveBeenCalledTimes(3)
  await page.click('充值码批次')
  await page.click('充值订单')
  expect(orders.mock.lastCall?.[0]?.query).toBeUndefined()
})
