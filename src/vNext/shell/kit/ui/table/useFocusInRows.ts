import { type FocusEvent, type RefObject, useEffect, useRef } from 'react'

/** So long after the last change a row that is gone may still appear in another lot. */
const PATIENCE_MS = 100
const CONTROLS = 'a, button, input, select, textarea'

/** Where the focus was, to find it again among other elements. */
interface Held {
  readonly control: HTMLElement
  readonly rowId: string | undefined
  /** Its place among the controls of its row; -1 for the row itself. */
  readonly controlPlace: number
  /** The lot that its row stood in, and the place there. */
  readonly lot: Element | null
  readonly rowPlace: number
}

/**
 * Keeps the focus in a list whose rows are drawn anew, locked or taken away: it stays with its control, or goes to
 * the row that takes the place of its own. Answers the handlers for the element that holds the rows.
 */
export function useFocusInRows(list: RefObject<HTMLElement | null>) {
  const stop = useRef(() => {})
  useEffect(() => () => stop.current(), [])

  return {
    onFocus: ({ target }: FocusEvent<HTMLElement>) => {
      stop.current()
      const held = heldAt(target)
      if (held && list.current) stop.current = watchRows(list.current, held)
    },
    onBlur: ({ target }: FocusEvent<HTMLElement>) => {
      // What is locked loses the focus without the user having gone on, and so does a window left for another.
      if (!target.matches(':disabled') && document.activeElement !== target) stop.current()
    },
  }
}

const controlsOf = (row: Element) => [...row.querySelectorAll<HTMLElement>(CONTROLS)]

function heldAt(control: HTMLElement): Held | null {
  const row = control.closest<HTMLElement>('[data-row]')
  if (!row) return null
  const lot = row.parentElement
  return {
    control,
    rowId: row.dataset.row,
    controlPlace: controlsOf(row).indexOf(control),
    lot,
    rowPlace: [...(lot?.children ?? [])].indexOf(row),
  }
}

/** Only while the focus is in a row: nothing else of a long list has to be watched. */
function watchRows(list: HTMLElement, held: Held): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const isLost = () => document.activeElement === document.body
  const settle = () => {
    if (!isLost()) return
    if (held.control.isConnected) return held.control.focus({ preventScroll: true })
    const row = rowsOf(list).find(({ dataset }) => dataset.row === held.rowId)
    if (row) return focusAgain(row, held)
    clearTimeout(timer)
    timer = setTimeout(() => {
      if (isLost()) focusRow(successorOf(held, list))
    }, PATIENCE_MS)
  }
  const changes = new MutationObserver(settle)
  changes.observe(list, { subtree: true, childList: true, attributeFilter: ['disabled'] })
  return () => {
    changes.disconnect()
    clearTimeout(timer)
  }
}

const rowsOf = (list: Element) => [...list.querySelectorAll<HTMLElement>('[data-row]')]

/** The same control, or the row: a key that is still down must not press the neighbour of what is gone. */
function focusAgain(row: HTMLElement, { control, controlPlace }: Held): void {
  const twin = controlsOf(row)[controlPlace]
  if (twin?.tagName === control.tagName && twin.textContent === control.textContent) {
    twin.focus({ preventScroll: true })
  } else focusRow(row)
}

/** What has moved up, or else the row before. */
function successorOf({ lot, rowPlace }: Held, list: HTMLElement): HTMLElement {
  const rows = rowsOf(list)
  return (
    rows.find(row => row === lot?.children[rowPlace]) ??
    rows.findLast(row => row.parentElement === lot) ??
    rows.at(-1) ??
    list
  )
}

function focusRow(row: HTMLElement): void {
  // No stop for the Tab key: it goes on to the first control in the row.
  row.tabIndex = -1
  row.focus({ preventScroll: true })
}
