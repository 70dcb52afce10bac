import { type RefObject, useLayoutEffect } from 'react'

/**
 * Keeps the columns of a long table where they are: only the rows in sight exist, and each lot of them would
 * lay the columns out anew. A column may grow for a longer value; it does not shrink back.
 */
export function useSteadyColumns(table: RefObject<HTMLTableElement | null>, isLong: boolean): void {
  useLayoutEffect(() => {
    const element = table.current
    const cells = [...(element?.tHead?.rows[0]?.cells ?? [])]
    if (!isLong || !element || typeof ResizeObserver !== 'function') return

    let room = 0
    const hold = () => {
      const newRoom = element.parentElement?.clientWidth ?? 0
      if (newRoom !== room) release()
      room = newRoom
      const widths = cells.map(cell => Math.max(cell.offsetWidth, Number.parseFloat(cell.style.width) || 0))
      for (const [index, cell] of cells.entries()) cell.style.width = `${widths[index]}px`
    }
    const release = () => {
      for (const cell of cells) cell.style.width = ''
    }
    const observer = new ResizeObserver(hold)
    for (const cell of cells) observer.observe(cell)
    return () => {
      observer.disconnect()
      release()
    }
  }, [table, isLong])
}
