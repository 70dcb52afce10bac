import { type RefObject, useEffect, useRef, useState } from 'react'

/** What is in sight below the head of the page on a phone. */
const FIRST_COUNT = 2
/** What a slow phone can draw within a frame. */
const STEP = 1
/** How far ahead of the reader the list is drawn. */
const MARGIN_PX = 1200

/**
 * How much of a long list of heavy things is drawn: a screenful at once, then a little more with each frame
 * until its end is well out of sight. Another `subject`, such as a filter, begins anew. The ref belongs on an
 * element right behind the list.
 */
export function useDrawnCount<End extends HTMLElement>(
  total: number,
  subject: unknown,
): { readonly count: number; readonly end: RefObject<End | null> } {
  const end = useRef<End>(null)
  const [drawn, setDrawn] = useState({ subject, count: FIRST_COUNT })
  if (drawn.subject !== subject) setDrawn({ subject, count: FIRST_COUNT })
  const canTell = typeof IntersectionObserver === 'function'
  const count = canTell ? Math.min(drawn.count, total) : total

  useEffect(() => {
    const element = end.current
    if (!element || count >= total) return
    let frame = 0
    const drawMore = () => setDrawn(drawn => ({ ...drawn, count: count + STEP }))
    const observer = new IntersectionObserver(
      entries => {
        cancelAnimationFrame(frame)
        if (entries.at(-1)?.isIntersecting) frame = requestAnimationFrame(drawMore)
      },
      { root: element.closest('.qc-page-scroll'), rootMargin: `${MARGIN_PX}px 0px` },
    )
    observer.observe(element)
    return () => {
      observer.disconnect()
      cancelAnimationFrame(frame)
    }
  }, [count, total])

  return { count, end }
}
