import { type RefObject, useLayoutEffect } from 'react'

/** How the last page left the navigation: each page draws its own, and the user sees one. */
let left = { scroll: { left: 0, top: 0 }, hadFocus: false }

/** Keeps the navigation where it was while the pages change, with the row of the present one in sight. */
export function useNavPlace(column: RefObject<HTMLElement | null>, active: string): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: another page lights another row.
  useLayoutEffect(() => {
    const nav = column.current?.querySelector('nav')
    const row = nav?.querySelector<HTMLElement>('[aria-current]')
    if (!nav || !row) return
    Object.assign(nav, { scrollLeft: left.scroll.left, scrollTop: left.scroll.top })
    row.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
    if (left.hadFocus && document.activeElement === document.body) row.focus({ preventScroll: true })
    return () => {
      left = {
        scroll: { left: nav.scrollLeft, top: nav.scrollTop },
        hadFocus: nav.contains(document.activeElement),
      }
    }
  }, [column, active])
}
