import { expect, test } from '@playwright/test'

const NO_NETWORK = '网络没连上，检查一下网络（或正在使用的代理/加速器）后重试。'
const ENTRY = /\/assets\/index-(?!page|runtime)[\w-]+\.js$/

test('an old copy of the page, whose files have left the server, gives way to the new one', async ({
  page,
}) => {
  await page.route(ENTRY, route =>
    page.url().includes('_r=') ? route.continue() : route.fulfill({ status: 404 }),
  )
  await page.goto('/?lang=en#/scenes')
  await expect(page.getByRole('heading', { name: 'Scenes' })).toBeVisible()
})

test('a start without its entry says so in both languages, and can be tried again', async ({ page }) => {
  await page.route(ENTRY, route => route.fulfill({ status: 404 }))
  await page.goto('/')
  await expect(page.getByText(NO_NETWORK)).toBeVisible()
  await expect(page.getByText('No network connection.')).toBeVisible()
  await page.unroute(ENTRY)
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect(page.getByRole('textbox', { name: '消息输入框' })).toBeVisible()
})

test('the start gives way to the whole page in one step', async ({ page }) => {
  await page.addInitScript(() => {
    const seen: string[] = []
    Object.assign(window, { seen })
    const note = () => {
      const isShown = (part: string) => document.querySelector(part) !== null
      const sight = [isShown('.qc-console-nav') && 'navigation', isShown('.qc-composer') && 'chat']
      const text = sight.filter(Boolean).join(' and ')
      if (text !== (seen.at(-1) ?? '')) seen.push(text)
      requestAnimationFrame(note)
    }
    requestAnimationFrame(note)
  })
  await page.goto('/')
  await expect(page.getByRole('textbox', { name: '消息输入框' })).toBeVisible()
  expect(await page.evaluate(() => Reflect.get(window, 'seen'))).toEqual(['navigation and chat'])
})
