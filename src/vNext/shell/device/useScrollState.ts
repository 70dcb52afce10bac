import { useCallback, useEffect, useRef, useState } from 'react'

interface SideScroll {
  readonly isClipped: boolean
  readonly isAtEnd: boolean
}

// Zoomed pages measure in fractions of a pixel.
const TOLERANCE_PX = 1

/** Tells the style sheet whether a box hides something on its right side: the edge there fades out. */
export function useScrollState<Box extends HTMLElement>() {
  const ref = useRef<Box>(null)
  const [state, setState] = useState<SideScroll>({ isClipped: false, isAtEnd: false })

  const measure = useCallback(() => {
    const box = ref.current
    if (!box) return
    const hidden = box.scrollWidth - box.clientWidth
    const isClipped = hidden > TOLERANCE_PX
    const isAtEnd = isClipped && box.scrollLeft >= hidden - TOLERANCE_PX
    setState(last =>
      last.isClipped === isClipped && last.isAtEnd === isAtEnd ? last : { isClipped, isAtEnd },
    )
  }, [])

  // It reports once the page is laid out: measuring right after a render would lay it out twice.
  const [observer] = useState(() => globalThis.ResizeObserver && new ResizeObserver(measure))
  // Each render may have brought other content.
  useEffect(() => {
    const box = ref.current
    if (!box || !observer) return measure()
    for (const element of [box, ...box.children]) observer.observe(element)
  })
  useEffect(() => () => observer?.disconnect(), [observer])

  const className = ['qc-table-wrap', state.isClipped && 'is-clipped', state.isAtEnd && 'is-atend']
    .filter(Boolean)
    .join(' ')
  return { ref, className, scrollProps: { onScroll: measure } }
}
