/*
 * Checks the two averages, including the cases with nothing to divide by.
 */
import { expect, it } from 'vitest'
import type { ModelUsage } from '../../core/api/types'
import { averageCost, averageDurationMs } from './figures'

const usage = (requests: number, avgDurationMs: number | null): ModelUsage => ({
  ...{ model: 'm', costMicrounits: 0, inputTokens: 0, outputTokens: 0 },
  requests,
  avgDurationMs,
})

it('weighs durations by requests, and knows none where nothing was timed', () => {
  // Only the first two rows count: (10 × 200 + 30 × 400) / 40 = 350. The others lack a duration or
  // requests.
  expect(averageDurationMs([usage(10, 200), usage(30, 400), usage(9, null), usage(0, 9)])).toBe(350)
  expect(averageDurationMs([usage(9, null), usage(0, 9)])).toBeNull()
  expect(averageDurationMs(undefined)).toBeNull()
  expect([averageCost(100, 30), averageCost(100, 0)]).toEqual([3, 100])
})
