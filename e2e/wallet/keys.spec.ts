import { expect, type Page, test } from '@playwright/test'
import { apiKeys } from '../../src/vNext/testing/records/apiKeys'
import { openDemo } from '../demo'

const clipboard = (page: Page) => page.evaluate(() => navigator.clipboard.readText())

test('on a phone a key is made, copied and stopped, and stays stopped', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.setViewportSize({ width: 390, height: 844 })
  await openDemo(page, '/keys')
  await page.getByRole('button', { name: '创建', exact: true }).click()
  const form = page.getByRole('dialog', { name: '创建 API Key' })
  await form.getByLabel('名称').fill('阳台浇水')
  await form.getByRole('button', { name: '创建', exact: true }).dblclick()

  const made = page.getByRole('dialog', { name: 'Key 已创建' })
  await expect(made).toBeVisible()
  await page.keyboard.press('Escape')
  await page.mouse.click(195, 40)
  await made.getByRole('button', { name: '复制密钥' }).click()
  const secret = await clipboard(page)
  expect(secret).toMatch(/^qc_live_\w{32}$/)
  await made.getByRole('button', { name: '我已保存，关闭' }).click()
  await expect(made).toBeHidden()

  const card = page.getByRole('region', { name: 'API Key 阳台浇水' })
  await expect(card).toHaveCount(1)
  await card.getByRole('button', { name: '禁用' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '禁用' }).click()
  await expect(card.getByText('已禁用')).toBeVisible()
  await card.getByRole('link', { name: '用量' }).click()
  await expect(page).toHaveURL(/#\/usage\?from=keys&apiKeyId=/)
  await page.goBack()
  await expect(card.getByRole('button', { name: '重新启用' })).toBeVisible()
})

test('five hundred keys are a table that is searched, and cards for whoever likes them', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  const keys = apiKeys(500).map((key, index) => ({ ...key, name: `key ${index}` }))
  await openDemo(page, '/keys', { answers: { apiKeys: { list: keys } } })
  const table = page.getByRole('region', { name: 'API Key 列表' })
  await table.getByRole('checkbox', { name: '选择「key 0」' }).check()
  await page.getByPlaceholder('搜索名称或密钥前后缀').fill('key 499')
  await expect(table.getByText('key 499')).toBeVisible()
  await expect(page.getByRole('toolbar', { name: '批量管理' })).toBeHidden()

  await page.getByRole('tab', { name: '卡片视图' }).click()
  await page.getByRole('button', { name: '清空' }).click()
  const cards = page.getByRole('region', { name: /^API Key key/ })
  await expect(cards.first()).toBeVisible()
  await page.reload()
  await expect(cards.first()).toBeVisible()
  const before = await cards.count()
  await cards.last().scrollIntoViewIfNeeded()
  await expect.poll(() => cards.count()).toBeGreaterThan(before)
})

test('in a small window nothing shows between the columns that stay in sight', async ({ page }) => {
  await page.setViewportSize({ width: 1100, height: 700 })
  await openDemo(page, '/keys')
  const key = page.getByText('Cherry Studio', { exact: true })
  await expect(key).toBeVisible()
  const gap = await key.evaluate(name => {
    const [expiry, actions] = [...(name.closest('tr')?.cells ?? [])].slice(-2)
    return Number(actions?.getBoundingClientRect().left) - Number(expiry?.getBoundingClientRect().right)
  })
  expect(gap).toBeLessThanOrEqual(0)
})
