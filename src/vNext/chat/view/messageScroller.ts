import type { ChatItem } from '../../core/api/types'
import { prefersReducedMotion } from '../../shell/ui'
import {
  answerTop,
  distanceToEnd,
  FAR_PX,
  type Followed,
  followChange,
  previousTop,
  type ScrollPlace,
  STICK_PX,
} from './scrollRules'

/** A smooth scroll that has not moved by then never will. */
const GLIDE_CHECK_MS = 120
const SAME_PLACE_PX = 2

const USER_GESTURES = ['wheel', 'touchstart', 'pointerdown', 'keydown'] as const

export const rowOf = (region: HTMLElement, itemId: string): HTMLElement | null =>
  region.querySelector(`[data-mid="${CSS.escape(itemId)}"]`)

/** Where an element begins in the region's content. */
const topIn = (region: HTMLElement, element: HTMLElement): number =>
  element.getBoundingClientRect().top - region.getBoundingClientRect().top + region.scrollTop

const placeOf = ({ scrollTop, clientHeight, scrollHeight }: HTMLElement): ScrollPlace => ({
  top: scrollTop,
  viewHeight: clientHeight,
  contentHeight: scrollHeight,
})

type ScrollListener = (place: ScrollPlace, previousTop: number, isFar: boolean) => void

