import { expect, signIn, test } from '../../live/fixtures'

test('a key stopped in a hurry is still stopped after a reload, and runs again when wanted', async ({
  page,
}) => {
  await page.goto('/#/keys')
  await signIn(page)
  const row = page.getByRole('row', { name: /Cherry Studio/ })
  await row.getByRole('button', { name: '编辑' }).click()
  const form = page.getByRole('dialog', { name: '编辑 API Key' })
  await form.getByRole('button', { name: '永久' }).click()
  await form.getByRole('button', { name: '保存' }).click()
  await expect(row.getByText('启用中')).toBeVisible()

  await row.getByRole('button', { name: '禁用' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '禁用' }).click()
  await expect(row.getByText('已禁用')).toBeVisible()
  await page.reload()
  await expect(row.getByText('已禁用')).toBeVisible()
  await row.getByRole('button', { name: '重新启用' }).click()
  await expect(row.getByText('启用中')).toBeVisible()

  await row.getByRole('button', { name: '删除' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '删除' }).click()
  await expect(row).toBeHidden()
  await page.reload()
  await expect(page.getByRole('row', { name: /归档脚本/ })).toBeVisible()
  await expect(row).toBeHidden()
})
