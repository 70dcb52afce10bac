// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import {
  canShowTipNow,
  completeCoachSection,
  dismissFeatureSpotlight,
  isCoachPending,
  isFeatureSpotlightActive,
  isOnboardingDone,
  markOnboardingDone,
  recordTipShown,
  repairOnboardingMark,
  requestOnboardingReplay,
  SPOTLIGHT_CHANGE_EVENT,
  seedCoachMarks,
  setTipsMuted,
  startTipsClock,
  takeOnboardingReplay,
  takeOnboardingReturn,
  tipBelowLimit,
} from './marks'

const HOUR = 3_600_000
const DAY = 24 * HOUR
const now = Date.parse('2026-09-10T00:00:00Z')

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})
afterEach(() => vi.restoreAllMocks())

describe('welcome tour', () => {
  it('runs again for users who finished it before there were coach marks', () => {
    markOnboardingDone('u1')
    repairOnboardingMark('u1')
    expect(isOnboardingDone('u1')).toBe(false)
    markOnboardingDone('u1')
    seedCoachMarks('u1')
    repairOnboardingMark('u1')
    expect(isOnboardingDone('u1')).toBe(true)
  })

  it('never opens where storage does not work', () => {
    vi.spyOn(Storage.prototype, 'getItem').mockImplementation(() => {
      throw new Error('refused')
    })
    expect(isOnboardingDone('u1')).toBe(true)
  })

  it('is replayed once, and leads back only within the application', () => {
    requestOnboardingReplay('/me')
    expect([takeOnboardingReplay(), takeOnboardingReturn()]).toEqual([true, '/me'])
    expect([takeOnboardingReplay(), takeOnboardingReturn()]).toEqual([false, null])
    requestOnboardingReplay('https://example.com')
    expect(takeOnboardingReturn()).toBeNull()
  })
})

it('seeds only the sections that have not run', () => {
  completeCoachSection('u1', 'home')
  seedCoachMarks('u1')
  expect([isCoachPending('u1', 'home'), isCoachPending('u1', 'me')]).toEqual([false, true])
})

it('spaces the tips out and ends them two weeks after the tour', () => {
  seedCoachMarks('u1')
  expect(canShowTipNow('u1', now)).toBe(false)
  markOnboardingDone('u1', now)
  startTipsClock('u1', now)
  const isDueAfter = (wait: number) => canShowTipNow('u1', now + wait)
  expect([5 * HOUR, 6 * HOUR, 14 * DAY, 14 * DAY + 1].map(isDueAfter)).toEqual([false, true, true, false])

  recordTipShown('u1', 'token', now + 6 * HOUR)
  expect([11 * HOUR, 12 * HOUR].map(isDueAfter)).toEqual([false, true])
  expect(tipBelowLimit('u1', 'token')).toBe(true)
  recordTipShown('u1', 'token', now + 12 * HOUR)
  expect(tipBelowLimit('u1', 'token')).toBe(false)

  setTipsMuted('u1', true)
  expect(isDueAfter(2 * DAY)).toBe(false)
})

it('shows what is new for two weeks or until it was opened', () => {
  const isLit = (time: number, user: string | null = 'u1') => isFeatureSpotlightActive('memory', user, time)
  expect([isLit(now), isLit(now + 14 * DAY - 1), isLit(now + 14 * DAY)]).toEqual([true, true, false])
  expect(isLit(now, null)).toBe(false)

  const onChange = vi.fn()
  addEventListener(SPOTLIGHT_CHANGE_EVENT, event => onChange((event as CustomEvent).detail), { once: true })
  expect(isLit(now, 'u2')).toBe(true)
  dismissFeatureSpotlight('memory', 'u2', now + 1)
  expect(isLit(now + 2, 'u2')).toBe(false)
  expect(onChange).toHaveBeenCalledWith({ feature: 'memory' })
})
