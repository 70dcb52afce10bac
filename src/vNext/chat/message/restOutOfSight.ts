const sights =
  typeof IntersectionObserver === 'undefined'
    ? null
    : new IntersectionObserver(entries => {
        for (const { target, isIntersecting } of entries) {
          if (target instanceof HTMLElement) target.style.contentVisibility = isIntersecting ? '' : 'auto'
        }
      })

/**
 * Lets the browser skip what is inside a row while nobody sees it; belongs on the row as its `ref`.
 * A row is laid out once before it rests, so its remembered height is its true one and nothing jumps.
 */
export function restOutOfSight(row: HTMLElement | null): (() => void) | undefined {
  if (!row) return
  sights?.observe(row)
  return () => sights?.unobserve(row)
}
