import { useSyncExternalStore } from 'react'
import { startOfLocalDay } from '../../shell/kit/format'

const today = () => startOfLocalDay(Date.now())

/** The first moment of this day; a page that is open at midnight learns of the new one. */
export const useToday = (): number => useSyncExternalStore(watchClock, today)

// Looks again and again: one timer until midnight would come late on a device that slept.
function watchClock(onChange: () => void): () => void {
  const timer = setInterval(onChange, 60_000)
  document.addEventListener('visibilitychange', onChange)
  return () => {
    clearInterval(timer)
    document.removeEventListener('visibilitychange', onChange)
  }
}
