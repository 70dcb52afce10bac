import { useLayoutEffect, useRef, useState } from 'react'

/**
 * Takes a hand-off when the screen opens, exactly once, although React may render or mount it twice.
 * Undefined until it was taken, which is before the first paint; then whatever `take` answered.
 */
export function useTakeOnce<T>(take: () => T): T | undefined {
  const [taken, setTaken] = useState<{ value: T }>()
  const firstTake = useRef<(() => T) | null>(take)

  useLayoutEffect(() => {
    const takeNow = firstTake.current
    firstTake.current = null
    if (takeNow) setTaken({ value: takeNow() })
  }, [])

  return taken?.value
}
