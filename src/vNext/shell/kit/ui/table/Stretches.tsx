import { type RefObject, useEffect, useRef, useState } from 'react'
import { createLotMemory, type LotMemory } from './lotMemory'
import { FIRST_LOTS, RowLot } from './RowLot'
import { drawFound, RowSpace } from './RowSpace'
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

function Stretch({ isFirst, isLong, ...stretch }: StretchProps) {
  const { lots, guessedRowHeight, inTable } = stretch
  const element = useRef<HTMLElement>(null)
  const [cameNear, setCameNear] = useCameNear(element, isFirst)
  const [isHeld, hold] = useState(false)
  const onFound = (isUpwards: boolean) =>
    drawFound(isUpwards, isHeld => {
      hold(isHeld)
      setCameNear(true)
    })
  const [memory] = useState(() => createLotMemory(() => setCameNear(false)))
  useEffect(() => memory.close, [memory])
  return (
    <>
      {cameNear &&
        lots.map(({ index, lot }) => (
          <RowLot
            key={index}
            index={index}
            rowCount={lot.length}
            isLong={isLong}
            guessedRowHeight={guessedRowHeight}
            inTable={inTable}
            memory={memory}
          />
        ))}
      {(!cameNear || isHeld) && (
        <EmptyStretch element={element} memory={memory} onFound={onFound} {...stretch} />
      )}
    </>
  )
}

interface EmptyStretchProps extends StretchesProps {
  readonly element: RefObject<HTMLElement | null>
  readonly memory: LotMemory
  readonly onFound: (isUpwards: boolean) => void
}

function EmptyStretch({ element, memory, onFound, lots, guessedRowHeight, inTable }: EmptyStretchProps) {
  const heights = lots.map(({ index, lot }) => memory.heightOf(index) ?? lot.length * guessedRowHeight)
  const space = (
    <RowSpace
      firstLot={lots[0]?.index ?? 0}
      lotCount={lots.length}
      height={inTable ? heights.reduce((sum, height) => sum + height, 0) : 0}
      inTable={inTable}
      onFound={onFound}
    />
  )
  return inTable ? (
    <tbody ref={element as RefObject<HTMLTableSectionElement | null>} data-lots={lots.length}>
      {space}
    </tbody>
  ) : (
    <div
      ref={element as RefObject<HTMLDivElement | null>}
      className="qc-row-lot"
      data-lots={lots.length}
      // A line for each lot, with the gaps that the list has between them when they are there
      style={{
        display: 'grid',
        rowGap: 'inherit',
        gridTemplateRows: heights.map(height => `${height}px`).join(' '),
      }}
    >
      {space}
    </div>
  )
}
