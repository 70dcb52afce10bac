import { expect, test } from '@playwright/test'
import { openDemo } from '../demo'

test.use({ viewport: { width: 1280, height: 800 } })

test('new codes stay in sight until they are said to be saved', async ({ page }) => {
  await openDemo(page, '/me')
  await page.evaluate(() => location.assign('#/admin/codes'))
  await page.getByRole('button', { name: '生成充值码' }).click()
  const form = page.getByRole('dialog', { name: '生成充值码' })
  // Half a date reads as none: it must not pass for one.
  await form.getByLabel('有效期至').fill('')
  await form.getByLabel('有效期至').press('1')
  await form.getByRole('button', { name: '生成' }).click()
  await expect(form.getByRole('alert')).toHaveText(/日期格式不对/)
  await form.getByLabel('有效期至').fill('2030-01-31')
  await form.getByLabel('备注').fill('读书会')
  await form.getByRole('button', { name: '生成' }).dblclick()

  const codes = page.getByRole('dialog', { name: '已生成 10 张' })
  await expect(codes.getByRole('textbox')).toHaveValue(/^(QC-\S+\n){9}QC-\S+$/)
  await page.goBack()
  await expect(page).toHaveURL(/admin\/codes/)
  await page.keyboard.press('Escape')
  page.once('dialog', question => question.dismiss())
  await page.evaluate(() => location.reload())
  await expect(codes.getByRole('textbox')).toHaveValue(/^QC-/)
  await codes.getByRole('button', { name: '我已保存，关闭' }).click()
  await expect(codes).toBeHidden()
  await expect(page.getByRole('row', { name: /读书会/ })).toHaveCount(1)
})

test('after a look at the customer’s ledger the orders are as they were left', async ({ page }) => {
  await openDemo(page, '/admin/codes')
  await page.getByRole('row', { name: /暑期活动/ }).click()
  await expect(page.getByRole('list', { name: '批次内充值码明细' })).toBeVisible()
  await page.reload()
  await expect(page.getByRole('list', { name: '批次内充值码明细' })).toBeVisible()

  await page.getByRole('tab', { name: '充值订单' }).click()
  await page.getByLabel('按状态筛选').selectOption('已过期')
  await page.getByLabel('搜索充值订单').fill('guest01')
  await page.getByLabel('搜索充值订单').press('Enter')
  await expect(page.getByRole('row')).toHaveCount(3)
  await page.getByRole('link', { name: '内测用户 01' }).first().click()
  await expect(page.getByRole('heading', { name: '账单流水' })).toBeVisible()
  await page.goBack()
  await expect(page.getByLabel('搜索充值订单')).toHaveValue('guest01')
  await expect(page.getByRole('row')).toHaveCount(3)
})
