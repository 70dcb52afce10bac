import { type RefObject, useCallback, useEffect, useRef, useState } from 'react'
import { changeInTurn, forgetChange } from './changesInTurn'
import { isInUse, stopWaiting, whenFree } from './rowsInUse'
import { scrollBoxOf } from './scrollBox'

/** How far outside the view rows are already drawn. */
const MARGIN_PX = 128

export type Nearness = { readonly isNear: true } | { readonly isNear: false; readonly height: number | null }
const NEAR: Nearness = { isNear: true }

/**
 * Whether an element is in sight or close to it, else how high it was. Where the browser cannot tell,
 * everything counts as near.
 */
export function useNearView(
  element: RefObject<Element | null>,
  isAlwaysNear: boolean,
  /** Drawn at once, before the browser tells. */
  isNearAtFirst = false,
  /** From an earlier time. */
  knownHeight: number | null = null,
): Nearness {
  const isWatched = !isAlwaysNear && typeof IntersectionObserver === 'function'
  const [state, setState] = useState<Nearness>(
    isWatched && !isNearAtFirst ? { isNear: false, height: knownHeight } : NEAR,
  )
  // A long list may become a short one while some of it is out of sight.
  if (!isWatched && !state.isNear) setState(NEAR)
  /** What the last report asked for, drawn or still waiting for its turn. */
  const wasNear = useRef(state.isNear)
  useEffect(() => {
    const target = element.current
    if (!target) return
    if (!isWatched) {
      wasNear.current = true
      return
    }
    const stopWatching = watch(target, ({ isIntersecting, boundingClientRect: { height } }) => {
      // The first report of each of hundreds that are out of sight would draw it again for nothing.
      if (!(isIntersecting || wasNear.current)) return
      stopWaiting(target)
      const putAway = () => {
        wasNear.current = false
        changeInTurn(target, 'leaving', () => setState({ isNear: false, height }))
      }
      if (isIntersecting) {
        wasNear.current = true
        changeInTurn(target, 'coming', () => setState(NEAR))
      } else if (isInUse(target)) whenFree(target, putAway)
      else putAway()
    })
    return () => {
      stopWatching()
      stopWaiting(target)
      forgetChange(target)
    }
  }, [element, isWatched])
  return state
}

/**
 * Whether an element has been in sight or close to it since it was put away for the last time, or may not be told
 * apart; and the way to put it away, or to say that it is wanted.
 */
export function useCameNear(
  element: RefObject<Element | null>,
  isNearAtFirst: boolean,
): readonly [cameNear: boolean, tell: (cameNear: boolean) => void] {
  const [cameNear, setCameNear] = useState(isNearAtFirst || typeof IntersectionObserver !== 'function')
  const tell = useCallback(
    (cameNear: boolean) => setCameNear(cameNear || typeof IntersectionObserver !== 'function'),
    [],
  )
  useEffect(() => {
    const target = element.current
    if (!target || cameNear) return
    const stopWatching = watch(target, ({ isIntersecting }) => {
      if (isIntersecting) changeInTurn(target, 'coming', () => setCameNear(true))
    })
    return () => {
      stopWatching()
      forgetChange(target)
    }
  }, [element, cameNear])
  return [cameNear, tell]
}

type Report = (entry: IntersectionObserverEntry) => void

interface Watch {
  readonly observer: IntersectionObserver
  readonly reports: Map<Element, Report>
}

/** By the box that scrolls: with an observer for each of its hundreds of lots, every frame would measure it as often. */
const watches = new Map<Element | null, Watch>()

/** What has come since the last frame, and the way to observe it within its box. */
const arrivals = new Map<Element, (box: Element | null) => void>()

function watch(target: Element, report: Report): () => void {
  let stop = () => void arrivals.delete(target)
  // Which box scrolls shows only in a page that is laid out, and that is a frame's work.
  if (arrivals.size === 0) requestAnimationFrame(observeArrivals)
  arrivals.set(target, box => {
    const { observer, reports } = watches.get(box) ?? openWatch(box)
    reports.set(target, report)
    observer.observe(target)
    stop = () => {
      observer.unobserve(target)
      reports.delete(target)
      if (reports.size === 0) watches.delete(box)
    }
  })
  return () => stop()
}

function observeArrivals(): void {
  // The lots of a long list come together: one of them asks for all.
  const boxes = new Map<Element | null, Element | null>()
  for (const [target, observe] of arrivals) {
    const parent = target.parentElement
    const box = boxes.has(parent) ? (boxes.get(parent) ?? null) : scrollBoxOf(parent)
    boxes.set(parent, box)
    observe(box)
  }
  arrivals.clear()
}

function openWatch(box: Element | null): Watch {
  const reports = new Map<Element, Report>()
  const observer = new IntersectionObserver(
    entries => {
      // On a busy page one element may report twice: only where it is now counts.
      const latest = new Map(entries.map(entry => [entry.target, entry]))
      // The last to report is drawn first: after a jump the rows appear from above.
      for (const [target, entry] of [...latest].toReversed()) reports.get(target)?.(entry)
    },
    { root: box, rootMargin: `${MARGIN_PX}px 0px` },
  )
  const opened = { observer, reports }
  watches.set(box, opened)
  return opened
}
