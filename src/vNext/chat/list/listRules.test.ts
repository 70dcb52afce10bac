import { expect, it, vi } from 'vitest'
import type { Conversation } from '../../core/api/types'
import { batchTargets, filterConversations, pruneSelection, toggleAllInSet } from './listRules'
import { groupConversationsByTime } from './timeGroups'

const conversation = (id: string, fields: Partial<Conversation> = {}) =>
  ({ id, title: id, lastMessagePreview: null, updatedAt: '', ...fields }) as Conversation

it('groups by the days of this device', () => {
  const midnight = new Date(2026, 6, 13)
  const at = (hours: number) => new Date(midnight.getTime() + hours * 3_600_000).toISOString()
  const list = [
    conversation('pinned', { pinned: true, updatedAt: at(-9000) }),
    conversation('now', { updatedAt: at(9) }),
    conversation('midnight', { updatedAt: at(0) }),
    conversation('last night', { updatedAt: at(-0.01) }),
    conversation('a week', { updatedAt: at(-168) }),
    conversation('older', { updatedAt: at(-168.01) }),
    conversation('undated', { updatedAt: 'soon' }),
  ]
  const groups = groupConversationsByTime(list, midnight.getTime() + 36_000_000)
  expect(groups.map(({ key, conversations }) => [key, conversations.map(({ id }) => id)])).toEqual([
    ['pinned', ['pinned']],
    ['today', ['now', 'midnight']],
    ['yesterday', ['last night']],
    ['week', ['a week']],
    ['earlier', ['older', 'undated']],
  ])
  expect(groupConversationsByTime([], 0)).toEqual([])
})

it('counts days by the calendar where the clocks were put forward last night', () => {
  vi.stubEnv('TZ', 'America/New_York')
  const list = [conversation('two days ago', { updatedAt: new Date(2026, 2, 7, 23, 30).toISOString() })]
  expect(groupConversationsByTime(list, new Date(2026, 2, 9, 12).getTime())).toMatchObject([{ key: 'week' }])
  vi.unstubAllEnvs()
})

it('searches titles and last messages', () => {
  const list = [
    conversation('Trip'),
    conversation('b', { lastMessagePreview: 'a **tRIp**' }),
    conversation('c'),
  ]
  expect(filterConversations(list, ' trip ').map(({ id }) => id)).toEqual(['Trip', 'b'])
  expect(filterConversations(list, '  ')).toBe(list)
})

it('keeps the selection to what is listed', () => {
  const selected = new Set(['a', 'b'])
  expect(pruneSelection(selected, ['c', 'b', 'a'])).toBe(selected)
  expect(pruneSelection(selected, ['b', 'c'])).toEqual(new Set(['b']))
  expect(toggleAllInSet(selected, ['a', 'c'])).toEqual(new Set(['a', 'b', 'c']))
  expect(toggleAllInSet(selected, ['a'])).toEqual(new Set(['b']))
  expect(toggleAllInSet(selected, [])).toBe(selected)
  const targets = batchTargets([conversation('b'), conversation('c'), conversation('a')], selected, 'a')
  expect([targets.targets.map(({ id }) => id), targets.hitsActive]).toEqual([['b', 'a'], true])
})
