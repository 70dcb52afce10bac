import { useEffect, useState } from 'react'
import { whenIdle } from '../device/timing'

const AT_ONCE = 100

/**
 * A list of hundreds comes portion by portion while the browser has nothing better to do, and the rest of it when
 * somebody turns to the control.
 */
export function useOptionsInTurn<Option>(options: readonly Option[]) {
  const [count, setCount] = useState(AT_ONCE)
  const isWhole = count >= options.length
  useEffect(() => (isWhole ? undefined : whenIdle(() => setCount(count + AT_ONCE))), [isWhole, count])
  const completeList = () => setCount(Number.POSITIVE_INFINITY)
  return { offered: isWhole ? options : options.slice(0, count), completeList }
}
