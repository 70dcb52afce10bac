const rest = (row: HTMLElement, isResting: boolean) => {
  row.style.contentVisibility = isResting ? 'auto' : ''
}

const sights =
  typeof IntersectionObserver === 'undefined'
    ? null
    : new IntersectionObserver(entries => {
        for (const { target, isIntersecting } of entries) {
          if (target instanceof HTMLElement) rest(target, !isIntersecting)
        }
      })

/** A diagram was drawn, or a picture has come, in a row that rests: it is laid out once more. */
const latecomers =
  typeof MutationObserver === 'undefined'
    ? null
    : new MutationObserver(changes => {
        const changed = changes.map(({ target }) =>
          target instanceof Element ? target.closest<HTMLElement>('[data-mid]') : null,
        )
        for (const row of new Set(changed)) {
          if (!row?.style.contentVisibility) continue
          rest(row, false)
          sights?.unobserve(row)
          sights?.observe(row)
        }
      })

/**
 * Lets the browser skip what is inside a row while nobody sees it; belongs on the row as its `ref`.
 * A row is laid out once before it rests, so its remembered height is its true one and nothing jumps.
 */
export function restOutOfSight(row: HTMLElement | null): (() => void) | undefined {
  if (!row) return
  sights?.observe(row)
  latecomers?.observe(row, { childList: true, subtree: true })
  return () => sights?.unobserve(row)
}
