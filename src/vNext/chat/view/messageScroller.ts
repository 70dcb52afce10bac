import type { ChatItem } from '../../core/api/types'
import { createOlderMessages } from './olderMessages'
import { createOwnScrolls } from './ownScrolls'
import { passWheelOn } from './passWheelOn'
import { createReadingPlace } from './readingPlace'
import {
  answerTop,
  distanceToEnd,
  FAR_PX,
  type Followed,
  followChange,
  LOCATE_GAP_PX,
  previousTop,
  type ScrollPlace,
  STICK_PX,
} from './scrollRules'
import { topIn } from './topIn'

/** In heights of the view. */
const LONGEST_GLIDE = 3
/** So much of a chart may show below the last words, where the stop button lies. */
const CHART_EDGE_PX = 42

const SCROLL_GESTURES: readonly string[] = ['wheel', 'touchmove']
const BACK_KEYS: readonly string[] = ['ArrowUp', 'PageUp', 'Home']
const USER_GESTURES = [...SCROLL_GESTURES, 'touchstart', 'pointerdown', 'keydown']

export const rowOf = (region: HTMLElement, itemId: string): HTMLElement | null =>
  region.querySelector(`[data-mid="${CSS.escape(itemId)}"]`)

export const placeOf = ({ scrollTop, clientHeight, scrollHeight }: HTMLElement): ScrollPlace => ({
  top: scrollTop,
  viewHeight: clientHeight,
  contentHeight: scrollHeight,
})

type ScrollListener = (place: ScrollPlace, previousTop: number, isFar: boolean) => void

/**
 * Keeps the list of messages where its reader wants it. Three move the view: its reader, whose gestures end whatever
 * was under way; the browser, which holds the text in place while something above it grows; and this page, which goes
 * to what is new or was asked for, and makes up for browsers that do not hold the text.
 */
