/**
 * Neighbours that are drawn and put away together while one scrolls. A key has many parts: the more of them
 * come at once, the longer a slow phone stands still.
 */
export const lotsOf = <Row>(rows: readonly Row[], size: number): readonly (readonly Row[])[] =>
  Array.from({ length: Math.ceil(rows.length / size) }, (_, index) =>
    rows.slice(index * size, (index + 1) * size),
  )
