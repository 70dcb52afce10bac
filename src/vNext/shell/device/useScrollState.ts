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

  // Each render may have brought other content.
  useEffect(measure)
  useEffect(() => {
    const box = ref.current
    if (!box || !globalThis.ResizeObserver) return
    const observer = new ResizeObserver(measure)
    observer.observe(box)
    if (box.firstElementChild) observer.observe(box.firstElementChild)
    return () => observer.disconnect()
  }, [measure])

  const className = ['qc-table-wrap', state.isClipped && 'is-clipped', state.isAtEnd && 'is-atend']
    .filter(Boolean)
    .join(' ')
  return { ref, className, scrollProps: { onScroll: measure } }
}
