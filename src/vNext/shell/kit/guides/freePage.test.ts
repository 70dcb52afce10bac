// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { beginBusy, endBusy } from '../../../core/flags/busy'
import { whenPageIsFree } from './freePage'
import { markOnboardingDone } from './marks'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('waits for a tour that is about to open, and for the dialog after it', () => {
  location.hash = '#/chat'
  const tell = vi.fn()
  whenPageIsFree('newcomer', tell)
  vi.advanceTimersByTime(5000)
  beginBusy()
  markOnboardingDone('newcomer')
  vi.advanceTimersByTime(5000)
  endBusy()
  vi.advanceTimersByTime(1000)
  beginBusy()
  vi.advanceTimersByTime(5000)
  expect(tell).not.toHaveBeenCalled()
  endBusy()
  vi.advanceTimersByTime(3000)
  expect(tell).toHaveBeenCalledOnce()
})
