import { createContext, useContext, useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { createRowWords, type RowWords } from './rowWords'
import './rowLots.css'

/** For the browser's own search; lists without it are found only where they are drawn. */
export const SearchedRows = createContext<RowWords | null>(null)

/** `wordsOf` is a new function only when it tells something else. */
export function useRowWords(wordsOf: (lot: number) => string): RowWords {
  const [words] = useState(createRowWords)
  useEffect(() => words.tell(wordsOf), [words, wordsOf])
  useEffect(() => words.close, [words])
  return words
}

interface RowSpaceProps {
  readonly firstLot: number
  readonly lotCount?: number
  readonly height: number | string
  readonly inTable: boolean
  readonly onFound: (isUpwards: boolean) => void
}

/** What stands in the place of rows that are not drawn. Dozens come at once while somebody scrolls: no effects. */
export function RowSpace({ firstLot, lotCount = 1, height, inTable, onFound }: RowSpaceProps) {
  const words = useContext(SearchedRows)
  const standIn = (element: Element | null) =>
    element ? words?.standIn(element, { firstLot, lotCount, fill: onFound }) : undefined
  if (!inTable) return <div ref={standIn} className="qc-row-words" style={{ height }} />
  return (
    <tr style={{ height }}>
      {/* In one column: hundreds that span all of them would make every layout of the table slow. */}
      <td ref={standIn} className="qc-row-words" />
    </tr>
  )
}

/**
 * Draws at once what the browser's search has found. It goes on from where the words were: on the way up the rows have
 * to be above that place, so the space is held, below them, until they are there.
 */
export function drawFound(isUpwards: boolean, draw: (isHeld: boolean) => void): void {
  flushSync(() => draw(isUpwards))
  if (isUpwards) flushSync(() => draw(false))
}
