import { expect, type Page, test } from '@playwright/test'
import { openDemo } from './demo'

const side = (page: Page) => page.getByRole('complementary')
const firstRow = (page: Page) => side(page).getByRole('navigation').getByRole('link').first()

test('the console has its navigation beside the page, above it, or behind a button', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await openDemo(page, '/me')
  await page.locator('a[href*="/admin?from=me"]').click()
  await expect(page.getByRole('heading', { name: '经营总览' })).toBeVisible()
  const steps = await page.evaluate(() => history.length)
  expect(await side(page).boundingBox()).toMatchObject({ x: 0, y: 0, width: 224, height: 900 })

  await page.setViewportSize({ width: 800, height: 900 })
  expect(await side(page).boundingBox()).toMatchObject({ x: 0, y: 0, width: 800 })
  // A wheel that turns up and down alone reaches the rows that do not fit.
  await firstRow(page).hover()
  await page.mouse.wheel(0, 5000)
  await expect(side(page).getByRole('link', { name: '账号注销处理' })).toBeInViewport()
  await side(page).getByRole('link', { name: '充值码' }).click()
  await expect(page.getByRole('heading', { name: '充值码' })).toBeVisible()

  await page.setViewportSize({ width: 390, height: 844 })
  await expect(side(page)).toBeHidden()
  await page.getByRole('button', { name: '管理导航' }).click()
  await page.getByRole('dialog').getByRole('link', { name: '经营总览' }).click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page).toHaveURL(/#\/admin(\?|$)/)

  // Back leads out of the console, whatever was looked at in it.
  expect(await page.evaluate(() => history.length)).toBe(steps)
  await page.goBack()
  await expect(page).toHaveURL(/#\/me/)
})

test('a row of the navigation is dragged to another place, where a reload finds it', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await openDemo(page, '/admin')
  const users = side(page).getByRole('link', { name: '用户与余额' })
  const from = await users.boundingBox()
  const to = await firstRow(page).boundingBox()
  if (!from || !to) throw new Error('The navigation is not shown')
  await page.mouse.move(from.x + 40, from.y + 16)
  await page.mouse.down()
  await page.mouse.move(to.x + 40, to.y + 4, { steps: 5 })
  await expect(firstRow(page)).toHaveClass(/qc-drop-y-before/)
  await page.mouse.up()

  await expect(firstRow(page)).toHaveText('用户与余额')
  await expect(page).toHaveURL(/#\/admin$/)
  await page.reload()
  await expect(firstRow(page)).toHaveText('用户与余额')
  await firstRow(page).click()
  await expect(page).toHaveURL(/#\/admin\/users/)
})
