import { useCallback, useState } from 'react'

/** The size of the element that gets the ref, in whole pixels; the initial one until it has been measured. */
export function useElementSize(initialWidth: number, initialHeight: number) {
  const [size, setSize] = useState({ width: initialWidth, height: initialHeight })
  const ref = useCallback((element: Element | null) => {
    if (!element) return
    const measure = () => {
      const box = element.getBoundingClientRect()
      const [width, height] = [Math.round(box.width), Math.round(box.height)]
      if (width === 0 || height === 0) return
      setSize(held => (held.width === width && held.height === height ? held : { width, height }))
    }
    measure()
    if (typeof ResizeObserver !== 'function') return
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  return [ref, size.width, size.height] as const
}
