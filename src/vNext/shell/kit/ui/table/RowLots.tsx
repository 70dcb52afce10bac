import { type ReactNode, useCallback } from 'react'
import { LOT_SIZE, RowLot } from './RowLot'
import { SearchedRows, useRowWords } from './RowSpace'

interface RowLotsProps<Row> {
  readonly rows: readonly Row[]
  /** In pixels; counts until a row was drawn once. */
  readonly guessedRowHeight: number
  /** For cards side by side: as many as fill whole lines. */
  readonly lotSize?: number
  /** What the browser's own search finds of a row that is not drawn. The same function at every drawing. */
  readonly wordsOf?: (row: Row) => string
  /** Some neighbouring rows. */
  readonly draw: (lot: readonly Row[]) => ReactNode
}

/** A long list that is no table: only what is in sight is drawn. */
export function RowLots<Row>({
  rows,
  guessedRowHeight,
  lotSize = LOT_SIZE,
  wordsOf,
  draw,
}: RowLotsProps<Row>) {
  const lotAt = useCallback(
    (index: number) => rows.slice(index * lotSize, (index + 1) * lotSize),
    [rows, lotSize],
  )
  const words = useRowWords(
    useCallback(index => (wordsOf ? lotAt(index).map(wordsOf).join('\n') : ''), [lotAt, wordsOf]),
  )
  const lots = Array.from({ length: Math.ceil(rows.length / lotSize) }, (_, index) => {
    const lot = lotAt(index)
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
  return <SearchedRows value={wordsOf ? words : null}>{lots}</SearchedRows>
}
