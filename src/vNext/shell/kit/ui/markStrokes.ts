/** Two strokes of a roof and the water below it; the dot, at (506, 712), is the place where one lives. */
export const MARK_STROKES = [
  'M 402 244 L 612 244',
  'M 324 356 L 702 356',
  'M 728 572 A 226 226 0 0 1 506 840 A 195 195 0 0 1 320 616 A 160 160 0 0 1 506 464 A 128 128 0 0 1 628 616 A 100 100 0 0 1 506 712',
] as const

/** Fewer and thicker strokes, which stay readable when small. */
export const SMALL_MARK_STROKES = [
  'M 360 286 L 652 286',
  'M 761 559 A 260 260 0 0 1 506 868 A 224 224 0 0 1 292 610 A 184 184 0 0 1 506 435 A 147 147 0 0 1 646 610 A 115 115 0 0 1 506 720',
] as const
