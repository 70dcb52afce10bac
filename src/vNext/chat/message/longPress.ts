export const LONG_PRESS_MS = 500
export const LONG_PRESS_SLOP_PX = 10

export interface Point {
  readonly x: number
  readonly y: number
}

/** A finger that wanders scrolls; it does not press. */
export const movedBeyondSlop = (start: Point, now: Point): boolean =>
  Math.abs(now.x - start.x) > LONG_PRESS_SLOP_PX || Math.abs(now.y - start.y) > LONG_PRESS_SLOP_PX
