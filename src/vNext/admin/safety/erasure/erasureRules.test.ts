import { expect, it } from 'vitest'
import { erasureRequest } from '../../../testing/records/people'
import { dueAtFrom, isConfirmed, mergeRequests, proposedDueTime, toLocalDateTimeInput } from './erasureRules'

const NOW = new Date('2026-09-15T09:30').getTime()
const MINUTE = 60_000
const DAY = 1440 * MINUTE

it.each([
  ['this minute', 0, false],
  ['the next one', MINUTE, true],
  ['in thirty days', 30 * DAY, true],
  ['a minute later', 30 * DAY + MINUTE, false],
])('whether an erasure may be due: %s', (_, wait, isAllowed) => {
  const due = toLocalDateTimeInput(NOW + wait)
  expect(dueAtFrom(due, NOW)).toBe(isAllowed ? new Date(NOW + wait).toISOString() : null)
})

it('proposes tomorrow where no date is set, and the date that is, also when it has passed', () => {
  expect(dueAtFrom('', NOW)).toBeNull()
  expect(toLocalDateTimeInput(proposedDueTime(erasureRequest({ dueAt: null }), NOW))).toBe('2026-09-16T09:30')
  const dueAt = new Date(NOW - DAY).toISOString()
  expect(proposedDueTime(erasureRequest({ dueAt }), NOW)).toBe(NOW - DAY)
})

it.each([
  ['e-1', ' 三个字 ', false],
  ['e-1', '👩‍🚀🎉', true],
  ['e-1', '🎉🎉🎉🎉', true],
  ['e-1', '🎉'.repeat(500), true],
  ['e-1', '字'.repeat(501), false],
  ['e-1 ', '本人确认', false],
  ['', '本人确认', false],
])('"%s" with the note "%s" confirms the erasure e-1: %s', (typedId, note, expected) => {
  expect(isConfirmed('e-1', typedId, note)).toBe(expected)
})

it('keeps a request in its place when a later page brings it again', () => {
  const [first, second, third] = ['a', 'b', 'c'].map(id => erasureRequest({ id }))
  if (!first || !second || !third) throw new Error('three records')
  const newer = { ...first, status: 'assigned' as const }
  expect(mergeRequests([first, second], [newer, third])).toEqual([newer, second, third])
})
