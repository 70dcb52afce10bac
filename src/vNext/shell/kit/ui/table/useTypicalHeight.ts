import { type RefObject, useEffect, useState } from 'react'

/**
 * How high a row of a long list is, in pixels: a guess until the first rows are there. A bad one lets the scrollbar
 * jump.
 */
export function useTypicalHeight(list: RefObject<Element | null>, guess: number, isLong: boolean): number {
  const [height, setHeight] = useState(guess)
  useEffect(() => {
    if (!isLong || typeof IntersectionObserver !== 'function') return
    // It measures with the next frame, where reading the heights now would lay the page out once more.
    const sight = new IntersectionObserver(lots => {
      sight.disconnect()
      const heights = lots.map(({ boundingClientRect }) => boundingClientRect.height)
      const rowCount = lots.reduce((count, { target }) => count + rowsOf(target).length, 0)
      if (rowCount > 0) setHeight(heights.reduce((sum, height) => sum + height) / rowCount)
    })
    for (const lot of list.current?.children ?? []) {
      if (rowsOf(lot).length > 0) sight.observe(lot)
    }
    return () => sight.disconnect()
  }, [list, isLong])
  return height
}

const rowsOf = (lot: Element) => lot.querySelectorAll('[data-row]')
