export const LONG_PRESS_MS = 500
export const LONG_PRESS_SLOP_PX = 10

export interface Point {
  readonly x: number
  readonly y: number
}

/** A finger that wanders scrolls; it does not press. */
export const movedBeyondSlop = (start: Point, now: Point): boolean =>
  Math.abs(now.x - start.x) > LONG_PRESS_SLOP_PX || Math.abs(now.y - start.y) > LONG_PRESS_SLOP_PX

/**
 * Lifting the finger after a long press is no tap, neither on what was held nor on what has opened under
 * the finger since.
 */
export function swallowNextClick(): void {
  const stop = () => {
    window.removeEventListener('click', swallow, true)
    window.removeEventListener('pointerdown', stop, true)
  }
  const swallow = (event: Event) => {
    stop()
    event.preventDefault()
    event.stopPropagation()
  }
  window.addEventListener('click', swallow, true)
  window.addEventListener('pointerdown', stop, true)
}
