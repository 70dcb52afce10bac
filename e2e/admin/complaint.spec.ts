import { expect, test } from '@playwright/test'
import { openDemo } from '../demo'

test.use({ viewport: { width: 1440, height: 900 } })

test('"I have paid and got nothing" leads from the user to the ledger, the order and the remedy', async ({
  page,
}) => {
  await openDemo(page, '/admin/users')
  const search = page.getByLabel('搜索用户')
  await search.click()
  await page.keyboard.type('guest02')
  await page.keyboard.press('Enter')
  // Looked for next, the other name takes the place of the first; so it does after a press elsewhere.
  await page.keyboard.type('guest03')
  await page.getByRole('button', { name: '搜索', exact: true }).click()
  await search.click()
  await page.keyboard.type('guest01')
  await page.keyboard.press('Enter')
  await expect(search).toHaveValue('guest01')
  await page
    .getByRole('row', { name: /guest01/ })
    .getByRole('link', { name: '流水' })
    .click()
  const onlyTheirs = page.getByText(/只看：guest01@example\.com · 当前余额/)
  await expect(onlyTheirs).toBeVisible()
  await expect(page.getByRole('cell', { name: '内测用户 02' })).toHaveCount(0)

  // Nothing was credited: the order has the answer.
  await page.getByRole('link', { name: '充值码' }).first().click()
  await page.getByRole('tab', { name: '充值订单' }).click()
  await page.getByLabel('搜索充值订单').fill('guest01')
  await page.getByLabel('搜索充值订单').press('Enter')
  await page
    .getByRole('row', { name: /¥100\.00/ })
    .getByRole('button', { name: '补单入账' })
    .click()
  await page.getByRole('dialog').getByRole('button', { name: '确认已收款，补单' }).click()
  await expect(page.getByText('补单成功，已入账 ¥110.00')).toBeVisible()
  await page.getByRole('link', { name: '内测用户 01' }).first().click()
  await expect(onlyTheirs).toBeVisible()
})
