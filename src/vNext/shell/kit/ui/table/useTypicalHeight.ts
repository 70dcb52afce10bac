import { type RefObject, useEffect, useState } from 'react'

/**
 * How high a row of a list is, in pixels: a guess until the first rows are there. A bad one lets the scrollbar jump.
 * It is measured anew for another arrangement of the rows; a short list, which has no use for it, says false.
 */
export function useTypicalHeight(
  list: RefObject<Element | null>,
  guess: number,
  arrangement: unknown,
): number {
  const [height, setHeight] = useState(guess)
  useEffect(() => {
    if (arrangement === false || typeof IntersectionObserver !== 'function') return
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
  }, [list, arrangement])
  return height
}

const rowsOf = (lot: Element) => lot.querySelectorAll('[data-row]')
