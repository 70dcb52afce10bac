import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'

interface SideScroll {
  readonly isClipped: boolean
  readonly isAtEnd: boolean
}

// Zoomed pages measure in fractions of a pixel.
const TOLERANCE_PX = 1

/**
 * Whether a box hides something on its right side: the edge there fades out. While it is unfolded, the answer of
 * before stays.
 */
export function useScrollState<Box extends HTMLElement>(isUnfolded = false) {
  const ref = useRef<Box>(null)
  const mayMeasure = useRef(true)
  const [state, setState] = useState<SideScroll>({ isClipped: false, isAtEnd: false })

  const measure = useCallback(() => {
    const box = ref.current
    if (!box || !mayMeasure.current) return
    const hidden = box.scrollWidth - box.clientWidth
    const isClipped = hidden > TOLERANCE_PX
    const isAtEnd = isClipped && box.scrollLeft >= hidden - TOLERANCE_PX
    setState(last =>
      last.isClipped === isClipped && last.isAtEnd === isAtEnd ? last : { isClipped, isAtEnd },
    )
  }, [])

  // It reports once the page is laid out: measuring right after a render would lay it out twice.
  const [observer] = useState(() => globalThis.ResizeObserver && new ResizeObserver(measure))
  useLayoutEffect(() => {
    const box = ref.current
    if (!isUnfolded || !box) return
    mayMeasure.current = false
    return () => {
      mayMeasure.current = true
      // Observed anew below, it reports also when its size is the same as before.
      observer?.unobserve(box)
    }
  }, [isUnfolded, observer])
  // Each render may have brought other content.
  useEffect(() => {
    const box = ref.current
    if (!box || !observer) return measure()
    for (const element of [box, ...box.children]) observer.observe(element)
  })
  useEffect(() => () => observer?.disconnect(), [observer])

  return { ref, ...state, onScroll: measure }
}
