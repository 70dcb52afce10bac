import { useLayoutEffect, useRef, useState } from 'react'

/** The inner width of the element that bears the ref, in whole pixels; null until it has been measured. */
export function useElementWidth<Measured extends HTMLElement>() {
  const ref = useRef<Measured>(null)
  const [width, setWidth] = useState<number | null>(null)
  useLayoutEffect(() => {
    const element = ref.current
    if (!element) return
    const measure = () => setWidth(element.clientWidth)
    measure()
    if (typeof ResizeObserver !== 'function') return
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  return { ref, width }
}