export function createMessageScroller(region: HTMLElement, onScroll: ScrollListener) {
  /** The view goes along with what is new; the user's own scrolling decides. */
  let sticks = true
  /** The reader asked for the end while an answer grew: past its first line, too. */
  let staysAtEnd = false
  let followed: Followed | null = null
  /** The answer has not begun. */
  let isSilent = false
  /** Where the view was brought to, and stays while pictures and formulas take their room. */
  let rest: 'end' | 'answer' | 'chart' | null = 'end'
  /** A message that was looked for stays in its place until somebody scrolls or presses. */
  let sought: { readonly row: HTMLElement; readonly gap: number } | null = null
  /** Nobody has scrolled since the last question: what is cast for it comes into view. */
  let awaitsChart = false
  let fingerY = 0
  let place = placeOf(region)
  const older = createOlderMessages(region)
  const reading = createReadingPlace(region)
  /** The end may have moved on while the view went there, and what was looked for, too. */
  const own = createOwnScrolls(region, () => {
    if (sticks && rest === 'end') moveToEnd()
    else showSought()
  })

  const moveTo = (top: number) => {
    own.moveTo(top)
    older.note()
  }
  const moveToEnd = () => {
    moveTo(region.scrollHeight)
    rest = 'end'
  }

  /** A glide that each new word sent on its way again would not get there. */
  const goOnToEnd = () => {
    if (!own.isGliding()) moveToEnd()
    else if (!followed?.isRunning) own.glideTo(region.scrollHeight)
  }

  /** What the hall of divination has cast stands below all messages. */
  const chart = () => region.querySelector<HTMLElement>('.qc-xx-pan')

  /** As far as something was said. */
  const talkPlace = (): ScrollPlace => {
    const place = placeOf(region)
    const below = chart()
    return below ? { ...place, contentHeight: topIn(region, below) + CHART_EDGE_PX } : place
  }

  /** What is new of an answer comes into view, as far as its first line stays there. */
  const showAnswer = (id: string) => {
    rest = 'answer'
    const row = rowOf(region, id)
    if (!row) return moveToEnd()
    const top = answerTop(topIn(region, row), talkPlace())
    if (top > region.scrollTop) moveTo(top)
  }

  /**
   * Words that are laid out for the first time seem far too high until the region tells of its growth. At the end of
   * the content the browser takes back what was too far; above a chart it would not.
   */
  const followAnswer = (id: string) => {
    if (chart()) rest = 'answer'
    else showAnswer(id)
  }

  /** Its drawings may still be on their way: then the region tells when it has grown by them. */
  const showChart = () => {
    const shown = chart()
    if (shown) own.glideTo(answerTop(topIn(region, shown), placeOf(region)))
  }

  const column = () => region.querySelector<HTMLElement>('.qc-chat-col')

  /** Thoughts that fold away as their answer begins leave their room behind: else all above would fall down. */
  const keepHeight = ({ top, contentHeight }: ScrollPlace) => {
    const list = column()
    if (!list) return
    list.style.minHeight = `${list.offsetHeight + contentHeight - region.scrollHeight}px`
    moveTo(top)
  }
  const releaseHeight = () => column()?.style.removeProperty('min-height')

  /** On a long way parts are laid out for the first time, and what one goes to moves off while the view comes closer. */
  const goTo = (target: number) => {
    if (Math.abs(target - region.scrollTop) <= LONGEST_GLIDE * region.clientHeight) return own.glideTo(target)
    moveTo(target)
    reading.note()
  }

  const showSought = () => {
    if (!sought || !region.contains(sought.row) || own.isGliding()) return
    moveTo(Math.round(topIn(region, sought.row) - sought.gap))
    reading.note()
  }

  const handleScroll = () => {
    const { top: before, viewHeight, contentHeight } = place
    // A view that becomes shorter or taller is scrolled by the browser; the region tells of its new size next.
    if (region.clientHeight !== viewHeight) return
    place = placeOf(region)
    if (rest !== null && own.isThrownBack(place.top, before)) return moveTo(before)
    // The browser scrolls, too, to hold the text in place while something above it grows.
    const isHeld = rest !== null && place.contentHeight !== contentHeight
    // A late event that moved nothing is nobody's scrolling.
    if (!own.include(place.top) && !isHeld && place.top !== before) {
      awaitsChart = false
      // Safari lets the view go past the end and bounce back.
      if (place.top < before && distanceToEnd(place) >= 1) letGo()
      sticks = staysAtEnd || distanceToEnd(place) < STICK_PX
      if (!sticks) rest = null
      // The browser's own search, say, makes no gesture.
      if (place.contentHeight === contentHeight) sought = null
    }
    const held = holdText()
    if (!older.haveCome()) older.note()
    onScroll(place, before + held, distanceToEnd(place) > FAR_PX)
  }

  /** What is read further up stays where it is while something above it grows; answers by how far the view went along. */
  const holdText = (): number => {
    const shift = sticks || own.isGliding() ? 0 : reading.shift()
    if (shift !== 0) {
      region.scrollTop += shift
      place = placeOf(region)
    }
    reading.note()
    return shift
  }

  /** Whoever leaves the end by a few lines only is not taken back by the next word. */
  const letGo = () => {
    rest = null
    staysAtEnd = false
  }

  const leaveEnd = () => {
    letGo()
    sticks = false
    sought = null
  }

  const stickToEnd = () => {
    // What folded thoughts have left behind is no end to look at.
    releaseHeight()
    sticks = true
    staysAtEnd = false
    rest = 'end'
    sought = null
  }

  const turnsBack = (gesture: Event): boolean => {
    if (gesture instanceof WheelEvent) return gesture.deltaY < 0
    if (gesture instanceof KeyboardEvent)
      return BACK_KEYS.includes(gesture.key) || (gesture.key === ' ' && gesture.shiftKey)
    // Not every browser knows touches.
    if (!('TouchEvent' in window && gesture instanceof TouchEvent)) return false
    const before = fingerY
    fingerY = gesture.touches[0]?.clientY ?? 0
    return gesture.type === 'touchmove' && fingerY > before
  }

  const handleGesture = (gesture: Event) => {
    own.forget()
    sought = null
    if (SCROLL_GESTURES.includes(gesture.type)) awaitsChart = false
    // The next word may come before the view has moved: Firefox would stay where it is.
    if (turnsBack(gesture)) letGo()
  }

  /** What a press opens in place must not push itself away. */
  const handlePress = () => {
    rest = null
    reading.forget()
  }

  const handleResize = () => {
    const { viewHeight } = place
    const missing = older.missing()
    // WebKit cuts off fractions: lot by lot, the text would sink by a pixel.
    if (missing !== 0) moveTo(Math.round(region.scrollTop + missing))
    older.note()
    // The end may move while the view glides there: the composer comes back after a story was read.
    if (sticks && rest === 'end') goOnToEnd()
    else if (sticks && rest === 'answer' && followed) showAnswer(followed.id)
    else if (sticks && rest === 'chart') showChart()
    // The on-screen keyboard takes room from below: what stood above it stays above it.
    else if (sticks && region.clientHeight < viewHeight)
      moveTo(region.scrollTop + viewHeight - region.clientHeight)
    else showSought()
    holdText()
    place = placeOf(region)
    onScroll(place, place.top, distanceToEnd(place) > FAR_PX)
  }

  const stopWheel = passWheelOn(region, handleGesture)
  const sizes = new ResizeObserver(handleResize)
  sizes.observe(region)
  for (const child of region.children) sizes.observe(child)
  // The messages take the place of a skeleton or a start screen.
  const contents = new MutationObserver(changes => {
    for (const node of changes.flatMap(({ addedNodes }) => [...addedNodes])) {
      if (node instanceof Element) sizes.observe(node)
    }
  })
  contents.observe(region, { childList: true })
  region.addEventListener('scroll', handleScroll, { passive: true })
  region.addEventListener('click', handlePress, { capture: true })
  for (const gesture of USER_GESTURES) region.addEventListener(gesture, handleGesture, { passive: true })

  const rowTops = () => [...region.querySelectorAll<HTMLElement>('[data-mid]')].map(row => topIn(region, row))

  return {
    /** Another conversation is shown: its end first. */
    reset() {
      stickToEnd()
      awaitsChart = false
      followed = null
    },

    /** Called after every change of the messages, before it is painted. */
    follow(items: readonly ChatItem[]) {
      if (items.length === 0) {
        // A new chat begins at the top of its start screen.
        this.reset()
        rest = null
        moveTo(0)
        return
      }
      const isGrown = older.haveCome()
      const last = items.at(-1)
      const what = followChange(items, followed)
      // The height of its first words is not known yet.
      const isFolding = region.scrollHeight < place.contentHeight || (isSilent && last?.content !== '')
      if (what === 'answer' && followed?.isRunning && !staysAtEnd && isFolding) keepHeight(place)
      isSilent = last?.content === ''
      if (what === 'answer' && last) followed = { id: last.id, isRunning: true }
      else followed = what === 'rest' && followed ? { id: last?.id ?? followed.id, isRunning: false } : null

      if (sticks && !isGrown) {
        if (what === 'end') moveToEnd()
        else if (staysAtEnd) goOnToEnd()
        // What stands below an answer comes with its end: sources, files, and the way to try again.
        else if (last && rest !== 'chart') followAnswer(last.id)
      }
      holdText()
      if (!isGrown) older.note()
      place = placeOf(region)
    },

    /** The user asked something: wherever they were reading, the view goes to where the answer will be. */
    goOn(items: readonly ChatItem[]) {
      awaitsChart = true
      const answer = items.find(({ status }) => status === 'streaming')
      const row = answer && answer !== items.at(-1) ? rowOf(region, answer.id) : null
      if (row) return this.toRow(row, LOCATE_GAP_PX)
      stickToEnd()
      followed = null
      moveTo(talkPlace().contentHeight - region.clientHeight)
    },

    /** A new chart was cast for the last question. */
    showNewChart() {
      if (!awaitsChart || followed?.isRunning) return
      rest = 'chart'
      showChart()
    },

    /** Something was added below the last message: shown to those who have that message's end in sight. */
    followEnd() {
      const last = [...region.querySelectorAll('[data-mid]')].at(-1)
      const isRead = last && last.getBoundingClientRect().bottom <= region.getBoundingClientRect().bottom
      if (sticks && isRead && rest !== 'answer') moveToEnd()
    },

    toTop() {
      leaveEnd()
      own.glideTo(0)
    },

    toPrevious() {
      leaveEnd()
      own.glideTo(previousTop(rowTops(), region.scrollTop))
    },

    toEnd() {
      stickToEnd()
      staysAtEnd = true
      goTo(region.scrollHeight - region.clientHeight)
    },

    toRow(row: HTMLElement, gap: number) {
      leaveEnd()
      sought = { row, gap }
      goTo(topIn(region, row) - gap)
    },

    /** Where somebody was reading before; nobody who has scrolled or asked since is taken there. */
    goBackTo(row: HTMLElement, gap: number) {
      if (!sticks || followed) return
      leaveEnd()
      sought = { row, gap }
      showSought()
      place = placeOf(region)
    },

    stop() {
      own.stop()
      sizes.disconnect()
      contents.disconnect()
      stopWheel()
      region.removeEventListener('scroll', handleScroll)
      region.removeEventListener('click', handlePress, { capture: true })
      for (const gesture of USER_GESTURES) region.removeEventListener(gesture, handleGesture)
    },
  }
}

export type MessageScroller = ReturnType<typeof createMessageScroller>
