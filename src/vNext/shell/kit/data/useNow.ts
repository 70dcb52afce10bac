import { useLayoutEffect, useState } from 'react'
import { onServerClock } from '../../../core/serverClock'
import { useReturn } from './useReturn'

/**
 * The present time, read anew every so often and whenever somebody comes back to the page; with null it stands still.
 * `clock` is another one than the device's (`serverNow`), or a coarser one, and always the same function: the screen
 * is drawn anew only when it tells something else.
 */
export function useNow(everyMs: number | null, clock: () => number = Date.now): number {
  const [now, setNow] = useState(clock)
  useReturn(() => everyMs !== null && setNow(clock()))
  useLayoutEffect(() => {
    if (everyMs === null) return
    const read = () => setNow(clock())
    read()
    const timer = setInterval(read, everyMs)
    const forget = onServerClock(read)
    return () => {
      clearInterval(timer)
      forget()
    }
  }, [everyMs, clock])
  return now
}
