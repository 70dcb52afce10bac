import type { Page, Route } from '@playwright/test'
import { expect, lastMessage, say, startNewChat, test, writeAnswers } from './chat/fixtures'

const NO_NETWORK = '网络没连上，检查一下网络（或正在使用的代理/加速器）后重试。'

/** How often the page was loaded. */
function countLoads(page: Page): () => number {
  let loads = 0
  page.on('request', request => {
    if (request.isNavigationRequest()) loads += 1
  })
  return () => loads
}

test('an answer runs on when parts that nobody asked for cannot be fetched', async ({ page, context }) => {
  const answers = await writeAnswers(page)
  const loads = countLoads(page)
  const waiting: Route[] = []
  await page.route(/\/(MePage|Surfaces|CoachMarks)-.*\.js$/, route => {
    waiting.push(route)
  })
  await page.goto('/#/chat')
  await startNewChat(page)
  await say(page, '讲讲这条河')
  await answers.asked(1)
  await answers.write('河水从雪山下来，')

  await expect.poll(() => waiting.length).toBe(3)
  await context.setOffline(true)
  for (const route of waiting) await route.abort('internetdisconnected')
  await answers.write('一路向东。')
  await expect(lastMessage(page)).toContainText('河水从雪山下来，一路向东。')
  await expect(page.getByText(NO_NETWORK)).toBeHidden()
  expect(loads()).toBe(1)
})

test('a page that is opened offline says so, and comes by itself once the network is back', async ({
  page,
  context,
}) => {
  const loads = countLoads(page)
  await page.goto('/#/chat')
  await expect(page.getByRole('textbox', { name: '消息输入框' })).toBeVisible()
  await context.setOffline(true)
  await page.goto('/#/scenes')
  await expect(page.getByText(NO_NETWORK)).toBeVisible()
  await page.getByRole('button', { name: '重试' }).click()
  await expect(page.getByText(NO_NETWORK)).toBeVisible()
  await expect(page.getByRole('navigation', { name: '控制台导航' })).toBeVisible()

  await context.setOffline(false)
  await expect(page.getByRole('heading', { name: '场景与指令' })).toBeVisible()
  await expect(page.getByText(NO_NETWORK)).toBeHidden()
  expect(loads()).toBe(1)
})

test('a page that left the server with an old build comes after one reload', async ({ page }) => {
  const loads = countLoads(page)
  await page.route(/\/ScenesPage-.*\.js$/, route =>
    loads() === 1 ? route.fulfill({ status: 404 }) : route.continue(),
  )
  await page.goto('/#/scenes')
  await expect(page.getByRole('heading', { name: '场景与指令' })).toBeVisible()
  expect(loads()).toBe(2)
})

test('a start that the network leaves halfway goes on when it is back', async ({ page, context }) => {
  const loads = countLoads(page)
  let isOffline = true
  await page.route('**', route =>
    isOffline && !route.request().isNavigationRequest() && !/\/index-/.test(route.request().url())
      ? route.abort('internetdisconnected')
      : route.continue(),
  )
  await page.goto('/?lang=en#/scenes')
  await expect(page.getByText('No network connection.')).toBeVisible()

  isOffline = false
  await context.setOffline(true)
  await context.setOffline(false)
  await expect(page.getByRole('heading', { name: 'Scenes' })).toBeVisible()
  expect(loads()).toBe(1)
})
