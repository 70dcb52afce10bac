/** Two strokes of a roof and the water below it; the dot, at (506, 712), is the place where one lives. */
export const MARK_STROKES = [
  'M 402 244 L 612 244',
  'M 324 356 L 702 356',
  'M 728 572 A 226 226 0 0 1 506 840 A 195 195 0 0 1 320 616 A 160 160 0 0 1 506 464 A 128 128 0 0 1 628 616 A 100 100 0 0 1 506 712',
] as const
