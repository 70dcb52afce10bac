import { expect, test } from '@playwright/test'
import { wallet } from '../src/vNext/testing/records/wallet'
import { openDemo } from './demo'

test('a menu is whole also where there is room neither above nor below its button', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 256 })
  await openDemo(page, '/chat')
  await page.getByRole('button', { name: /^思考程度/ }).click()
  await expect(page.getByRole('menu', { name: '思考程度' })).toBeInViewport({ ratio: 1 })
})

test('the mouse finds the tools of an answer whole that failed, and so has no figures', async ({ page }) => {
  await page.setViewportSize({ width: 560, height: 700 })
  await openDemo(page, '/chat?scenario=streamfail')
  const box = page.getByRole('textbox', { name: '消息输入框' })
  await box.fill('你好')
  await box.press('Enter')
  const answer = page.getByRole('article').filter({ hasText: '模型服务暂时不可用' })
  await answer.getByRole('alert').hover()
  await expect(answer.getByRole('button', { name: '删除' })).toBeInViewport({ ratio: 1 })
})

test('the keyboard of a phone leaves the field in sight for which it came', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await page.addInitScript(() => {
    const screen = Object.assign(new EventTarget(), { height: 844, offsetTop: 0, scale: 1 })
    Object.defineProperty(window, 'visualViewport', { value: screen })
  })
  await openDemo(page, '/me')
  await page.getByRole('button', { name: /^账号与安全/ }).click()
  await page.getByRole('button', { name: /^修改密码/ }).click()
  const field = page.getByLabel('确认新密码', { exact: true })
  await field.click()
  await page.evaluate(() => {
    Object.assign(window.visualViewport ?? {}, { height: 300 })
    window.visualViewport?.dispatchEvent(new Event('resize'))
  })
  await expect(field).toBeInViewport({ ratio: 1 })
  const { y = 0, height = 0 } = (await field.boundingBox()) ?? {}
  expect(y + height).toBeLessThan(300)
})

test('on a phone held sideways nothing to read stands behind the camera', async ({ page }) => {
  await page.setViewportSize({ width: 844, height: 390 })
  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setSafeAreaInsetsOverride', { insets: { left: 59, right: 59 } })
  await openDemo(page, '/chat')
  const list = page.getByRole('button', { name: '会话列表' })
  expect((await list.boundingBox())?.x).toBeGreaterThanOrEqual(59)
  await list.click()
  const search = page.getByRole('dialog').getByPlaceholder('搜索会话')
  await expect.poll(async () => (await search.boundingBox())?.x).toBeGreaterThanOrEqual(59)
})

test('what keeps a video from being made stands beside the button, however long the form is', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await openDemo(page, '/videos', { answers: { wallet: { get: wallet({ availableMicrounits: 0 }) } } })
  await expect(page.getByText('可用余额不足以生成本段视频')).toBeInViewport({ ratio: 1 })
})
