import type { RowGroup } from './columns'
import { LOT_SIZE } from './RowLot'

/** A row, or the heading of a group of them. */
export type Line<Row> = { readonly row: Row; readonly head?: never } | { readonly head: RowGroup<Row> }

export const linesOf = <Row>(
  rows: readonly Row[],
  groups: readonly RowGroup<Row>[] | undefined,
): Line<Row>[] =>
  groups ? groups.flatMap(head => [{ head }, ...head.rows.map(row => ({ row }))]) : rows.map(row => ({ row }))

export interface Lot<Row> {
  readonly index: number
  /** The place of its first line among all. */
  readonly start: number
  readonly lot: readonly Line<Row>[]
}

export function lotsOf<Row>(lines: readonly Line<Row>[], firstSize: number): readonly Lot<Row>[] {
  const lots: Lot<Row>[] = []
  for (let start = 0; start < lines.length; ) {
    const end = start + (start === 0 ? firstSize : LOT_SIZE)
    lots.push({ index: lots.length, start, lot: lines.slice(start, end) })
    start = end
  }
  return lots
}
