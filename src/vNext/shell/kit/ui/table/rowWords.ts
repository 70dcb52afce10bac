import { whenIdle } from '../../device/timing'

/** While somebody scrolls, each change would have the browser lay out the whole table. */
const CALM_MS = 300
/** So long the page is kept from its other work at once. */
const TURN_MS = 4
/** By then a browser that goes on searching has found the next copy. */
const PATIENCE_MS = 200

/** Empty space where lots of a long list would stand. */
interface Space {
  readonly firstLot: number
  readonly lotCount: number
  /** Draws what is missing here. The space goes before the rows come; on the way up, only after that. */
  readonly fill: (isUpwards: boolean) => void
}

export interface RowWords {
  /** Answers the way to forget an element that goes. */
  readonly standIn: (element: Element, space: Space) => () => void
  /** For other rows than before. */
  readonly tell: (wordsOf: (lot: number) => string) => void
  readonly close: () => void
}

/**
 * Lets the browser's own search find rows that are not drawn: their words stand, unseen, in the empty spaces of the
 * list. When some are found their rows are drawn at once, for the browser then searches on from the same place, and
 * finds them.
 */
export function createRowWords(): RowWords {
  const spaces = new Map<Element, Space>()
  const unwritten = new Set<Element>()
  let wordsOf = (_lot: number) => ''
  let stopWaiting = () => {}

  const writeUntil = (time: number) => {
    for (const element of unwritten) {
      if (performance.now() > time) return
      unwritten.delete(element)
      const { firstLot = 0, lotCount = 0 } = spaces.get(element) ?? {}
      const words = Array.from({ length: lotCount }, (_, index) => wordsOfLot(firstLot + index))
      // One box for the browser to lay out, whatever it holds
      element.replaceChildren(unseen(...words))
    }
  }
  const writeInTurns = () => {
    if (unwritten.size === 0) return
    stopWaiting = whenIdle(() => {
      writeUntil(performance.now() + TURN_MS)
      writeInTurns()
    })
  }
  const writeLater = () => {
    stopWaiting()
    if (unwritten.size === 0) return
    const timer = setTimeout(writeInTurns, CALM_MS)
    stopWaiting = () => clearTimeout(timer)
  }

  const wordsOfLot = (lot: number, isUpwards?: boolean): Element => {
    const words = unseen(wordsOf(lot))
    words.addEventListener('beforematch', () => {
      if (isUpwards !== undefined) return void draw(lot, isUpwards)
      // Which way the browser searches shows in which of two copies it finds next.
      const copies = [wordsOfLot(lot, true), wordsOfLot(lot, false)] as const
      words.before(copies[0])
      words.after(copies[1])
      words.remove()
      setTimeout(() => {
        if (copies.every(({ isConnected }) => isConnected))
          draw(lot, false)?.scrollIntoView({ block: 'center' })
      }, PATIENCE_MS)
    })
    return words
  }

  /** First the stretch that it belongs to, then the lot itself. Answers its place. */
  const draw = (lot: number, isUpwards: boolean): Element | null => {
    const isHere = ([, { firstLot, lotCount }]: readonly [Element, Space]) =>
      lot >= firstLot && lot < firstLot + lotCount
    let place: Element | null = null
    for (let found = [...spaces].find(isHere); found; found = [...spaces].find(isHere)) {
      const [element, { fill }] = found
      place = element.closest('tbody, .qc-row-lot')
      spaces.delete(element)
      fill(isUpwards)
    }
    // The next match may be in a neighbour.
    writeUntil(Number.POSITIVE_INFINITY)
    return place
  }

  return {
    standIn(element, space) {
      spaces.set(element, space)
      unwritten.add(element)
      writeLater()
      return () => {
        spaces.delete(element)
        unwritten.delete(element)
      }
    },
    tell(next) {
      wordsOf = next
      for (const element of spaces.keys()) unwritten.add(element)
      writeLater()
    },
    close: () => stopWaiting(),
  }
}

/** Without a look and for no screen reader: only the browser's search reads it. */
export function unseen(...content: readonly (string | Element)[]): Element {
  const box = document.createElement('div')
  // By React it would become a mere switch.
  box.setAttribute('hidden', 'until-found')
  box.append(...content)
  return box
}
