import { useEffect, useRef, useState } from 'react'

/** A state that passes by itself; starting it again begins its time anew. */
export function useBriefly(
  durationMs: number,
): readonly [isOn: boolean, start: () => void, stop: () => void] {
  const [isOn, setIsOn] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])

  const stop = () => {
    clearTimeout(timer.current)
    setIsOn(false)
  }
  const start = () => {
    clearTimeout(timer.current)
    setIsOn(true)
    timer.current = setTimeout(() => setIsOn(false), durationMs)
  }
  return [isOn, start, stop]
}
