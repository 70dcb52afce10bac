import type { ReactNode } from 'react'
import { LOT_SIZE, RowLot } from './RowLot'

interface RowLotsProps<Row> {
  readonly rows: readonly Row[]
  /** In pixels; counts until a row was drawn once. */
  readonly guessedRowHeight: number
  /** For cards side by side: as many as fill whole lines. */
  readonly lotSize?: number
  /** Some neighbouring rows. */
  readonly draw: (lot: readonly Row[]) => ReactNode
}

/** A long list that is no table: only what is in sight is drawn. */
export function RowLots<Row>({ rows, guessedRowHeight, lotSize = LOT_SIZE, draw }: RowLotsProps<Row>) {
  return Array.from({ length: Math.ceil(rows.length / lotSize) }, (_, index) => {
    const lot = rows.slice(index * lotSize, (index + 1) * lotSize)
    return (
      <RowLot
        // biome-ignore lint/suspicious/noArrayIndexKey: a lot is its place in the list
        key={index}
        index={index}
        rowCount={lot.length}
        guessedRowHeight={guessedRowHeight}
        inTable={false}
        draw={() => draw(lot)}
      />
    )
  })
}
