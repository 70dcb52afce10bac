export interface Box {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

export interface Size {
  readonly width: number
  readonly height: number
}

export type CoachSide = 'above' | 'below'

export interface CoachPlace {
  readonly left: number
  readonly top: number
  readonly side: CoachSide
  /** Where it stands in the screen; short messages come in the other half. */
  readonly half: 'upper' | 'lower'
  /** Where the arrow starts, from the bubble's left edge; null beside the anchor, where none can point at it. */
  readonly arrow: number | null
}

const ARROW_HALF_PX = 5
const ARROW_MIN_PX = 12
const ARROW_END_PX = 22

/** Where a bubble explains its anchor without covering it. */
export function placeCoachBubble(
  anchor: Box,
  bubble: Size,
  viewport: Size,
  placement: CoachSide | 'auto',
  margin: number,
  gap: number,
): CoachPlace {
  const middle = anchor.left + anchor.width / 2
  const clampLeft = (left: number) => clamp(left, margin, viewport.width - margin - bubble.width)
  const clampTop = (top: number) => clamp(top, margin, viewport.height - margin - bubble.height)
  const topAt = (side: CoachSide) =>
    side === 'above' ? anchor.top - gap - bubble.height : anchor.top + anchor.height + gap
  const fits = (side: CoachSide) =>
    side === 'above' ? topAt(side) >= margin : topAt(side) + bubble.height <= viewport.height - margin
  const covers = (left: number, top: number) =>
    left < anchor.left + anchor.width &&
    left + bubble.width > anchor.left &&
    top < anchor.top + anchor.height &&
    top + bubble.height > anchor.top

  const halfOf = (top: number, height: number) => (top + height / 2 > viewport.height / 2 ? 'lower' : 'upper')
  const nearer = halfOf(anchor.top, anchor.height) === 'lower' ? 'above' : 'below'
  const wanted = placement === 'auto' ? nearer : placement
  const side = !fits(wanted) && fits(opposite(wanted)) ? opposite(wanted) : wanted
  const left = clampLeft(middle - bubble.width / 2)
  const arrow = clamp(middle - left - ARROW_HALF_PX, ARROW_MIN_PX, bubble.width - ARROW_END_PX)

  for (const tried of [side, opposite(side)]) {
    const top = clampTop(topAt(tried))
    if (!covers(left, top)) return { left, top, side: tried, half: halfOf(top, bubble.height), arrow }
  }

  const roomRight = viewport.width - anchor.left - anchor.width
  const beside =
    roomRight >= anchor.left ? anchor.left + anchor.width + gap : anchor.left - gap - bubble.width
  const top = side === 'above' ? margin : viewport.height - margin - bubble.height
  return { left: clampLeft(beside), top, side, half: halfOf(top, bubble.height), arrow: null }
}

const opposite = (side: CoachSide): CoachSide => (side === 'above' ? 'below' : 'above')

/** The lower limit wins where both cannot hold. */
const clamp = (value: number, min: number, max: number) => Math.max(min, Math.min(value, max))
