// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { AdminLedgerQuery, AdminLedgerPage as LedgerAnswer } from '../../../core/api/types'
import { createApiError } from '../../../core/errors'
import { openTestPage } from '../../../testing/openTestPage'
import { adminLedgerLine } from '../../../testing/records/wallet'
import { AdminLedgerPage } from './AdminLedgerPage'

const USER = { id: 'u-1', email: 'lin@example.com', displayName: '林舟', balanceMicrounits: 3_200_000 }

const ledgerOf = (answer: Partial<LedgerAnswer> = {}) =>
  vi.fn(
    async (query: AdminLedgerQuery = {}): Promise<LedgerAnswer> => ({
      items: [adminLedgerLine()],
      nextCursor: null,
      ...(query.userId && { filterUser: USER }),
      ...answer,
    }),
  )

const asked = (ledger: ReturnType<typeof ledgerOf>) =>
  Object.fromEntries(
    Object.entries(ledger.mock.lastCall?.[0] ?? {}).filter(([, value]) => value !== undefined),
  )

it('begins with the user of the address and tells of their balance, until they are let go', async () => {
  const ledger = ledgerOf()
  const page = await openTestPage(<AdminLedgerPage />, {
    address: '/admin/ledger?userId=u-1',
    replace: { admin: { ledger } },
  })
  await page.until('只看：lin@example.com · 当前余额 ¥3.20')
  expect(asked(ledger)).toEqual({ userId: 'u-1' })
  await page.click('清除用户筛选，回到全部流水')
  expect(asked(ledger)).toEqual({})
  expect(page.text()).not.toContain('只看')
})

it('loads nothing anew for words that were typed and taken back', async () => {
  const ledger = ledgerOf()
  const page = await openTestPage(<AdminLedgerPage />, { replace: { admin: { ledger } } })
  await page.type('搜索用户', '林')
  await page.click('清空')
  expect(ledger).toHaveBeenCalledOnce()
  await page.type('搜索用户', '林')
  await page.press('Enter')
  await page.click('清空')
  expect(ledger).toHaveBeenCalledTimes(3)
  expect(asked(ledger)).toEqual({})
})

it('stays on the last range while the dates make no sense', async () => {
  const ledger = ledgerOf()
  const page = await openTestPage(<AdminLedgerPage />, { replace: { admin: { ledger } } })
  await page.type('开始日期', '2026-07-10')
  expect(asked(ledger)).toEqual({ from: '2026-07-09T16:00:00.000Z' })
  const calls = ledger.mock.calls.length
  // A year that is being typed.
  await page.type('结束日期', '0002-07-01')
  await page.type('结束日期', '2026-07-01')
  expect(page.text()).toContain('结束日期不能早于开始日期')
  expect(ledger).toHaveBeenCalledTimes(calls)

  await page.type('结束日期', '2026-07-10')
  expect(asked(ledger)).toEqual({ from: '2026-07-09T16:00:00.000Z', to: '2026-07-10T15:59:59.999Z' })
  await page.click('清除日期')
  expect(asked(ledger)).toEqual({})
})

it('offers all entries when the user of the address cannot be found', async () => {
  const found = ledgerOf()
  const ledger = vi.fn(async (query: AdminLedgerQuery = {}) => {
    if (query.userId) throw createApiError({ code: 'USER_NOT_FOUND', message: '该用户不存在', status: 404 })
    return found(query)
  })
  const page = await openTestPage(<AdminLedgerPage />, {
    address: '/admin/ledger?userId=gone',
    replace: { admin: { ledger } },
  })
  await page.until('该用户不存在')
  await page.click('取消用户筛选，看全部流水')
  await page.until('消费结算')
})

it('names who moved money, and the system where nobody did', async () => {
  const items = [
    adminLedgerLine({ id: 'a', user: null, operator: null, description: '', amountMicrounits: 0 }),
    adminLedgerLine({ id: 'b', amountMicrounits: 50_000_000, type: 'recharge' }),
  ]
  const page = await openTestPage(<AdminLedgerPage />, {
    role: 'operator',
    replace: { admin: { ledger: ledgerOf({ items }) } },
  })
  await page.until('+¥50.00')
  const cells = [...page.element.querySelectorAll('tbody tr:first-child td')].map(cell => cell.textContent)
  expect(cells.slice(1)).toEqual(['系统', '消费结算', '—', '—', '+¥0.00', '¥86.50'])
  expect([...page.element.querySelectorAll('.qc-flows-in')].map(amount => amount.textContent)).toEqual([
    '+¥50.00',
  ])
  expect(page.text()).not.toContain('上游余额')
})
