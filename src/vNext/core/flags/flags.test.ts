// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Conversation } from '../api/types'
import {
  HANDOFF_MAX_AGE_MS,
  markReturnToDrawer,
  setChatHandoff,
  setChatModuleOrigin,
  setFeedbackPrefill,
  setPromptHandoff,
  setScenePick,
  storeSignupBonus,
  takeChatHandoff,
  takeFeedbackPrefill,
  takePromptHandoff,
  takeReturnToDrawer,
  takeScenePick,
  takeSignupBonus,
} from './handoffs'
import {
  detectSessionExpiry,
  markLogoutIntent,
  markSessionExpired,
  markSessionSeen,
  noteTabUser,
} from './sessionMarks'
import { isTeenMode, setTeenMode, TEEN_MODE_CHANGE_EVENT } from './teenMode'

const images = [{ dataUrl: 'data:image/png;base64,AA' }]
const conversation = { id: 'c1' } as Conversation

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  sessionStorage.clear()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const setClockBack = () => vi.setSystemTime(Date.now() - 86_400_000)

describe('hand-offs', () => {
  const handoffs = [
    [
      'chat',
      () => setChatHandoff('u1', { conversation, images }),
      takeChatHandoff,
      expect.objectContaining({ conversation, images }),
    ],
    [
      'prompt',
      () => setPromptHandoff('u1', 'images', '山水'),
      (userId: string) => takePromptHandoff(userId, 'images'),
      '山水',
    ],
    ['feedback', () => setFeedbackPrefill('u1', '有错字'), takeFeedbackPrefill, '有错字'],
  ] as const

  it.each(handoffs)('%s: taken once, in time and by its own user', (_name, give, take, expected) => {
    give()
    vi.advanceTimersByTime(HANDOFF_MAX_AGE_MS)
    expect(take('u1')).toEqual(expected)
    expect(take('u1')).toBeNull()

    give()
    vi.advanceTimersByTime(HANDOFF_MAX_AGE_MS + 1)
    expect(take('u1')).toBeNull()

    give()
    expect(take('u2')).toBeNull()
    expect(take('u1')).toBeNull()
  })

  it('loses a prompt that was meant for the other studio', () => {
    setPromptHandoff('u1', 'images', '山水')
    expect(takePromptHandoff('u1', 'videos')).toBeNull()
    expect(takePromptHandoff('u1', 'images')).toBeNull()
  })

  it('removes what it cannot read', () => {
    sessionStorage.setItem('qc.vnext.promptHandoff', '{')
    sessionStorage.setItem('qc.scenePick.u1', '{"presetId":"p1","kind":"note"}')
    sessionStorage.setItem('qc.signup-bonus-micros', 'abc')
    expect([takePromptHandoff('u1', 'images'), takeScenePick('u1'), takeSignupBonus()]).toEqual([
      null,
      null,
      null,
    ])
    expect(sessionStorage.length).toBe(0)
  })

  it('hands over a scene pick and a bonus above 0', () => {
    setScenePick('u1', { presetId: 'p1', kind: 'command' })
    expect(takeScenePick('u1')).toEqual({ presetId: 'p1', kind: 'command' })
    storeSignupBonus(0)
    expect(takeSignupBonus()).toBeNull()
    storeSignupBonus(5_000_000)
    expect(takeSignupBonus()).toBe(5_000_000)
  })

  it('reopens the drawer only when the module was opened there', () => {
    for (const origin of ['drawer', 'chat'] as const) {
      setChatModuleOrigin(origin)
      markReturnToDrawer()
      expect(takeReturnToDrawer()).toBe(origin === 'drawer')
      expect(sessionStorage.length).toBe(0)
    }
  })
})

describe('detectSessionExpiry', () => {
  it('says so once, in a tab that had a user', () => {
    markSessionExpired()
    expect(detectSessionExpiry()).toBeNull()

    vi.advanceTimersByTime(1)
    markSessionSeen(true)
    markSessionExpired()
    expect(detectSessionExpiry()).toBe('expired')
    markSessionSeen(true)
    expect(detectSessionExpiry()).toBeNull()
  })

  it('keeps quiet after a sign-out, after half a minute and about marks from the future', () => {
    markSessionSeen(true)
    markLogoutIntent()
    markSessionExpired()
    vi.advanceTimersByTime(10_000)
    expect(detectSessionExpiry()).toBeNull()

    for (const mark of [Date.now() - 30_000, Date.now() + 1000, 'abc']) {
      localStorage.removeItem('qc.vnext.logoutIntent')
      localStorage.setItem('qc.vnext.sessionExpired', String(mark))
      markSessionSeen(true)
      expect(detectSessionExpiry()).toBeNull()
    }
  })
})

it.each([
  ['signs out', [markLogoutIntent], null, 'u1'],
  ['runs out of their session', [markSessionExpired], null, null],
  ['signs out and in again before the session runs out', [markLogoutIntent, markSessionExpired], null, null],
  ['signs out after the clock was set back', [setClockBack, markLogoutIntent], null, 'u1'],
  ['is followed by another', [markSessionExpired], 'u2', 'u1'],
  ['comes back', [markSessionExpired], 'u1', null],
])('tells whose words a tab must forget when its user %s', (_, events, next, left) => {
  expect(noteTabUser('u1')).toBeNull()
  for (const happen of events) {
    // The tab may have slept, or been unloaded, for long.
    vi.advanceTimersByTime(3_600_000)
    happen()
  }
  expect(noteTabUser(next)).toBe(left)
})

it('teen mode tells of a change only when it was stored', () => {
  const heard = vi.fn()
  addEventListener(TEEN_MODE_CHANGE_EVENT, heard)
  setTeenMode('u1', true)
  expect([isTeenMode('u1'), isTeenMode('u2'), isTeenMode(null)]).toEqual([true, false, false])

  vi.spyOn(Storage.prototype, 'removeItem').mockImplementation(() => {
    throw new Error('denied')
  })
  setTeenMode('u1', false)
  expect(isTeenMode('u1')).toBe(true)
  expect(heard).toHaveBeenCalledTimes(1)
})
