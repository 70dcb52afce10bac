import type { ReactNode } from 'react'
import { LOT_SIZE, RowLot } from './RowLot'

interface RowLotsProps<Row> {
  readonly rows: readonly Row[]
  /** In pixels; counts until a row was drawn once. */
  readonly guessedRowHeight: number
  /** Some neighbouring rows. */
  readonly draw: (lot: readonly Row[]) => ReactNode
}

/** A long list that is no table: only what is in sight is drawn. */
export function RowLots<Row>({ rows, guessedRowHeight, draw }: RowLotsProps<Row>) {
  return Array.from({ length: Math.ceil(rows.length / LOT_SIZE) }, (_, index) => {
    const lot = rows.slice(index * LOT_SIZE, (index + 1) * LOT_SIZE)
    return (
      <RowLot
        // biome-ignore lint/suspicious/noArrayIndexKey: a lot is its place in the list
        key={index}
        index={index}
        rowCount={lot.length}
        guessedRowHeight={guessedRowHeight}
        draw={() => draw(lot)}
      />
    )
  })
}
