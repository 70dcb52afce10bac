import { type ReactNode, useCallback, useMemo } from 'react'
import { LOT_SIZE, LotContents } from './RowLot'
import { SearchedRows, useRowWords } from './RowSpace'
import { Stretches } from './Stretches'

interface RowLotsProps<Row> {
  /** The same array while they are the same rows: others may be drawn a lot at a time. */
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
  const lots = useMemo(
    () =>
      Array.from({ length: Math.ceil(rows.length / lotSize) }, (_, index) => ({
        index,
        lot: rows.slice(index * lotSize, (index + 1) * lotSize),
      })),
    [rows, lotSize],
  )
  const words = useRowWords(
    useCallback(index => (wordsOf && lots[index]?.lot.map(wordsOf).join('\n')) ?? '', [lots, wordsOf]),
  )
  return (
    <SearchedRows value={wordsOf ? words : null}>
      <LotContents
        value={index => {
          const lot = lots[index]?.lot ?? []
          return { rows: lot, draw: () => draw(lot) }
        }}
      >
        <Stretches lots={lots} guessedRowHeight={guessedRowHeight} inTable={false} />
      </LotContents>
    </SearchedRows>
  )
}
