import { useCallback, useState } from 'react'
import { useNow } from '../../shell/kit/data/useNow'

const TICK_MS = 500

/** Goes on when the device sleeps, as the clock does, and when the clock is set back, as the page's own time does. */
const steadyTime = () => Math.max(Date.now(), performance.timeOrigin + performance.now())

/** Seconds until a deadline, and the way to set one. It stays right when a phone wakes up. */
export function useCountdown(): readonly [secondsLeft: number, start: (seconds: number) => void] {
  const [run, setRun] = useState({ seconds: 0, deadline: 0 })
  const [isRunning, setIsRunning] = useState(false)
  const now = useNow(isRunning ? TICK_MS : null, steadyTime)
  // The clock may not have been read since the start.
  const secondsLeft = Math.min(run.seconds, Math.max(0, Math.ceil((run.deadline - now) / 1000)))
  if (isRunning && secondsLeft === 0) setIsRunning(false)

  const start = useCallback((seconds: number) => {
    const wanted = Math.max(0, seconds)
    setRun({ seconds: wanted, deadline: steadyTime() + wanted * 1000 })
    setIsRunning(wanted > 0)
  }, [])
  return [secondsLeft, start]
}