/** Keeps the list of messages where its reader wants it. */
export function createMessageScroller(region: HTMLElement, onScroll: ScrollListener) {
  /** The view goes along with what is new; the user's own scrolling decides. */
  let sticks = true
  let followed: Followed | null = null
  /** The view was brought to the end and stays there while pictures and formulas take their room. */
  let restsAtEnd = true
  let place = placeOf(region)
  /** Where the last scroll of our own leads; its events say nothing about the user. */
  let ownTop: number | null = null
  let glideCheck: ReturnType<typeof setTimeout> | undefined
  let firstRow: { readonly id: string; readonly top: number } | null = null

  const moveTo = (top: number) => {
    const before = region.scrollTop
    region.scrollTop = top
    // The region stops at its ends, and tells of no scroll that led nowhere; one that led here may still be told of.
    if (region.scrollTop !== before) ownTop = region.scrollTop
    else if (ownTop !== before) ownTop = null
  }
  const moveToEnd = () => {
    moveTo(region.scrollHeight)
    restsAtEnd = true
  }

  function glideTo(target: number): void {
    clearTimeout(glideCheck)
    const start = region.scrollTop
    const top = Math.max(0, Math.min(target, region.scrollHeight - region.clientHeight))
    if (Math.abs(top - start) <= SAME_PLACE_PX) return
    if (prefersReducedMotion()) {
      moveTo(top)
      return
    }
    ownTop = top
    region.scrollTo({ top, behavior: 'smooth' })
    glideCheck = setTimeout(() => {
      if (Math.abs(region.scrollTop - start) < SAME_PLACE_PX) moveTo(top)
    }, GLIDE_CHECK_MS)
  }

  const handleScroll = () => {
    const { top: before, contentHeight } = place
    place = placeOf(region)
    // The browser scrolls, too, to hold the text in place while something above it grows.
    const isHeld = restsAtEnd && place.contentHeight !== contentHeight
    // A late event that moved nothing is nobody's scrolling.
    const isOwn = ownTop !== null || isHeld || place.top === before
    if (ownTop !== null && Math.abs(place.top - ownTop) <= SAME_PLACE_PX) ownTop = null
    if (!isOwn) {
      sticks = distanceToEnd(place) < STICK_PX
      restsAtEnd &&= sticks
    }
    onScroll(place, before, distanceToEnd(place) > FAR_PX)
  }

  const forgetOwnScroll = () => {
    ownTop = null
  }

  /** What a press opens in place must not push itself away. */
  const handlePress = () => {
    restsAtEnd = false
  }

  const handleResize = () => {
    const { viewHeight } = place
    if (sticks && restsAtEnd) moveToEnd()
    // The on-screen keyboard takes room from below: what stood above it stays above it.
    else if (sticks && region.clientHeight < viewHeight)
      moveTo(region.scrollTop + viewHeight - region.clientHeight)
    place = placeOf(region)
    onScroll(place, place.top, distanceToEnd(place) > FAR_PX)
  }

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
  region.addEventListener('scrollend', forgetOwnScroll)
  region.addEventListener('click', handlePress, { capture: true })
  for (const gesture of USER_GESTURES) region.addEventListener(gesture, forgetOwnScroll, { passive: true })

  const rowTops = () => [...region.querySelectorAll<HTMLElement>('[data-mid]')].map(row => topIn(region, row))

  /** Older messages came in above: the reader's place moves down with them. */
  function keepPlace(items: readonly ChatItem[]): boolean {
    const known = firstRow
    const first = items[0]
    const row = known && first && known.id !== first.id ? rowOf(region, known.id) : null
    if (!known || !row) return false
    moveTo(place.top + topIn(region, row) - known.top)
    return true
  }

  function rememberFirstRow(items: readonly ChatItem[]): void {
    const id = items[0]?.id
    if (id === firstRow?.id) return
    const row = id === undefined ? null : rowOf(region, id)
    firstRow = id !== undefined && row ? { id, top: topIn(region, row) } : null
  }

  return {
    /** Another conversation is shown: its end first. */
    reset() {
      sticks = true
      restsAtEnd = true
      followed = null
      firstRow = null
    },

    /** Called after every change of the messages, before it is painted. */
    follow(items: readonly ChatItem[]) {
      if (items.length === 0) {
        // A new chat begins at the top of its start screen.
        this.reset()
        restsAtEnd = false
        moveTo(0)
        return
      }
      const isGrown = keepPlace(items)
      const last = items.at(-1)
      const what = followChange(items, followed)
      if (what === 'answer' && last) followed = { id: last.id, isRunning: true }
      else followed = what === 'rest' && followed ? { id: last?.id ?? followed.id, isRunning: false } : null

      if (sticks && !isGrown) {
        if (what === 'end') moveToEnd()
        // What went wrong, and the way to try again, must be seen.
        if (last && (what === 'answer' || (what === 'rest' && last.status === 'failed'))) {
          restsAtEnd = false
          const row = rowOf(region, last.id)
          if (!row) moveToEnd()
          else {
            const top = answerTop(topIn(region, row), placeOf(region))
            if (top > region.scrollTop) moveTo(top)
          }
        }
      }
      rememberFirstRow(items)
      place = placeOf(region)
    },

    /** The user asked something: wherever they were reading, the view goes to their question. */
    goOn() {
      sticks = true
      followed = null
      moveToEnd()
    },

    /** Something was added below the last message: shown to those who have that message's end in sight. */
    followEnd() {
      const last = [...region.querySelectorAll('[data-mid]')].at(-1)
      const isRead = last && last.getBoundingClientRect().bottom <= region.getBoundingClientRect().bottom
      if (sticks && isRead) moveToEnd()
    },

    toTop() {
      sticks = false
      glideTo(0)
    },

    toPrevious() {
      sticks = false
      glideTo(previousTop(rowTops(), region.scrollTop))
    },

    toEnd() {
      sticks = true
      glideTo(region.scrollHeight)
    },

    toRow(row: HTMLElement, gap: number) {
      sticks = false
      restsAtEnd = false
      glideTo(topIn(region, row) - gap)
    },

    stop() {
      clearTimeout(glideCheck)
      sizes.disconnect()
      contents.disconnect()
      region.removeEventListener('scroll', handleScroll)
      region.removeEventListener('scrollend', forgetOwnScroll)
      region.removeEventListener('click', handlePress, { capture: true })
      for (const gesture of USER_GESTURES) region.removeEventListener(gesture, forgetOwnScroll)
    },
  }
}

export type MessageScroller = ReturnType<typeof createMessageScroller>
