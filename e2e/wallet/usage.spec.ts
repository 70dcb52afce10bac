import { expect, type Page, test } from '@playwright/test'
import type { DailyUsage } from '../../src/vNext/core/api/types'
import { openDemo } from '../demo'

const days: DailyUsage[] = Array.from({ length: 30 }, (_, index) => ({
  date: `2026-09-${String(index + 1).padStart(2, '0')}`,
  requests: 3,
  costMicrounits: (index + 1) * 100_000,
  inputTokens: 0,
  outputTokens: 0,
}))

const openChart = async (page: Page) => {
  await openDemo(page, '/overview', { as: 'user', answers: { usage: { daily: { days, tzOffset: 480 } } } })
  const chart = page.getByRole('img', { name: '近 30 日每日消耗趋势，最新一日 ¥3.00' })
  await chart.scrollIntoViewIfNeeded()
  return { chart, tip: page.locator('.qc-chart-tip') }
}

test('the cost chart answers a pointer and the arrow keys, and fits its card', async ({ page }) => {
  const { chart, tip } = await openChart(page)
  const { width, height } = (await chart.boundingBox()) ?? { width: 0, height: 0 }
  await chart.hover({ position: { x: width - 30, y: height / 2 } })
  await expect(tip).toHaveText('09-30 ¥3.00')
  await page.mouse.move(0, 0)
  await expect(tip).toBeHidden()

  await chart.focus()
  await page.keyboard.press('ArrowLeft')
  await expect(tip).toHaveText('09-29 ¥2.90')
  await expect(page.getByText('2026-09-29 消耗 ¥2.90')).toBeAttached()

  // It must not hold its card open when the window shrinks.
  await page.setViewportSize({ width: 390, height: 844 })
  await expect(async () => expect((await chart.boundingBox())?.width).toBeLessThan(358)).toPass()
})

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true })

  test('a day of the chart that was tapped stays until something else is', async ({ page }) => {
    const { chart, tip } = await openChart(page)
    const { x, y, width, height } = (await chart.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
    await page.touchscreen.tap(x + width - 28, y + height / 2)
    await expect(tip).toHaveText('09-30 ¥3.00')
    await page.getByRole('link', { name: '创建密钥' }).first().focus()
    await expect(tip).toBeHidden()
  })

  test('today’s check-in is made from the chat', async ({ page }) => {
    await openDemo(page, '/chat', { as: 'user' })
    await page.getByRole('button', { name: '每日签到：今天还没签' }).tap()
    const sheet = page.getByRole('dialog', { name: '每日签到' })
    await sheet.getByRole('button', { name: '签到', exact: true }).tap()
    await expect(sheet.getByText(/^今天送了你约/)).toBeVisible()
    await sheet.getByRole('button', { name: '关闭' }).tap()
    await expect(page.getByRole('button', { name: '每日签到：今天已签' })).toBeVisible()
  })
})

test('beside the chat the check-in stands with the conversations, once', async ({ page }) => {
  await openDemo(page, '/chat', { as: 'user' })
  const pane = page.getByRole('complementary', { name: '会话' })
  await expect(pane.getByRole('button', { name: '每日签到：今天还没签' })).toBeVisible()
  await expect(page.getByRole('button', { name: /^每日签到/ })).toHaveCount(1)
})
