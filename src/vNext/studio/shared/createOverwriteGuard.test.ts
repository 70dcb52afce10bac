import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createOverwriteGuard } from './createOverwriteGuard'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it.each([
  ['a second tap', [0, 1000], [false, true]],
  ['a double tap', [0, 200], [false, false]],
  ['a tap after a double tap', [0, 200, 1000], [false, false, true]],
  ['a late one', [0, 5001], [false, false]],
])('%s on an example: may it replace what was written?', (_, pauses, answers) => {
  const mayReplace = createOverwriteGuard()
  const tap = (pause: number) => {
    vi.advanceTimersByTime(pause)
    return mayReplace('example', 'written', 'next')
  }
  expect(pauses.map(tap)).toEqual(answers)
})
