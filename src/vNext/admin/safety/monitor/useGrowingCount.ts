import { startTransition, useEffect, useState } from 'react'

/**
 * How many of a long list's entries to draw: a portion at once, and the others after it while the page already
 * answers. In the end all are there, for whoever searches the page.
 */
export function useGrowingCount(total: number, portion: number): number {
  const [count, setCount] = useState(portion)
  useEffect(() => {
    if (count >= total) return
    const timer = setTimeout(() => startTransition(() => setCount(count + portion)))
    return () => clearTimeout(timer)
  }, [count, total, portion])
  return count
}
