import { topIn } from './topIn'

/** Tells how far the view has to go down with its messages when older ones come in above them. */
export function createOlderMessages(region: HTMLElement) {
  /** The first message, before others come. */
  let first: { readonly row: HTMLElement; readonly top: number; readonly scrollTop: number } | null = null
  const firstRow = () => region.querySelector<HTMLElement>('[data-mid]')
  const haveCome = () => first !== null && region.contains(first.row) && firstRow() !== first.row

  return {
    haveCome,

    /** The view is where it belongs. */
    note() {
      const row = firstRow()
      first = row && { row, top: topIn(region, row), scrollTop: region.scrollTop }
    },

    /** Browsers go along by themselves, but not at the very top, nor always while somebody scrolls. */
    missing(): number {
      if (!first || !haveCome()) return 0
      const added = topIn(region, first.row) - first.top
      const moved = region.scrollTop - first.scrollTop
      return Math.abs(moved - added) < Math.abs(moved) ? 0 : added
    },
  }
}
