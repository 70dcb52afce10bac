// @vitest-environment jsdom
import { expect, it, onTestFinished, vi } from 'vitest'
import type { CheckinClaim, CheckinStatus } from '../../core/api/types'
import { demoUser } from '../../core/demo/session'
import { createApiError, toApiError } from '../../core/errors'
import { readPageCache, writePageCache } from '../../core/storage/caches'
import { openTestPage } from '../../testing/openTestPage'
import { openTestPart } from '../../testing/openTestPart'
import { CheckinBadge } from './CheckinBadge'

const OPEN = '每日签到：今天还没签'

const status = (vary: Partial<CheckinStatus> = {}): CheckinStatus => ({
  enabled: true,
  today: '2026-09-15',
  checkedToday: false,
  streak: 7,
  nextAmountMicrounits: 150_000,
  day7Multiplier: 3,
  week: [{ day: '2026-09-15', checked: false, amountMicrounits: null }],
  ...vary,
})
const claimed = (vary: Partial<CheckinClaim> = {}): CheckinClaim => ({
  ...status({ checkedToday: true }),
  ...{ granted: true, alreadyChecked: false, reason: null },
  ...vary,
})

it('claims the gift of the day, and neither the dot nor an old balance stays', async () => {
  const page = await openTestPage(<CheckinBadge />)
  writePageCache(demoUser.id, 'wallet', 'before the gift')
  await page.click(OPEN)
  await page.until('今天送你约')
  await page.click('签到')
  await page.until('今天送了你约')
  expect(page.toasts()).toEqual(['已到账'])
  expect(readPageCache(demoUser.id, 'wallet')).toBeNull()
  await page.click('关闭')
  expect(page.find('每日签到：今天已签').querySelector('.qc-spot')).toBeNull()
})

it('claims under one key until the backend has answered, and once for two presses', async () => {
  const claim = vi.fn<(key: string) => Promise<CheckinClaim>>()
  claim.mockRejectedValueOnce(toApiError(new TypeError('Failed to fetch')))
  claim.mockRejectedValueOnce(createApiError({ code: 'INTERNAL_ERROR', message: '坏了', status: 500 }))
  claim.mockResolvedValue(claimed({ granted: false, checkedToday: false }))
  const page = await openTestPart(<CheckinBadge />, {
    checkin: { status: async () => status(), claim },
    models: { list: async () => Promise.reject(new Error('no list')) },
  })
  await page.click(OPEN)
  await page.until('今日赠送待领取')
  await page.perform(() => {
    page.find('签到').click()
    page.find('签到').click()
  })
  await page.click('签到')
  await page.click('签到')
  const keys = claim.mock.calls.map(([key]) => key)
  expect(keys).toHaveLength(3)
  expect(keys[1]).toBe(keys[0])
  expect(keys[2]).not.toBe(keys[0])
  expect(page.toasts()).toContain('今日名额已满，明天再来')
})

it('claims the next day under another key, also when the last claim went without an answer', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 8, 15, 15, 50) })
  onTestFinished(() => void vi.useRealTimers())
  const claim = vi.fn(async (_key: string) => Promise.reject(toApiError(new TypeError('Failed to fetch'))))
  const page = await openTestPart(<CheckinBadge />, {
    checkin: { status: async () => status(), claim },
    models: { list: async () => Promise.reject(new Error('no list')) },
  })
  await page.click(OPEN)
  await page.until('今日赠送待领取')
  await page.click('签到')
  vi.setSystemTime(Date.UTC(2026, 8, 15, 16, 10))
  await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.click('签到')
  expect(new Set(claim.mock.calls.flat()).size).toBe(2)
})

it('is due again when the day of the backend begins, also without a line', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'], now: Date.UTC(2026, 8, 15, 15, 59) })
  onTestFinished(() => void vi.useRealTimers())
  const load = vi.fn(async () => status({ checkedToday: true }))
  const page = await openTestPart(<CheckinBadge />, { checkin: { status: load } })
  await page.until(() => page.has('每日签到：今天已签'))
  await page.perform(() => vi.advanceTimersByTime(60_000))
  expect(page.has('每日签到：今天已签')).toBe(true)
  await page.perform(() => vi.advanceTimersByTime(60_000))
  expect(page.has(OPEN)).toBe(true)
  expect(load).toHaveBeenCalledOnce()
})

it.each([
  [
    'a backend without check-in',
    async () => Promise.reject(createApiError({ code: 'NOT_FOUND', message: '' })),
  ],
  ['a check-in that is switched off', async () => status({ enabled: false })],
])('shows no badge for %s', async (_, load) => {
  const page = await openTestPart(<CheckinBadge />, { checkin: { status: load } })
  expect(page.has('button')).toBe(false)
})
