import { expect, it } from 'vitest'
import { relayTtlState } from './retention'

const NOW = Date.parse('2026-09-08T00:00:00Z')
const MINUTE = 60_000
const HOUR = 60 * MINUTE
const state = (left: number | string, syncedAt: string | null = null) =>
  relayTtlState(
    { expiresAt: typeof left === 'string' ? left : new Date(NOW + left).toISOString(), syncedAt },
    NOW,
  )

it.each([
  [59.5 * MINUTE, '剩 60 分钟'],
  [0.5 * MINUTE, '剩 1 分钟'],
  [HOUR, '剩 60 分钟'],
  [3 * HOUR + 59 * MINUTE, '剩 3 小时'],
])('rounds %i ms so that nobody comes too late: %s', (left, remain) => {
  expect(state(left)).toEqual({ kind: 'staged', remain, text: `未同步 · ${remain}可同步` })
})

it('tells a copy that is gone soon from one that is not, and both from what has no end or is over', () => {
  expect(state(6 * HOUR - MINUTE, 'then')).toMatchObject({ kind: 'synced', text: '剩 5 小时', danger: true })
  expect(state(6 * HOUR + MINUTE, 'then')).toMatchObject({ kind: 'synced', danger: false })
  expect(state(0).kind).toBe('expired')
  expect(state('some day').kind).toBe('expired')
  expect(relayTtlState({ syncedAt: null }, NOW).kind).toBe('legacy')
})
