import { useCallback, useEffect, useState } from 'react'

const TICK_MS = 500

/** Seconds until a deadline, and the way to set one. It stays right when a phone wakes up. */
export function useCountdown(): readonly [secondsLeft: number, start: (seconds: number) => void] {
  const [deadline, setDeadline] = useState(0)
  const [now, setNow] = useState(() => Date.now())
  const secondsLeft = Math.max(0, Math.ceil((deadline - now) / 1000))
  const isRunning = secondsLeft > 0

  const start = useCallback((seconds: number) => {
    const startedAt = Date.now()
    setNow(startedAt)
    setDeadline(startedAt + Math.max(0, seconds) * 1000)
  }, [])

  useEffect(() => {
    if (!isRunning) return
    const tick = () => setNow(Date.now())
    const timer = setInterval(tick, TICK_MS)
    document.addEventListener('visibilitychange', tick)
    return () => {
      clearInterval(timer)
      document.removeEventListener('visibilitychange', tick)
    }
  }, [isRunning])

  return [secondsLeft, start]
}
