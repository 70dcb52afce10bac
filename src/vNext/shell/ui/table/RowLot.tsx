import { type ReactNode, type RefObject, useRef } from 'react'
import { useNearView } from './useNearView'

/** Rows are drawn and put away in lots of this size. */
export const LOT_SIZE = 6
/** As many as a first page has: always there, for whoever searches the page or has it read out. */
export const FIRST_LOTS = 5

interface RowLotProps {
  readonly index: number
  readonly rowCount: number
  /** In pixels; counts until the lot was drawn once. */
  readonly guessedRowHeight: number
  /** Of the table whose body this lot is; without it the lot is a box of cards. */
  readonly columnCount?: number
  readonly draw: () => ReactNode
}

/** Some neighbouring rows. Out of sight only their height is there, so that thousands cost no more than a few. */
export function RowLot({ index, rowCount, guessedRowHeight, columnCount, draw }: RowLotProps) {
  const element = useRef<HTMLElement>(null)
  const near = useNearView(element, index < FIRST_LOTS)
  const height = near.isNear ? 0 : (near.height ?? rowCount * guessedRowHeight)

  if (columnCount === undefined) {
    return (
      <div ref={element as RefObject<HTMLDivElement | null>} className="qc-row-lot">
        {near.isNear ? draw() : <div style={{ height }} />}
      </div>
    )
  }
  return (
    <tbody ref={element as RefObject<HTMLTableSectionElement | null>}>
      {near.isNear ? (
        draw()
      ) : (
        <tr>
          <td colSpan={columnCount} style={{ height, padding: 0, border: 0 }} />
        </tr>
      )}
    </tbody>
  )
}
