import { type RefObject, useLayoutEffect } from 'react'

/** Brings the row of the present page into sight. */
export function useNavPlace(nav: RefObject<HTMLElement | null>, active: string): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: another page lights another row.
  useLayoutEffect(() => {
    // Together with the layout of the new page: asked for now, there would be two.
    const frame = requestAnimationFrame(() => {
      const row = nav.current?.querySelector('[aria-current]')
      row?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
    })
    return () => cancelAnimationFrame(frame)
  }, [nav, active])
}
