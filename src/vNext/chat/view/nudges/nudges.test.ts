// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { dueNudge, markNudgeShown, type Nudge, nudgeAfterSend, wasNudgeShown } from './nudges'

const DAY = 86_400_000
const now = Date.parse('2026-03-10T12:00:00Z')
/**
 * With 50,000 tokens of 200,000 and activity just now, only the advice for a long conversation is
 * true; each case below changes what it needs from there.
 */
const moment = {
  conversationId: 'c',
  tokens: 50_000,
  window: 200_000,
  lastActivityMs: now,
  now,
  isLongDraft: false,
  hasOwnEffort: false,
  forcesSearch: false,
}
const always = () => true

// Two days is exactly the limit and already counts as old. That case is a long conversation as
// well, but the later reason wins. NaN fails every comparison, so 20,000 tokens without a time are
// not stale.
it.each([
  ['a long conversation', {}, 'new-chat-long'],
  ['nearly full, whatever its length', { window: 60_000 }, 'new-chat-limit'],
  ['days old', { lastActivityMs: now - 2 * DAY }, 'stale'],
  ['a long draft over all others', { lastActivityMs: now - 2 * DAY, isLongDraft: true }, 'long-paste'],
  ['a new chat', { conversationId: null }, undefined],
  ['no time to go by', { tokens: 20_000, lastActivityMs: Number.NaN }, undefined],
])('%s', (_, change, kind) => {
  expect(dueNudge({ ...moment, ...change }, always)?.kind).toBe(kind)
})

it('is said once: for each conversation and level, an old conversation once a day', () => {
  const isNew = ({ kind, scope }: Nudge) => !wasNudgeShown('u', kind, scope)
  const say = (change: object) => {
    const nudge = dueNudge({ ...moment, ...change }, isNew)
    if (nudge) markNudgeShown('u', nudge.kind, nudge.scope)
    return nudge?.kind
  }
  // The same level is silent the second time, while 90,000 tokens give another kind with its own
  // mark.
  expect([say({}), say({}), say({ tokens: 90_000 })]).toEqual(['new-chat-long', undefined, 'new-chat-heavy'])
  const old = { tokens: 16_000, lastActivityMs: now - 3 * DAY }
  // The scope holds the UTC day, so the mark for 2026-03-10 does not cover 2026-03-11.
  expect([say(old), say(old), say({ ...old, now: now + DAY })]).toEqual(['stale', undefined, 'stale'])
})

it('speaks after five costly sends in a row, of the effort first', () => {
  expect(nudgeAfterSend(4, 4, always)).toBeNull()
  expect(nudgeAfterSend(5, 5, always)?.kind).toBe('effort')
  expect(nudgeAfterSend(5, 5, ({ kind }) => kind !== 'effort')?.kind).toBe('search')
})
