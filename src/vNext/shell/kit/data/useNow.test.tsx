// @vitest-environment jsdom
import { afterEach, expect, it, vi } from 'vitest'
import { openTestPart } from '../../../testing/openTestPart'
import { useNow } from './useNow'

/**
 * Drives `useNow` with a faked clock and reads the seconds on the screen while it stands still,
 * ticks, and is woken by a return to the page.
 */
const SECOND = 1000

function Clock({ everyMs }: { readonly everyMs: number | null }) {
  return <output>{useNow(everyMs) / SECOND}</output>
}

afterEach(() => vi.useRealTimers())

it('goes on by itself and when somebody comes back, and does not start with the time at which it stood still', async () => {
  vi.useFakeTimers({ now: 0, toFake: ['Date', 'setInterval', 'clearInterval'] })
  const page = await openTestPart(<Clock everyMs={null} />)
  await page.perform(() => vi.advanceTimersByTime(5 * SECOND))
  expect(page.text()).toBe('0')
  await page.show(<Clock everyMs={10 * SECOND} />)
  // The change from null reads the clock at once; without that, 0 would stay until the first tick
  // ten seconds later.
  expect(page.text()).toBe('5')
  await page.perform(() => vi.advanceTimersByTime(10 * SECOND))
  expect(page.text()).toBe('15')
  // Hidden pages are not told the time.
  vi.setSystemTime(60 * SECOND)
  await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  expect(page.text()).toBe('60')
})
