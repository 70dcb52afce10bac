import { expect, type Page, test } from '@playwright/test'
import { ledgerLines } from '../../src/vNext/testing/records/wallet'
import { openDemo } from '../demo'

const LINES = 2000

/** Opens the recharge page; from then on its time passes only when the test says so. */
async function openRecharge(page: Page, answers?: Parameters<typeof openDemo>[2]) {
  await page.context().route('https://pay.invalid/**', route => route.fulfill({ body: 'cashier' }))
  await page.clock.install()
  await openDemo(page, '/wallet/recharge', { as: 'user', ...answers })
  await expect(page.getByRole('radio', { name: /^¥30 / })).toBeChecked()
  await page.clock.pauseAt(Date.now() + 60_000)
}

test('a payment opens its window in the press, and its money stands in the wallet', async ({ page }) => {
  await openRecharge(page)
  const opened = page.context().waitForEvent('page')
  await page.getByRole('button', { name: '去支付' }).click()
  // The order is still being made.
  const cashier = await opened
  expect(cashier.url()).toBe('about:blank')
  await page.clock.runFor(1000)
  await cashier.waitForURL('https://pay.invalid/**')
  expect(await cashier.evaluate(() => window.opener)).toBeNull()
  await expect(page.getByText('等待支付完成 · ¥30')).toBeInViewport()
  await cashier.close()

  await page.clock.runFor(8000)
  await expect(page.getByText('当前可用余额 ¥119.5000')).toBeInViewport()
  await page.clock.resume()
  await page.getByRole('link', { name: '返回' }).click()
  await expect(page.getByRole('region', { name: '账户余额' })).toContainText('¥119.5000')
})

test('a page left open for an hour has stopped asking, and asks again when it is told to', async ({
  page,
}) => {
  const order = { orderNo: 'QC1', status: 'pending', displayPaid: '¥30', displayCredit: '¥33.00' } as const
  await openRecharge(page, { answers: { wallet: { rechargeOrder: { ...order, wallet: null } } } })
  await page.getByRole('button', { name: '去支付' }).click()
  await page.clock.runFor(1000)
  await page.clock.runFor(3_600_000)
  const card = page.getByRole('status').filter({ hasText: '等待支付完成' })
  await expect(card).toContainText('自动查询先停了')
  await page.getByRole('button', { name: '重新打开支付页' }).click()
  await expect(card).toContainText('付款成功后这里会自动到账')
})

test('a ledger of thousands of lines draws those in sight', async ({ page }) => {
  const transactions = { items: ledgerLines(LINES), nextCursor: null }
  await openDemo(page, '/wallet/transactions', { answers: { wallet: { transactions } } })
  const ledger = page.getByRole('region', { name: '流水列表' })
  const lines = ledger.getByRole('listitem')
  await expect(lines.first()).toBeVisible()
  expect(await lines.count()).toBeLessThan(100)
  await expect(async () => {
    await ledger.getByText('已显示全部记录').scrollIntoViewIfNeeded()
    await expect(ledger.getByText('已显示全部记录')).toBeInViewport({ timeout: 500 })
  }).toPass()
  await expect(lines.last()).toBeInViewport()
  expect(await lines.count()).toBeLessThan(100)
})
