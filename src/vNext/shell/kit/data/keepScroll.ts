import { isAlike, type KeptPlace, readKept, writeKept } from './keptViews'

/** Where a box stands: by its pixels and, in a long list, by the rows at its upper edge. */
interface Standing {
  readonly top: number
  /** Counts the lots of rows in the box; -1 without any. */
  readonly lot: number
  /** How far the upper edge is below the beginning of the lot. */
  readonly below: number
}

const AT_TOP: Standing = { top: 0, lot: -1, below: 0 }
// Rows far out of sight have guessed heights, so that pixels alone would lead elsewhere.
const LOTS = '.qc-row-lot, tbody'
/** Lots that nobody has scrolled to yet stand together in one element, which says how many they are. */
const countOf = (element: Element) => Number((element instanceof HTMLElement && element.dataset.lots) || 1)

const WRITE_EVERY_MS = 250
/** So long after the content has grown for the last time the old place is given up. */
const PATIENCE_MS = 5000
/** So long the rows around the place may take to get their real heights. */
const SETTLE_MS = 1000
/** By these the user takes over. */
const USER_EVENTS = ['wheel', 'pointerdown', 'keydown'] as const

/** Brings a box back to where it stood, and remembers from then on where it stands. Answers the way to stop. */
export function keepScroll(box: HTMLElement, place: KeptPlace): () => void {
  box.dataset.keptScroll = ''
  const stored = readKept(place)
  const way = isAlike(stored, AT_TOP) && stored.top > 0 ? returnTo(box, stored) : null
  const stopWatching = watchScroll(box, () => {
    // A place on the way is none that the user has chosen.
    if (!way?.isOpen()) writeKept(place, standingOf(box))
  })
  return () => {
    stopWatching()
    way?.end()
  }
}

/** Those of a kept box within the box move by themselves and say nothing of its place. */
const lotsOf = (box: HTMLElement) =>
  [...box.querySelectorAll(LOTS)].filter(lot => lot.closest('[data-kept-scroll]') === box)

function standingOf(box: HTMLElement): Standing {
  const top = Math.round(box.scrollTop)
  const edge = box.getBoundingClientRect().top
  const lots = lotsOf(box)
  const place = firstBelow(lots, edge)
  if (place < 0) return { top, lot: -1, below: 0 }
  const lot = lots.slice(0, place).reduce((count, element) => count + countOf(element), 0)
  const start = lots[place]?.getBoundingClientRect().top ?? edge
  return { top, lot, below: Math.round(edge - start) }
}

/** The place of the first lot that ends below the edge, or -1. Measures few of them: this runs while one scrolls. */
function firstBelow(lots: readonly Element[], edge: number): number {
  let [from, to] = [0, lots.length]
  while (from < to) {
    const middle = (from + to) >> 1
    const { bottom } = lots[middle]?.getBoundingClientRect() ?? { bottom: edge }
    if (bottom > edge) to = middle
    else from = middle + 1
  }
  return from < lots.length ? from : -1
}

/** What `scrollTop` that is now, or null while the rows are not there. */
function topOf({ top, lot, below }: Standing, box: HTMLElement): number | null {
  if (lot < 0) return top
  let before = 0
  const element = lotsOf(box).find(element => {
    const isThere = lot < before + countOf(element)
    if (!isThere) before += countOf(element)
    return isThere
  })
  if (!element) return null
  const { top: start, height } = element.getBoundingClientRect()
  // Within a stretch the place is a guess, until the way there has opened it.
  const within = (height * (lot - before)) / countOf(element)
  // A lot that is not drawn yet may be lower than it was: only one that stays close to the view is drawn.
  const into = Math.min(below, height - within)
  return box.scrollTop + start + within - box.getBoundingClientRect().top + into
}

/** Waits for the content, which comes later than its page and in portions. */
function returnTo(box: HTMLElement, standing: Standing) {
  const end = new AbortController()
  const { signal } = end
  let patience: ReturnType<typeof setTimeout> | undefined
  let furthest = -1
  const waitAnother = (ms: number) => {
    clearTimeout(patience)
    patience = setTimeout(() => end.abort(), ms)
  }

  const approach = () => {
    const reach = box.scrollHeight - box.clientHeight
    const exact = topOf(standing, box)
    const top = exact ?? standing.top
    // As soon as some of what was in sight is there; the box goes no further than it can.
    if (reach > top - box.clientHeight) box.scrollTop = top
    if (reach <= furthest) return
    furthest = reach
    const isThere = exact !== null && reach >= exact - 1
    waitAnother(isThere ? SETTLE_MS : PATIENCE_MS)
  }

  const content = new MutationObserver(approach)
  // What comes gets its real height only with the next frame.
  const sizes = typeof ResizeObserver === 'function' ? new ResizeObserver(approach) : null
  for (const part of box.children) sizes?.observe(part)
  // The browser would hold on to what is in sight on the way.
  box.style.overflowAnchor = 'none'
  signal.addEventListener('abort', () => {
    content.disconnect()
    sizes?.disconnect()
    clearTimeout(patience)
    box.style.overflowAnchor = ''
  })
  content.observe(box, { subtree: true, childList: true, characterData: true, attributeFilter: ['style'] })
  // Pictures tell of themselves, but only on their way down to them.
  box.addEventListener('load', approach, { capture: true, signal })
  for (const type of USER_EVENTS) {
    addEventListener(type, () => end.abort(), { capture: true, passive: true, signal })
  }
  approach()
  return { isOpen: () => !signal.aborted, end: () => end.abort() }
}

/** Calls a few times a second while the box is scrolled, and once more before the page is gone. */
function watchScroll(box: HTMLElement, onScrolled: () => void): () => void {
  const end = new AbortController()
  const { signal } = end
  let timer: ReturnType<typeof setTimeout> | undefined

  const tellNow = () => {
    if (timer === undefined) return
    clearTimeout(timer)
    timer = undefined
    onScrolled()
  }
  const onScroll = () => {
    timer ??= setTimeout(tellNow, WRITE_EVERY_MS)
  }
  box.addEventListener('scroll', onScroll, { passive: true, signal })
  addEventListener('pagehide', tellNow, { signal })
  document.addEventListener('visibilitychange', tellNow, { signal })
  return () => {
    tellNow()
    end.abort()
  }
}
