import { expect, signIn, test } from '../../live/fixtures'

test('a payment survives a reload in the middle', async ({ page }) => {
  await page.context().route('https://pay.invalid/**', route => route.fulfill({ body: 'cashier' }))
  await page.goto('/#/wallet/recharge')
  await signIn(page)
  await page.getByRole('radio', { name: /^¥100 / }).click()
  await page.getByRole('button', { name: '去支付' }).click()
  await expect(page.getByText('等待支付完成 · ¥100')).toBeVisible()
  await page.reload()
  await expect(page.getByText('等待支付完成 · ¥100')).toBeVisible()
  await expect(page.getByText('充值到账，余额已更新')).toBeVisible()

  await page.goto('/#/wallet/orders')
  await expect(page.getByRole('listitem').filter({ hasText: '¥100' }).first()).toContainText('已到账')
  await page.getByRole('link', { name: '返回钱包' }).click()
  await expect(page.getByRole('region', { name: '账户余额' })).toContainText('¥201.5000')
})
