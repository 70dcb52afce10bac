import {
  createContext,
  memo,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useRef,
  useState,
} from 'react'
import { classes } from '../classes'
import type { LotMemory } from './lotMemory'
import { drawFound, RowSpace } from './RowSpace'
import { type Nearness, useNearView } from './useNearView'
import { useRenewedInTurn } from './useRenewedInTurn'

/** Rows are drawn and put away in lots of this size. */
export const LOT_SIZE = 2
/** As many as a first page has: always there, for whoever searches the page or has it read out. */
export const FIRST_LOTS = 16
/** In pixels: so much of a long list at once, about what is in sight; a high window gets the rest with the next frames. */
const FIRST_HEIGHT = 450
/** By the browser's search, which is about to scroll there. */
const FOUND: Nearness = { isNear: true }

interface LotContent {
  /** Another list, or undefined, where the rows have changed. */
  readonly rows?: unknown
  readonly draw: () => ReactNode
}

/**
 * What the lots of a long list hold, by their place. Read only by those in sight: the hundreds that are not have
 * nothing to do when the rows change.
 */
export const LotContents = createContext<(index: number) => LotContent>(() => ({ draw: () => null }))

/** Whether the cells of a table keep to the widths of their columns, and cut off what does not fit. */
export const CutCells = createContext(false)

interface RowLotProps {
  readonly index: number
  readonly rowCount: number
  /** Only the beginning of the list is to be drawn at once. */
  readonly isLong: boolean
  /** In pixels; counts until the lot was drawn once. */
  readonly guessedRowHeight: number
  /** It is a body of a table; else a box of cards. */
  readonly inTable: boolean
  /** The lot is put away altogether at times. */
  readonly memory: LotMemory
}

/** Some neighbouring rows. Out of sight only their height is there, so that thousands cost no more than a few. */
export const RowLot = memo(function RowLot({
  index,
  rowCount,
  isLong,
  guessedRowHeight,
  inTable,
  memory,
}: RowLotProps) {
  const element = useRef<HTMLElement>(null)
  const isFirst = isLong ? index * rowCount * guessedRowHeight < FIRST_HEIGHT : index < FIRST_LOTS
  const [knownHeight] = useState(() => memory.heightOf(index))
  const seen = useNearView(element, isFirst && !isLong, isFirst && knownHeight === null, knownHeight)
  const [found, setFound] = useState<{ readonly where: Nearness; readonly isHeld: boolean } | null>(null)
  const near = found?.where === seen ? FOUND : seen
  useEffect(() => memory.remember(index, near), [memory, index, near])
  const areCut = useContext(CutCells)
  // Every cell looks different then, or has to be laid out anew: too much for one frame. The way back goes at
  // once, for the columns then take their widths from the rows.
  const mayCutLater = near.isNear && areCut
  const look = useRenewedInTurn(areCut, mayCutLater, () => classes('qc-table-lot', areCut && 'is-cut'))
  const content = (
    <>
      {near.isNear && <DrawnLot index={index} mayWait={isLong} />}
      {(!near.isNear || found?.isHeld) && (
        <RowSpace
          firstLot={index}
          height={near.isNear ? 0 : (near.height ?? rowCount * guessedRowHeight)}
          inTable={inTable}
          onFound={isUpwards => drawFound(isUpwards, isHeld => setFound({ where: seen, isHeld }))}
        />
      )}
    </>
  )

  if (!inTable) {
    return (
      <div ref={element as RefObject<HTMLDivElement | null>} className="qc-row-lot">
        {content}
      </div>
    )
  }
  return (
    <tbody
      ref={element as RefObject<HTMLTableSectionElement | null>}
      className={near.isNear ? look : undefined}
    >
      {content}
    </tbody>
  )
})

const DrawnLot = memo(function DrawnLot({
  index,
  mayWait,
}: {
  readonly index: number
  readonly mayWait: boolean
}) {
  const { rows, draw } = useContext(LotContents)(index)
  return useRenewedInTurn(rows, mayWait, draw)
})
