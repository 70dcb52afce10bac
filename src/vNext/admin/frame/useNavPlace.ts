import { type RefObject, useLayoutEffect } from 'react'

/** Brings the row of the present page into sight, unless it was pressed there. */
export function useNavPlace(column: RefObject<HTMLElement | null>, active: string): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: another page lights another row.
  useLayoutEffect(() => {
    const row = column.current?.querySelector<HTMLElement>('nav [aria-current]')
    if (row && row !== document.activeElement) row.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
  }, [column, active])
}
