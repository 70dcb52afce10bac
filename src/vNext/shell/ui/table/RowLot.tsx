import { type ReactNode, type RefObject, useRef } from 'react'
import { useNearView } from './useNearView'

/** Rows are drawn and put away in lots of this size. */
export const LOT_SIZE = 4
/** As many as a first page has: always there, for whoever searches the page or has it read out. */
export const FIRST_LOTS = 8
/** In pixels: so much of a long list, for high rows take their time. */
const FIRST_HEIGHT = 1100

interface RowLotProps {
  readonly index: number
  readonly rowCount: number
  /** Of the whole list, where only its beginning is to be drawn at once. */
  readonly lotCount?: number
  /** In pixels; counts until the lot was drawn once. */
  readonly guessedRowHeight: number
  /** It is a body of a table; else a box of cards. */
  readonly inTable: boolean
  readonly draw: () => ReactNode
}

/** Some neighbouring rows. Out of sight only their height is there, so that thousands cost no more than a few. */
export function RowLot({ index, rowCount, lotCount = 0, guessedRowHeight, inTable, draw }: RowLotProps) {
  const element = useRef<HTMLElement>(null)
  const isLong = lotCount > FIRST_LOTS
  const isFirst = isLong ? index * LOT_SIZE * guessedRowHeight < FIRST_HEIGHT : index < FIRST_LOTS
  const near = useNearView(element, isFirst && !isLong, isFirst)
  const height = near.isNear ? 0 : (near.height ?? rowCount * guessedRowHeight)

  if (!inTable) {
    return (
      <div ref={element as RefObject<HTMLDivElement | null>} className="qc-row-lot">
        {near.isNear ? draw() : <div style={{ height }} />}
      </div>
    )
  }
  return (
    <tbody
      ref={element as RefObject<HTMLTableSectionElement | null>}
      className={near.isNear ? 'qc-table-lot' : undefined}
    >
      {near.isNear ? (
        draw()
      ) : (
        // Without a cell: hundreds that span all columns would make every layout of the table slow.
        <tr style={{ height }} />
      )}
    </tbody>
  )
}
