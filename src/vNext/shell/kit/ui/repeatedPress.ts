/** How long fingers take for a double tap, and how far they stray. */
const TAPS_MS = 400
const TAPS_PX = 40

let last = { at: -TAPS_MS, x: 0, y: 0 }
let isSecondTap = false

// Phones count each tap as the first of its kind, however fast one taps. Of a mouse the browser counts well.
globalThis.addEventListener?.(
  'click',
  ({ detail, pointerType, timeStamp: at, clientX: x, clientY: y }) => {
    const isNear = at - last.at < TAPS_MS && Math.hypot(x - last.x, y - last.y) < TAPS_PX
    isSecondTap = isNear && detail === 1 && pointerType !== 'mouse'
    if (detail === 1) last = { at, x, y }
  },
  true,
)

/**
 * Whether a click is the rest of a double click or double tap. Where the first press makes a button ask "really?", the
 * second would answer a question that nobody has read.
 */
export const isRepeatedPress = ({ detail }: { readonly detail: number }): boolean => detail > 1 || isSecondTap
