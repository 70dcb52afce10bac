import { useEffect, useState } from 'react'

/** The present time, read anew every minute: enough for labels of hours and minutes. */
export function useMinuteClock(): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 60_000)
    return () => clearInterval(timer)
  }, [])
  return now
}
