// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { LedgerEntry, Page, TransactionQuery } from '../../../core/api/types'
import { writePageCache } from '../../../core/storage/caches'
import { openTestPage } from '../../../testing/openTestPage'
import { laterAnswer, openTestPart, sessionOf } from '../../../testing/openTestPart'
import { ledgerLine, ledgerLines } from '../../../testing/records/wallet'
import { UsagePage } from '../../usage/UsagePage'
import { WalletTransactionsPage } from './WalletTransactionsPage'

async function openLedger(first: Page<LedgerEntry>) {
  const load = vi
    .fn<(query?: TransactionQuery) => Promise<Page<LedgerEntry>>>()
    .mockResolvedValueOnce(first)
    .mockResolvedValue({ items: [], nextCursor: null })
  const page = await openTestPart(<WalletTransactionsPage />, { wallet: { transactions: load } })
  return { page, load, rows: () => page.element.querySelectorAll('.qc-entry').length }
}

it('keeps the list, and asks for nothing, while the dates make no sense', async () => {
  const { page, load, rows } = await openLedger({ items: ledgerLines(5), nextCursor: 'next' })
  load.mockResolvedValue({ items: ledgerLines(2), nextCursor: 'next' })
  await page.type('结束日期', '2025-03-01')
  expect(load.mock.lastCall).toEqual([{ to: '2025-03-01T15:59:59.999Z' }])
  const asked = load.mock.calls.length
  await page.type('开始日期', '0002-03-10')
  await page.type('开始日期', '2025-03-10')
  expect(page.text()).toContain('结束日期不能早于开始日期')
  expect(page.has('加载更多')).toBe(false)
  expect([rows(), load.mock.calls.length]).toEqual([2, asked])
  await page.click('清除筛选')
  expect(page.text()).not.toContain('结束日期不能早于开始日期')
  expect(load.mock.lastCall).toEqual([{}])
})

it('drops a further page that belongs to an older filter', async () => {
  const { page, load, rows } = await openLedger({ items: ledgerLines(5), nextCursor: 'next' })
  const late = laterAnswer<Page<LedgerEntry>>()
  load.mockReturnValueOnce(late.promise)
  await page.click('加载更多')
  expect(load.mock.lastCall).toEqual([{ cursor: 'next' }])
  load.mockResolvedValue({ items: [ledgerLine({ id: 'bonus' })], nextCursor: null })
  await page.click('活动赠金')
  await page.perform(() => late.resolve({ items: ledgerLines(20), nextCursor: null }))
  expect(load.mock.lastCall).toEqual([{ type: 'bonus' }])
  expect(rows()).toBe(1)
})

it('leaves out no line when new ones push the first page down', async () => {
  const session = sessionOf('user')
  const lines = ledgerLines(5)
  const transactions = async (query?: TransactionQuery) =>
    query?.cursor
      ? { items: lines.slice(3), nextCursor: null }
      : { items: lines.slice(1, 3), nextCursor: 'next' }
  const page = await openTestPart(<WalletTransactionsPage />, { wallet: { transactions } }, { session })
  await page.click('加载更多')
  expect(page.element.querySelectorAll('.qc-entry')).toHaveLength(4)
  // Another tab has loaded the page since.
  const renewed = { items: lines.slice(0, 2), nextCursor: 'next' }
  await page.perform(() => writePageCache(session.getUser()?.id ?? '', 'wallet.tx.first', renewed))
  expect(page.element.querySelectorAll('.qc-entry')).toHaveLength(2)
  expect(page.has('加载更多')).toBe(true)
})

it.each([
  [4, false],
  [5, true],
])('%i entries that are all: says so %s', async (count, told) => {
  const { page } = await openLedger({ items: ledgerLines(count), nextCursor: null })
  expect(page.text().includes('已显示全部记录')).toBe(told)
})

it('names each entry, what became of it, and where it came from', async () => {
  const vary = (index: number, entry: Partial<LedgerEntry>) => ledgerLine({ id: String(index), ...entry })
  const { page } = await openLedger({
    items: [
      vary(1, { description: '', type: 'cashback' as LedgerEntry['type'], referenceType: 'internal' }),
      vary(2, { description: '余额调整', status: 'pending', amountMicrounits: 0 }),
      vary(3, { description: '', type: 'recharge', status: 'void', referenceType: 'recharge_order' }),
    ],
    nextCursor: null,
  })
  const rows = [...page.element.querySelectorAll('.qc-entry')]
  expect(rows.map(row => row.querySelector('div b')?.textContent)).toEqual(['其他', '余额调整', '充值'])
  expect(rows.map(row => row.querySelector('.qc-chip')?.textContent)).toEqual([undefined, '处理中', '已冲正'])
  expect(rows[1]?.querySelector('.qc-entry-end b')?.className).toBe('')
  expect(rows.map(row => row.querySelector('a')?.getAttribute('href'))).toEqual([
    undefined,
    '#/usage?from=ledger',
    '#/wallet/orders?from=ledger',
  ])
})

it('stands as it was left when the arrow of the page that an entry led to leads back', async () => {
  const address = '/wallet/transactions?from=me'
  const page = await openTestPage(<WalletTransactionsPage />, { address })
  await page.click('消费')
  await page.click('.qc-ledgercause')
  expect(location.hash).toBe('#/usage?from=ledger')
  await page.show(<UsagePage />)
  await page.click('返回')
  await page.until(() => location.hash === `#${address}`)
  await page.show(<WalletTransactionsPage />)
  expect(page.find('消费').getAttribute('aria-pressed')).toBe('true')
})
