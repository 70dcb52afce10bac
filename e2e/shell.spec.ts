import { expect, test } from '@playwright/test'
import { skipIntroductions } from './settledUser'

test('the demo opens signed in, in the stored theme and language', async ({ page }) => {
  await skipIntroductions(page.context())
  await page.goto('/')
  await expect(page).toHaveURL(/#\/chat$/)
  await page.getByRole('radio', { name: '夜晚' }).click()
  await expect(page.locator('html')).toHaveAttribute('data-palette', 'night')
  await expect(page.locator('meta[name="theme-color"]').first()).toHaveAttribute('content', '#1a1a1e')

  await page.reload()
  await expect(page.locator('html')).toHaveAttribute('data-palette', 'night')

  await page.goto('/?lang=en#/wallet')
  await expect(page.getByRole('link', { name: 'Usage' })).toBeVisible()
  await expect(page).toHaveTitle('Wallet · Qichuan')
  await page.goto('/#/wallet')
  await expect(page).toHaveTitle('钱包 · 栖川')
})

test('a Chinese start loads no English texts, and no page but the one asked for', async ({ page }) => {
  const loaded: string[] = []
  page.on('request', request => loaded.push(request.url()))
  await page.goto('/#/login')
  await expect(page.getByRole('button', { name: '登录', exact: true })).toBeVisible()
  expect(loaded.filter(url => /\/(en|RegisterPage|UpdateSheet)-/.test(url))).toEqual([])
})

test('the page lives on when the window crosses the width of the console', async ({ page }) => {
  await skipIntroductions(page.context())
  await page.setViewportSize({ width: 1280, height: 900 })
  await page.goto('/#/register')
  await page.getByLabel('昵称（可选）').fill('林舟')
  await page.setViewportSize({ width: 700, height: 900 })
  await page.waitForTimeout(400)
  await expect(page.getByLabel('昵称（可选）')).toHaveValue('林舟')
})
