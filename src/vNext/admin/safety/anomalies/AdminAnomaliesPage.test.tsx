// @vitest-environment jsdom
import { expect, it, onTestFinished, vi } from 'vitest'
import type { Anomaly, AnomalyQuery } from '../../../core/api/types'
import { openTestPage } from '../../../testing/openTestPage'
import { userRef } from '../../../testing/records/userRefs'
import { AdminAnomaliesPage } from './AdminAnomaliesPage'

const anomaly = (vary: Partial<Anomaly> = {}): Anomaly => ({
  id: 'first',
  requestId: 'req_1',
  source: 'app',
  status: 'failed',
  errorCode: 'UPSTREAM_ERROR',
  modelId: 'glm-5.2',
  modelDisplayName: 'GLM-5.2',
  upstreamModel: null,
  durationMs: 12_480,
  createdAt: '2026-09-15T10:00:00+08:00',
  user: userRef(),
  ...vary,
})

function open(items = [anomaly()]) {
  const anomalies = vi.fn(async (_: AnomalyQuery = {}) => ({ items, nextCursor: null }))
  return openTestPage(<AdminAnomaliesPage />, { replace: { admin: { anomalies } } }).then(page => ({
    page,
    anomalies,
  }))
}

it('searches for what was typed without its blanks, once, and not before the word is finished', async () => {
  const { page, anomalies } = await open()
  await page.until('req_1')
  await page.type('搜索用户', ' lin ')
  await page.press('Enter', { isComposing: true })
  expect(anomalies).toHaveBeenCalledOnce()
  await page.press('Enter')
  await page.click('搜索')
  expect(anomalies).toHaveBeenCalledTimes(2)
  expect(anomalies.mock.lastCall?.[0]).toMatchObject({ query: 'lin', source: undefined })
})

it('shows whose answer came without a bill, and leads to what else they used', async () => {
  const user = userRef({ email: 'a+b&c@example.com', displayName: '', memberNo: null })
  const { page } = await open([anomaly({ user, status: 'succeeded', durationMs: null, source: 'internal' })])
  await page.until('已交付未收到钱')
  const cells = [...page.element.querySelectorAll('tbody td')].map(cell => cell.textContent).slice(1)
  expect(cells).toEqual([
    'req_1',
    'a+b&c@example.com查看使用明细',
    'GLM-5.2',
    '内部',
    'UPSTREAM_ERROR已交付未收到钱',
    '—',
  ])
  expect(page.find('查看使用明细').getAttribute('href')).toBe('#/admin/usage?user=a%2Bb%26c%40example.com')
})

it('marks the id that was copied last, for two seconds', async () => {
  onTestFinished(() => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.stubGlobal('navigator', { ...navigator, clipboard: { writeText: async () => {} } })
  const { page } = await open([anomaly(), anomaly({ id: 'second', requestId: 'req_2' })])
  await page.until('req_2')
  const [first, second] = page.element.querySelectorAll<HTMLElement>('.qc-anomalies-copy')
  const pass = (ms: number) => page.perform(() => vi.advanceTimersByTimeAsync(ms))
  await page.perform(() => first?.click())
  await pass(1500)
  await page.perform(() => second?.click())
  expect([first?.textContent, second?.textContent]).toEqual(['', '已复制'])
  await pass(1500)
  expect(second?.textContent).toBe('已复制')
  await pass(500)
  expect(second?.textContent).toBe('')
})
