import { afterEach, expect, it, vi } from 'vitest'
import { noteServerTime, onDeviceClock, serverNow } from './serverClock'

const HOUR = 3_600_000

afterEach(() => vi.useRealTimers())

it('follows the backend where this device is hours off, and not an answer that came late', () => {
  vi.useFakeTimers({ now: Date.parse('2027-01-02T20:00:00Z') })
  noteServerTime('2027-01-02T12:00:00Z', Date.now() - HOUR)
  expect(serverNow()).toBe(Date.now())
  noteServerTime('2027-01-02T12:00:00Z', Date.now())
  expect(serverNow()).toBe(Date.parse('2027-01-02T12:00:00Z'))
  expect(onDeviceClock('2027-01-02T11:00:00Z')).toBe(Date.now() - HOUR)
  noteServerTime('2027-01-02T19:59:58Z', Date.now())
  expect(serverNow()).toBe(Date.now())
})
