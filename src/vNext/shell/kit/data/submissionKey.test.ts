// @vitest-environment jsdom
import { afterEach, expect, it, vi } from 'vitest'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('asks under the same key when the phone has ended the app meanwhile, for a day', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  // Modules are evaluated afresh by the import below, so whatever they decide while loading is
  // decided with the stub in place.
  vi.resetModules()
  const { createSubmissionKey } = await import('./submissionKey')
  const keyAfterStart = (payload: string) => {
    sessionStorage.clear()
    return createSubmissionKey('order.u1', 'video').keyFor(payload)
  }
  const key = keyAfterStart('cat')
  vi.advanceTimersByTime(86_400_000)
  expect(keyAfterStart('cat')).toBe(key)
  // Asking again does not renew the order's time. At exactly 86,400,000 ms the age still passes
  // the `<=` check; one millisecond later it is dropped.
  vi.advanceTimersByTime(1)
  expect(keyAfterStart('cat')).not.toBe(key)
})

it('knows each text again until it has its own answer, whatever was sent in between', async () => {
  const { createSubmissionKey } = await import('./submissionKey')
  const order = createSubmissionKey('order.u2', 'video')
  const cat = order.keyFor('cat')
  expect(order.keyFor('dog')).not.toBe(cat)
  // The last text sent was 'dog', so forgetting it leaves no last one, though 'cat' keeps its
  // place and its key.
  order.forget('dog')
  expect(order.unanswered()).toBeNull()
  expect(order.keyFor('cat')).toBe(cat)
  // The page was left, and the next one hears of the answer.
  createSubmissionKey('order.u2', 'video').forget('cat')
  expect(order.keyFor('cat')).not.toBe(cat)
})
