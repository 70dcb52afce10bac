/*
 * Checks the made-up usage figures at fixed moments written in UTC+8. The expected offset of 480
 * minutes and the last-use times hold only when the tests run in a zone at UTC+8.
 */
import { expect, test } from 'vitest'
import {
  clampUsageDays,
  demoDailyUsage,
  demoUsageByKey,
  demoUsageByModel,
  demoUsageDays,
  demoUsageOverview,
} from './usageFigures'

const KEY = { id: 'key', name: '我的开发机' }
const noon = (day: string) => Date.parse(`${day}T12:00:00+08:00`)

/** A day without any use, found by its figures. */
const idle = Array.from({ length: 23 }, (_, index) => noon('2026-09-01') + index * 86_400_000).find(
  time => demoDailyUsage(new Date(time)).requests === 0,
)

// Fractions round before the clamp to 1–90, and values that are not finite fall back to 30.
test.each([
  [undefined, 30],
  [0, 1],
  [200, 90],
  [7.6, 8],
  [Number.NaN, 30],
  [Number.POSITIVE_INFINITY, 30],
])('a query for %s days covers %i', (days, covered) => {
  expect(clampUsageDays(days)).toBe(covered)
})

test('the days run up to today across a month end, with the same figures at every hour', () => {
  const { days, tzOffset } = demoUsageDays(3, noon('2026-10-01'))
  expect(days.map(({ date }) => date)).toEqual(['2026-09-29', '2026-09-30', '2026-10-01'])
  expect(tzOffset).toBe(480)
  expect(days[2]).toEqual(demoDailyUsage(new Date('2026-10-01T23:59:00+08:00')))
})

test('a day without use has no averages and no last use', () => {
  // One day in 23 has no requests, so the 23 consecutive days searched for idle must contain one.
  expect(idle).toBeDefined()
  const now = idle ?? 0
  expect(demoUsageOverview(2, now)).toMatchObject({ today: { requests: 0 }, avgDurationMs24h: null })
  expect(demoUsageByModel(1, now).items.map(({ avgDurationMs }) => avgDurationMs)).toEqual([null, null, null])
  expect(demoUsageByKey(1, KEY, now).items.map(({ lastUsedAt }) => lastUsedAt)).toEqual([null, null])
})

test('the app and the key together make up the whole', () => {
  const now = noon('2026-09-15')
  const whole = demoUsageDays(30, now).days.reduce((sum, day) => sum + day.costMicrounits, 0)
  const { items } = demoUsageByKey(30, KEY, now)
  expect(items.reduce((sum, { costMicrounits }) => sum + costMicrounits, 0)).toBe(whole)
  // The app's 08:42 today and the key's 20:14 yesterday, both local time, are 00:42 and 12:14 in
  // UTC.
  expect(items.map(({ lastUsedAt }) => lastUsedAt)).toEqual([
    '2026-09-15T00:42:00.000Z',
    '2026-09-14T12:14:00.000Z',
  ])
})
