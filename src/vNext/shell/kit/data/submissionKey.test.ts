// @vitest-environment jsdom
import { afterEach, expect, it, vi } from 'vitest'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('asks under the same key when the phone has ended the app meanwhile, for a day', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  vi.resetModules()
  const { createSubmissionKey } = await import('./submissionKey')
  const keyAfterStart = (payload: string) => {
    sessionStorage.clear()
    return createSubmissionKey('order.u1', 'video').keyFor(payload)
  }
  const key = keyAfterStart('cat')
  vi.advanceTimersByTime(86_400_000)
  expect(keyAfterStart('cat')).toBe(key)
  vi.advanceTimersByTime(1)
  expect(keyAfterStart('cat')).not.toBe(key)
})
