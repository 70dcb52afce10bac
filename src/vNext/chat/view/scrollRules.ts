import type { ChatItem } from '../../core/api/types'

/** Nearer to the end than this, the view follows what is new. */
export const STICK_PX = 80
/** Further from the end than this, the ways back to other messages show. */
export const FAR_PX = 160
/** Free above a message that was scrolled to. */
const ROW_GAP_PX = 8
export const LOCATE_GAP_PX = 60

export interface ScrollPlace {
  readonly top: number
  readonly viewHeight: number
  readonly contentHeight: number
}

export const distanceToEnd = ({ top, viewHeight, contentHeight }: ScrollPlace): number =>
  contentHeight - viewHeight - top

/** What a view that follows does about a change of the messages. */
export type Follow =
  /** Keep the beginning of the growing answer in sight. */
  | 'answer'
  /** The answer has ended: nothing may jump. */
  | 'rest'
  | 'end'

/** The answer that was followed last. */
export interface Followed {
  readonly id: string
  readonly isRunning: boolean
}

export function followChange(items: readonly ChatItem[], followed: Followed | null): Follow {
  const last = items.at(-1)
  if (last?.status === 'streaming') return 'answer'
  // Its cost, its place in the list or the end of the turn may follow one by one.
  return followed?.isRunning || (last && last.id === followed?.id) ? 'rest' : 'end'
}

/** Where a view that follows an answer goes: forward only, until the answer's top is below the view's. */
export function answerTop(rowTop: number, { top, viewHeight, contentHeight }: ScrollPlace): number {
  const end = Math.max(0, contentHeight - viewHeight)
  return Math.max(top, Math.min(rowTop - ROW_GAP_PX, end))
}

/** Where the message before the present position begins. */
export function previousTop(rowTops: readonly number[], top: number): number {
  const row = rowTops.findLast(rowTop => rowTop < top - ROW_GAP_PX)
  return row === undefined ? 0 : Math.max(0, row - ROW_GAP_PX)
}

/** What a row takes around its text, and one line of the text; both rather too low than too high. */
const ROW_FRAME_PX = 80
const LINE_PX = 26
const LATIN_CHARACTER_PX = 7

/** How many of the last messages surely fill a view of this size. */
export function rowsToFill(items: readonly ChatItem[], view: { width: number; height: number }): number {
  const charactersPerLine = Math.max(1, view.width / LATIN_CHARACTER_PX)
  let filled = 0
  let rows = 0
  while (rows < items.length && filled < view.height) {
    rows += 1
    const length = items.at(-rows)?.content.length ?? 0
    filled += ROW_FRAME_PX + Math.ceil(length / charactersPerLine) * LINE_PX
  }
  return rows
}

export type Located = { readonly found: ChatItem } | 'wait' | 'missing'

/** The message that was looked up; a cached list may still lack what the backend's list has. */
export function locateMessage(items: readonly ChatItem[], id: string, itemsFromCache: boolean): Located {
  const found = items.find(item => (item.serverId ?? item.id) === id)
  if (found) return { found }
  return itemsFromCache ? 'wait' : 'missing'
}

export interface ReadingMoment {
  readonly isReading: boolean
  readonly previousTop: number
  readonly place: ScrollPlace
  /** The state board is open or the text box has the focus. */
  readonly isComposerInUse: boolean
}

const READING_STEP_PX = 4
const READING_MIN_PX = 320

/** Whether a story is being read further up, with the composer out of the way. */
export function nextReading({ isReading, previousTop, place, isComposerInUse }: ReadingMoment): boolean {
  const step = place.top - previousTop
  const toEnd = distanceToEnd(place)
  if (step > READING_STEP_PX || toEnd < FAR_PX) return false
  if (step < -READING_STEP_PX && toEnd > READING_MIN_PX && !isComposerInUse) return true
  return isReading
}
