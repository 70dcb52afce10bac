// @vitest-environment jsdom
import { expect, it } from 'vitest'
import type { DailyUsage } from '../../core/api/types'
import { createApiError } from '../../core/errors'
import { laterAnswer } from '../../testing/laterAnswer'
import { openTestPage } from '../../testing/openTestPage'
import { wallet } from '../../testing/records/wallet'
import { ConsoleDashboardPage } from './ConsoleDashboardPage'
import { ConsoleOverviewPage } from './ConsoleOverviewPage'
import { DailyCostChart } from './DailyCostChart'

const failure = (message: string) => createApiError({ code: 'INTERNAL_ERROR', message })
const failWith = (message: string) => async () => Promise.reject(failure(message))

const report = (count: number, requests = 4) => ({
  days: Array.from(
    { length: count },
    (_, day): DailyUsage => ({
      date: `2026-09-${String(day + 1).padStart(2, '0')}`,
      requests,
      costMicrounits: (day + 1) * 1_000_000,
      inputTokens: 0,
      outputTokens: 0,
    }),
  ),
  tzOffset: 480,
})

it('tells a single failure in its place, and several ones once', async () => {
  const page = await openTestPage(<ConsoleOverviewPage />, {
    replace: { usage: { daily: failWith('统计坏了') } },
  })
  await page.until('统计坏了')
  expect(page.text()).not.toContain('块数据没能加载出来')

  page.replace({ wallet: { get: failWith('钱包坏了') } })
  await page.show(<ConsoleOverviewPage key="again" />)
  await page.until('有 2 块数据没能加载出来')
  expect(page.text()).toContain('钱包坏了')
  expect(page.text()).not.toContain('统计坏了')
  expect(page.text().match(/这块数据没能加载出来/g)).toHaveLength(2)

  page.replace({ wallet: { get: async () => wallet() }, usage: { daily: async () => report(30) } })
  expect(page.has('全部重试')).toBe(true)
  await page.perform(() => window.dispatchEvent(new Event('online')))
  await page.until('近 30 日累计')
  expect(page.text()).toContain('可用余额')
})

it('keeps what it shows when it cannot be renewed, and says so', async () => {
  const page = await openTestPage(<ConsoleOverviewPage />, {
    replace: { wallet: { get: async () => wallet({ availableMicrounits: 7_000_000 }) } },
  })
  await page.until('7.00')
  page.replace({ wallet: { get: failWith('钱包坏了') } })
  await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.until('部分数据刷新失败')
  expect(page.text()).toContain('7.00')
})

it('names the key of a request once the keys are known, and says when it is gone', async () => {
  const keys = laterAnswer<never[]>()
  const page = await openTestPage(<ConsoleOverviewPage />, {
    replace: { apiKeys: { list: () => keys.promise } },
  })
  await page.until('App 内')
  expect(page.find('[aria-label=最近请求]').textContent).toContain('—')
  keys.resolve([])
  await page.until('已删除')
})

it('speaks of the days that it shows while others are on their way', async () => {
  const week = laterAnswer<ReturnType<typeof report>>()
  const page = await openTestPage(<ConsoleDashboardPage />, {
    replace: { usage: { daily: async days => (days === 7 ? week.promise : report(days ?? 0)) } },
  })
  await page.until('近 30 日 · 单位 元')
  await page.click('7 天')
  expect(page.find('7 天').getAttribute('aria-pressed')).toBe('true')
  expect(page.text()).toContain('近 30 日 · 单位 元')
  week.reject(failure('稍后再来'))
  await page.until('部分数据刷新失败')
  expect(page.text()).toContain('近 30 日 · 单位 元')

  page.replace({ usage: { daily: async () => report(7) } })
  await page.click('重试')
  await page.until('近 7 日 · 单位 元')
  expect(page.text()).toContain('¥28.00')
})

it('goes through the days of the chart with the arrow keys and says them', async () => {
  const page = await openTestPage(<DailyCostChart points={report(3).days} />)
  const spoken = () => page.find('[aria-live]').textContent
  // Where there are no arrow keys, a screen reader finds them one below the other.
  expect(page.find('table').textContent).toBe('2026-09-01¥1.002026-09-02¥2.002026-09-03¥3.00')
  page.find('[role=img]').focus()
  await page.press('ArrowRight')
  expect(spoken()).toBe('2026-09-03 消耗 ¥3.00')
  await page.press('ArrowLeft')
  await page.press('ArrowLeft')
  await page.press('ArrowLeft')
  expect(spoken()).toBe('2026-09-01 消耗 ¥1.00')
  expect((await page.press('ArrowDown')).defaultPrevented).toBe(false)
  await page.perform(() => page.find('[role=img]').blur())
  expect(spoken()).toBe('')
})
