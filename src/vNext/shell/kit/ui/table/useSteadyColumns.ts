import { type RefObject, useLayoutEffect } from 'react'
import { whenIdle } from '../../device/timing'
import { makeRoom } from './columnRoom'

/**
 * Holds the columns of a long table at the widths that its first rows give them. Only the rows in sight exist,
 * and for every lot that comes the browser would measure and lay out all of them anew. A column still grows
 * for a longer value; it does not shrink back.
 */
export function useSteadyColumns(table: RefObject<HTMLTableElement | null>, isLong: boolean): void {
  useLayoutEffect(() => {
    const element = table.current
    if (!isLong || !element || typeof ResizeObserver !== 'function') return
    return holdColumns(element)
  }, [table, isLong])
}

function holdColumns(table: HTMLTableElement): () => void {
  const heads = () => [...(table.tHead?.rows[0]?.cells ?? [])]
  const measure = () => heads().map(head => head.getBoundingClientRect().width)
  const release = () => {
    table.style.tableLayout = ''
    for (const head of heads()) head.style.width = ''
  }
  const fix = (widths: readonly number[]) => {
    for (const [index, head] of heads().entries()) head.style.width = `${widths[index]}px`
    table.style.tableLayout = 'fixed'
  }

  /** The least width of each column, known once a value did not fit. */
  let needs: readonly number[] | null = null
  const hold = () => {
    release()
    needs = null
    fix(measure())
  }
  const measureNeeds = () => {
    release()
    table.style.width = 'min-content'
    const least = measure()
    table.style.width = ''
    return least
  }
  const fit = (section: HTMLTableSectionElement) => {
    const wanted = wantedWidths(section)
    if (wanted.size === 0) return
    const widths = measure()
    needs = (needs ?? measureNeeds()).map((need, index) => Math.max(need, wanted.get(index) ?? 0))
    fix(makeRoom(widths, needs))
  }

  /** Sections with other cells than before. Measuring them waits until nobody scrolls any more. */
  const changed = new Set<HTMLTableSectionElement>()
  let stopWaiting = () => {}
  const fitNext = () => {
    for (const section of changed) {
      changed.delete(section)
      // Rows that have been put away meanwhile have no widths.
      if (!section.isConnected) continue
      fit(section)
      return waitForNext()
    }
  }
  const waitForNext = () => {
    stopWaiting()
    if (changed.size > 0) stopWaiting = whenIdle(fitNext)
  }

  const box = table.parentElement
  let room: number | undefined
  // It also reports once at the beginning, when the frame has laid out the table anyway.
  const resizes = new ResizeObserver(() => {
    if (box?.clientWidth === room) return
    room = box?.clientWidth
    hold()
  })
  if (box) resizes.observe(box)

  const changes = new MutationObserver(records => {
    if (records.some(({ target }) => target === table.tHead?.rows[0])) return hold()
    for (const { target } of records) {
      const section = sectionOf(target)
      if (section) changed.add(section)
    }
    waitForNext()
  })
  changes.observe(table, { childList: true, characterData: true, subtree: true })
  return () => {
    resizes.disconnect()
    changes.disconnect()
    stopWaiting()
    release()
  }
}

const sectionOf = (node: Node): HTMLTableSectionElement | null =>
  (node instanceof Element ? node : node.parentElement)?.closest('thead, tbody') ?? null

/** Of the columns in which something does not fit, by their places. */
function wantedWidths({ rows }: HTMLTableSectionElement): ReadonlyMap<number, number> {
  const wanted = new Map<number, number>()
  const paddings = new Map<number, number>()
  for (const cell of [...rows].flatMap(({ cells }) => [...cells])) {
    if (cell.colSpan > 1 || cell.className === 'qc-row-words') continue
    const { cellIndex: place, clientWidth, scrollWidth } = cell
    const padding = paddings.get(place) ?? Number.parseFloat(getComputedStyle(cell).paddingRight)
    paddings.set(place, padding)
    // What reaches into the padding alone is not yet an overflow for the browser.
    const reach = rightEdge(cell.lastChild) - cell.getBoundingClientRect().left
    const width = Math.max(reach, scrollWidth > clientWidth ? scrollWidth : 0) + padding
    // A field that one writes in may lie over the columns beside it.
    if (width < clientWidth + 1 || cell.querySelector('input, textarea')) continue
    wanted.set(place, Math.max(width, wanted.get(place) ?? 0))
  }
  return wanted
}

function rightEdge(content: Node | null): number {
  if (content instanceof Element) return content.getBoundingClientRect().right + shortened(content)
  if (!content) return 0
  const range = document.createRange()
  range.selectNode(content)
  return range.getBoundingClientRect().right
}

/** What is left out of a text that ends in "…" although its own limit leaves room for it. */
function shortened(text: Element): number {
  const { clientWidth, scrollWidth } = text
  if (scrollWidth <= clientWidth) return 0
  const limit = Number.parseFloat(getComputedStyle(text).maxWidth) || 0
  // The browser tells whole pixels; a part of one too little still costs a letter.
  return Math.max(0, Math.min(scrollWidth + 1, limit) - clientWidth)
}
