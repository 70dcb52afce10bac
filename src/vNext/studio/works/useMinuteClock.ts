import { useEffect, useState } from 'react'
import { onServerClock, serverNow } from '../../core/serverClock'

/** The backend's present time, read anew every minute: enough for labels of hours and minutes. */
export function useMinuteClock(): number {
  const [now, setNow] = useState(serverNow)
  useEffect(() => {
    const read = () => setNow(serverNow())
    const timer = setInterval(read, 60_000)
    const forget = onServerClock(read)
    return () => {
      clearInterval(timer)
      forget()
    }
  }, [])
  return now
}
