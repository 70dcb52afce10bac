import { expect, signIn, test } from './fixtures'

test('the check-in policy is saved with the keyboard alone, which stays where it was', async ({ page }) => {
  await page.goto('/#/admin/checkin')
  await signIn(page)
  const gift = page.getByLabel('每日赠送')
  await gift.fill('0.08')
  await gift.press('Enter')
  await expect(page.getByText('已保存，立即生效')).toBeVisible()
  await expect(gift).toBeFocused()
  await page.reload()
  await expect(gift).toHaveValue('0.08')
})
