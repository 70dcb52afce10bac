/*
 * Checks the scroll rules as plain calculations on message lists, row tops and view sizes, with no
 * page involved. The numbers sit on both sides of the limits, so changing a gap or threshold in
 * the rules can change what is expected here.
 */
import { expect, it } from 'vitest'
import type { ChatItem } from '../../core/api/types'
import { answerTop, followChange, locateMessage, nextReading, previousTop, rowsToFill } from './scrollRules'

const item = (id: string, status: ChatItem['status'] = 'completed', serverId?: string): ChatItem => ({
  id,
  role: 'assistant',
  content: '',
  status,
  createdAt: '',
  ...(serverId && { serverId }),
})

it('follows a growing answer, rests when it ends, and goes to the end for anything else', () => {
  const running = { id: 'a', isRunning: true }
  expect(followChange([item('q'), item('a', 'streaming')], null)).toBe('answer')
  expect(followChange([item('q'), item('a')], running)).toBe('rest')
  // The followed id is gone from the list, yet the view rests because the answer was last known to
  // be running.
  expect(followChange([item('q'), item('stored-a')], running)).toBe('rest')
  expect(followChange([item('q'), item('a')], { id: 'a', isRunning: false })).toBe('rest')
  expect(followChange([item('q'), item('a'), item('q2')], { id: 'a', isRunning: false })).toBe('end')
  expect(followChange([item('q'), item('a')], null)).toBe('end')
})

// The view is 500 high, so the first list ends at 1100 - 500 = 600, before the row's 900 - 8 =
// 892. In the third case 892 lies behind the present 950, which is kept; in the last the end is
// clamped to 0.
it.each([
  ['a short answer: the end of the list', 900, 500, 1100, 600],
  ['a long answer: its beginning, 8 px below the top', 900, 700, 3000, 892],
  ['never back', 900, 950, 3000, 950],
  ['a list shorter than its view', 40, 0, 300, 0],
])('%s', (_, rowTop, top, contentHeight, expected) => {
  expect(answerTop(rowTop, { top, viewHeight: 500, contentHeight })).toBe(expected)
})

it('goes back one message at a time', () => {
  const rows = [0, 300, 800]
  // At 792 the row at 800 is already the one in view, as only rows above 784 count, so 300 - 8 =
  // 292 comes next. Results never go below 0.
  expect([1200, 792, 295, 292, 4].map(top => previousTop(rows, top))).toEqual([792, 292, 0, 0, 0])
})

it('looks a message up by its server id, and waits while the list is an old copy', () => {
  const items = [item('local-1', 'completed', 's1'), item('local-2')]
  expect(locateMessage(items, 's1', false)).toEqual({ found: items[0] })
  expect(locateMessage(items, 'local-2', false)).toEqual({ found: items[1] })
  // Once an item has a server id, its local id no longer finds it.
  expect(locateMessage(items, 'local-1', true)).toBe('wait')
  expect(locateMessage(items, 'local-1', false)).toBe('missing')
})

// With 2000 of content and a view of 500, a top of 900 leaves 600 to the end, beyond the 320
// needed to start reading. A top of 1400 leaves 100, under 160, so even a scroll back shows the
// composer. A step of 3 keeps the former state.
it.each([
  ['scrolling back far from the end hides the composer', false, 990, 900, false, true],
  ['not while it is in use', false, 990, 900, true, false],
  ['a small step changes nothing', true, 903, 900, false, true],
  ['scrolling on shows it', true, 900, 990, false, false],
  ['near the end it always shows', true, 1590, 1400, false, false],
])('reading: %s', (_, isReading, before, top, isComposerInUse, expected) => {
  const place = { top, viewHeight: 500, contentHeight: 2000 }
  expect(nextReading({ isReading, previousTop: before, place, isComposerInUse })).toBe(expected)
})

it('fills a view with a few long messages or more short ones, never with more than there are', () => {
  const phone = { width: 390, height: 844 }
  const rows = (length: number, count = 50) =>
    rowsToFill(Array<ChatItem>(count).fill({ ...item('a'), content: '水'.repeat(length) }), phone)
  // A line holds about 55.7 characters, so 4000 make 72 lines, or 1952 px with the frame: one row
  // passes 844. Two characters make 106 px, which would take eight rows, but only three exist.
  expect([rows(4000), rows(2, 3), rows(0, 0)]).toEqual([1, 3, 0])
  expect(rows(2)).toBeGreaterThan(rows(300))
})
