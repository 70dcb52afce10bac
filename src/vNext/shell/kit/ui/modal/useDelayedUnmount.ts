/*
 * Reports a surface as mounted for delayMs after open turns false, and as closing during that
 * time.
 */
import { useEffect, useState } from 'react'

/** Keeps a surface on screen for its closing animation. */
export function useDelayedUnmount(open: boolean, delayMs: number): { mounted: boolean; closing: boolean } {
  const [isKept, setIsKept] = useState(open)
  // Set while rendering, so a later close already finds it kept.
  if (open && !isKept) setIsKept(true)

  useEffect(() => {
    if (open) return
    const timer = setTimeout(() => setIsKept(false), delayMs)
    // Opening again in time cancels the removal.
    return () => clearTimeout(timer)
  }, [open, delayMs])

  const mounted = open || isKept
  return { mounted, closing: mounted && !open }
}
