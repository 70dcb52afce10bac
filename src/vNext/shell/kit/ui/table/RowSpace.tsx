import {
  createContext,
  type RefObject,
  useContext,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { useLatest } from '../../data/useLatest'
import { createRowWords, type RowWords } from './rowWords'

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

/** What stands in the place of rows that are not drawn. */
export function RowSpace({ firstLot, lotCount = 1, height, inTable, onFound }: RowSpaceProps) {
  const element = useRef<HTMLElement>(null)
  const words = useContext(SearchedRows)
  const fill = useLatest(onFound)
  useLayoutEffect(() => {
    if (!element.current) return
    return words?.standIn(element.current, { firstLot, lotCount, fill: isUpwards => fill.current(isUpwards) })
  }, [words, firstLot, lotCount, fill])

  if (!inTable) {
    return (
      <div ref={element as RefObject<HTMLDivElement | null>} className="qc-row-words" style={{ height }} />
    )
  }
  return (
    <tr style={{ height }}>
      {/* In one column: hundreds that span all of them would make every layout of the table slow. */}
      <td ref={element as RefObject<HTMLTableCellElement | null>} className="qc-row-words" />
    </tr>
  )
}

/**
 * Draws at once what the browser's search has found. It goes on from where the words were: on the way up the rows have
 * to be above that place, so the space stays (`isHeld`, below them) until they are there.
 */
export function useFound(
  draw: () => void,
): readonly [isHeld: boolean, onFound: (isUpwards: boolean) => void] {
  const [isHeld, hold] = useState(false)
  const onFound = (isUpwards: boolean) => {
    flushSync(() => {
      hold(isUpwards)
      draw()
    })
    if (isUpwards) flushSync(() => hold(false))
  }
  return [isHeld, onFound]
}
