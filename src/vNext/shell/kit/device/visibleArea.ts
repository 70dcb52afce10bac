/** With less than this, heads and feet make room for what one writes. */
export const SHORT_AREA_PX = 360

interface VisibleArea {
  readonly top: number
  readonly height: number
}

/**
 * What an on-screen keyboard leaves free of the window; its upper edge moves where an iPhone pushes the page up.
 * Whoever enlarges the page with two fingers sees less of it, too: that is no keyboard.
 */
export function visibleArea(
  screen: Pick<VisualViewport, 'offsetTop' | 'height' | 'scale'> | null = window.visualViewport,
  windowHeight = window.innerHeight,
): VisibleArea {
  if (!screen) return { top: 0, height: windowHeight }
  const { offsetTop, height, scale } = screen
  return scale > 1 ? { top: 0, height: Math.round(height * scale) } : { top: offsetTop, height }
}
