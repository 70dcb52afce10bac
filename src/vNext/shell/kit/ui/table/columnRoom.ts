/**
 * Gives each column at least the width that it needs, in pixels. What that takes comes first from the columns
 * with the most to spare, so that few of them move; only what they cannot give makes the table wider.
 */
export function makeRoom(widths: readonly number[], needs: readonly number[]): readonly number[] {
  const columns = widths.map((width, index) => ({ index, width, need: needs[index] ?? 0 }))
  let missing = columns.reduce((sum, { width, need }) => sum + Math.max(0, need - width), 0)
  const next = columns.map(({ width, need }) => Math.max(width, need))
  for (const { index, width, need } of columns.toSorted((a, b) => b.width - b.need - (a.width - a.need))) {
    const given = Math.min(missing, Math.max(0, width - need))
    next[index] = width > need ? width - given : need
    missing -= given
  }
  return next
}
