import { type RefObject, useEffect, useRef, useState } from 'react'
import { createLotMemory } from './lotMemory'
import { FIRST_LOTS, RowLot } from './RowLot'
import { useCameNear } from './useNearView'

const STRETCH_LOTS = 32

interface StretchesProps {
  readonly lots: readonly { readonly index: number; readonly lot: readonly unknown[] }[]
  readonly guessedRowHeight: number
  readonly inTable: boolean
}

/**
 * All lots of a list. What nobody has scrolled to yet, or has left behind, stands in long stretches: thousands of
 * rows cost no more than those around the view.
 */
export function Stretches({ lots, ...look }: StretchesProps) {
  const isLong = lots.length > FIRST_LOTS
  return Array.from({ length: Math.ceil(lots.length / STRETCH_LOTS) }, (_, index) => (
    <Stretch
      // biome-ignore lint/suspicious/noArrayIndexKey: a stretch is its place in the list
      key={index}
      lots={lots.slice(index * STRETCH_LOTS, (index + 1) * STRETCH_LOTS)}
      isFirst={index === 0}
      isLong={isLong}
      {...look}
    />
  ))
}

interface StretchProps extends StretchesProps {
  readonly isFirst: boolean
  readonly isLong: boolean
}

function Stretch({ lots, isFirst, isLong, guessedRowHeight, inTable }: StretchProps) {
  const element = useRef<HTMLElement>(null)
  const [cameNear, putAway] = useCameNear(element, isFirst)
  const [memory] = useState(() => createLotMemory(putAway))
  useEffect(() => memory.close, [memory])
  if (cameNear) {
    return lots.map(({ index, lot }) => (
      <RowLot
        key={index}
        index={index}
        rowCount={lot.length}
        isLong={isLong}
        guessedRowHeight={guessedRowHeight}
        inTable={inTable}
        memory={memory}
      />
    ))
  }
  const height = lots.reduce(
    (sum, { index, lot }) => sum + (memory.heightOf(index) ?? lot.length * guessedRowHeight),
    0,
  )
  return inTable ? (
    <tbody ref={element as RefObject<HTMLTableSectionElement | null>} data-lots={lots.length}>
      <tr style={{ height }} />
    </tbody>
  ) : (
    <div
      ref={element as RefObject<HTMLDivElement | null>}
      className="qc-row-lot"
      data-lots={lots.length}
      // With the gaps that lie between them when they are there
      style={{ height: `calc(${height}px + ${lots.length - 1} * var(--space-8))` }}
    />
  )
}
