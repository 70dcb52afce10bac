import { expect, signIn, test } from '../../live/fixtures'

test('a character is met on the plaza, and their story begins, over the network', async ({ page }) => {
  await page.goto('/#/roles')
  await signIn(page)
  await page.getByRole('tab', { name: '角色空间' }).click()
  await page.getByRole('listitem').getByRole('button', { name: /沈渡/ }).click()
  const person = page.getByRole('dialog', { name: '沈渡' })
  const portrait = person.locator('img')
  await expect
    .poll(() => portrait.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0)
  await person.getByRole('button', { name: '收藏', exact: true }).click()
  await person.getByRole('checkbox', { name: '我已满 18 周岁' }).check()
  await person.getByRole('button', { name: '开始对话' }).click()
  await expect(page).toHaveURL(/#\/tavern$/)
  await expect(page.getByText('你是去，还是回？')).toBeVisible()

  await page.reload()
  await page.goto('/#/roles')
  await page.getByRole('tab', { name: '角色空间' }).click()
  await page.getByRole('listitem').getByRole('button', { name: /沈渡/ }).click()
  await expect(person.getByRole('button', { name: '已收藏' })).toBeVisible()
})
