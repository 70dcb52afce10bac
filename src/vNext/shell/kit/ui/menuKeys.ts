import type { KeyboardEvent } from 'react'

export function menuRows(menu: Element | null): HTMLButtonElement[] {
  return [...(menu?.querySelectorAll<HTMLButtonElement>('button:not(:disabled)') ?? [])]
}

/** The arrow keys go round the rows of a menu, Home and End to its ends. */
export function moveInMenu(event: KeyboardEvent, menu: Element | null): void {
  const rows = menuRows(menu)
  const index = rows.findIndex(row => row.matches(':focus'))
  const target = {
    ArrowDown: rows[(index + 1) % rows.length],
    ArrowUp: rows.at(index > 0 ? index - 1 : -1),
    Home: rows[0],
    End: rows.at(-1),
  }[event.key]
  if (!target) return
  event.preventDefault()
  target.focus()
}
