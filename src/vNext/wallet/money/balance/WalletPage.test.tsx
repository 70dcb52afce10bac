// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { LedgerEntry, Page, Wallet } from '../../../core/api/types'
import { createApiError, createNetworkError } from '../../../core/errors'
import { readPageCache, writePageCache } from '../../../core/storage/caches'
import { laterAnswer, openTestPart, sessionOf } from '../../../testing/openTestPart'
import { ledgerLine, wallet } from '../../../testing/records/wallet'
import { WalletPage } from './WalletPage'

const OLD = wallet({ availableMicrounits: 86_500_000, updatedAt: '2026-09-15T10:00:00+08:00' })
const NEW = wallet({ availableMicrounits: 136_500_000, updatedAt: '2026-09-15T10:05:00+08:00' })
const CREDIT = ledgerLine({ id: 'credit', description: '充值码兑换', amountMicrounits: 50_000_000 })
const entries = (...items: LedgerEntry[]): Page<LedgerEntry> => ({ items, nextCursor: null })
const balance = () => document.querySelector('.qc-amount')?.textContent

async function openWallet(address = '/wallet') {
  const redeem = vi.fn().mockResolvedValue({ transaction: CREDIT, wallet: NEW })
  const get = vi.fn<() => Promise<Wallet>>().mockResolvedValue(OLD)
  const transactions = vi.fn().mockResolvedValue(entries())
  const session = sessionOf('user')
  const page = await openTestPart(
    <WalletPage />,
    { wallet: { redeem, get, transactions } },
    { address, session },
  )
  return { page, redeem, get, transactions, userId: session.getUser()?.id ?? '' }
}

it('shows the redeemed money at once and never the old balance again', async () => {
  const { page, redeem, get, transactions, userId } = await openWallet()
  writePageCache(userId, 'usage.first', [])
  const lagging = laterAnswer<Wallet>()
  get.mockReturnValueOnce(lagging.promise)
  transactions.mockResolvedValue(entries(CREDIT))
  await page.type('充值码', ' qc-r- ab cd ')
  await page.press('Enter')
  expect(redeem.mock.lastCall?.[0]).toBe('QC-R-ABCD')
  expect(readPageCache(userId, 'usage.first')).toBeNull()
  expect(balance()).toBe('¥136.5000')
  expect(page.text()).toContain('已到账 +¥50.00，当前可用余额 ¥136.5000')
  expect(page.element.querySelectorAll('.qc-entry')).toHaveLength(1)

  await page.perform(() => lagging.resolve({ ...OLD }))
  expect(page.element.querySelectorAll('.qc-entry')).toHaveLength(1)
  expect(balance()).toBe('¥136.5000')

  const spent = { ...NEW, availableMicrounits: 130_000_000 }
  await page.perform(() => writePageCache(userId, 'wallet', { wallet: spent, transactions: [] }))
  expect(balance()).toBe('¥130.0000')
})

it('sends a code again under its old key, whatever was tried in between', async () => {
  const { page, redeem } = await openWallet()
  redeem
    .mockRejectedValueOnce(createNetworkError())
    .mockRejectedValueOnce(createApiError({ code: 'INVALID_RECHARGE_CODE', message: '无效', status: 409 }))
  const keys = () => redeem.mock.calls.map(([, key]) => key)
  await page.type('充值码', 'QC-R-A')
  await page.click('兑换')
  expect(page.has('重试')).toBe(true)
  await page.type('充值码', 'QC-R-B')
  await page.click('兑换')
  expect(page.text()).toContain('无效')
  expect(page.has('重试')).toBe(false)
  await page.type('充值码', 'qc-r-a')
  await page.click('兑换')
  expect(keys()[2]).toBe(keys()[0])
  expect(keys()[1]).not.toBe(keys()[0])
  expect(page.toasts()).toEqual(['兑换成功，余额已到账'])
})

it('shows money that came while the page could not hear of it', async () => {
  const { page, redeem, get } = await openWallet()
  const late = laterAnswer<object>()
  redeem.mockReturnValueOnce(late.promise)
  await page.type('充值码', 'QC-R-A')
  await page.click('兑换')
  await page.show(null)
  await page.show(<WalletPage />)
  expect(balance()).toBe('¥86.5000')
  get.mockResolvedValue(NEW)
  await page.perform(() => late.resolve({ transaction: CREDIT, wallet: NEW }))
  expect(balance()).toBe('¥136.5000')

  // Redeemed in another tab.
  get.mockResolvedValue({ ...NEW, availableMicrounits: 186_500_000 })
  redeem.mockRejectedValueOnce(
    createApiError({ code: 'INVALID_RECHARGE_CODE', message: '该充值码已被使用', status: 409 }),
  )
  await page.type('充值码', 'QC-R-B')
  await page.click('兑换')
  expect(balance()).toBe('¥186.5000')

  // Paid in another window.
  get.mockResolvedValue({ ...NEW, availableMicrounits: 219_500_000 })
  await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  expect(balance()).toBe('¥219.5000')
})

it('asks for a code before it sends anything', async () => {
  const { page, redeem } = await openWallet()
  await page.type('充值码', '   ')
  expect(page.find('兑换')).toHaveProperty('disabled', true)
  await page.press('Enter')
  expect(page.text()).toContain('请输入充值码')
  expect(redeem).not.toHaveBeenCalled()
})

it('leads back to where the visit began, and on with the same way back', async () => {
  const { page, transactions } = await openWallet('/wallet?from=images')
  expect(page.find('返回').getAttribute('href')).toBe('#/images')
  expect(page.find('充值').getAttribute('href')).toBe('#/wallet/recharge?from=images')
  expect(page.find('用量统计').getAttribute('href')).toBe('#/usage?from=wallet')

  transactions.mockResolvedValue(entries(ledgerLine({ description: '对话' })))
  await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  expect(page.find('对话').getAttribute('href')).toBe('#/usage?from=wallet')
})
