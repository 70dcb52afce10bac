import { type RefObject, startTransition, useEffect, useState } from 'react'

/** How far outside the view rows are already drawn. */
const MARGIN_PX = 500

type Nearness = { readonly isNear: true } | { readonly isNear: false; readonly height: number | null }

/** What came near or went away and is not yet drawn accordingly; the latest matters most. */
const waiting = new Map<object, () => void>()
let frame = 0

/** A fast scroll brings many elements at once: one change a frame keeps every frame short. */
function changeInTurn(element: object, change: () => void): void {
  waiting.delete(element)
  waiting.set(element, change)
  if (frame === 0) frame = requestAnimationFrame(changeNext)
}

function changeNext(): void {
  const [element, change] = [...waiting].at(-1) ?? []
  if (element) waiting.delete(element)
  if (change) startTransition(change)
  frame = waiting.size > 0 ? requestAnimationFrame(changeNext) : 0
}

/**
 * Whether an element is in sight or close to it, else how high it was. Where the browser cannot tell,
 * everything counts as near. Drawing what comes near may be interrupted, so that scrolling goes on meanwhile.
 */
export function useNearView(element: RefObject<Element | null>, isAlwaysNear: boolean): Nearness {
  const isWatched = !isAlwaysNear && typeof IntersectionObserver === 'function'
  const [state, setState] = useState<Nearness>(isWatched ? { isNear: false, height: null } : { isNear: true })
  useEffect(() => {
    const target = element.current
    if (!target || !isWatched) return
    let wasNear = false
    const observer = new IntersectionObserver(
      entries => {
        const entry = entries.at(-1)
        // The first report of each of hundreds that are out of sight would draw it again for nothing.
        if (!entry || !(entry.isIntersecting || wasNear)) return
        // What somebody is writing in stays, however far they scroll meanwhile.
        if (!entry.isIntersecting && target.contains(document.activeElement)) return
        wasNear = entry.isIntersecting
        const { height } = entry.boundingClientRect
        changeInTurn(target, () =>
          setState(entry.isIntersecting ? { isNear: true } : { isNear: false, height }),
        )
      },
      { root: scrollParent(target), rootMargin: `${MARGIN_PX}px 0px` },
    )
    observer.observe(target)
    return () => {
      observer.disconnect()
      waiting.delete(target)
    }
  }, [element, isWatched])
  return state
}

/** The last answer, while the page has not changed since: the lots of a long list come together and all ask. */
let answered: { readonly parent: Element | null; readonly box: Element | null } | null = null

function scrollParent({ parentElement: parent }: Element): Element | null {
  if (!answered) queueMicrotask(() => (answered = null))
  if (answered?.parent !== parent) answered = { parent, box: scrollBoxOf(parent) }
  return answered.box
}

function scrollBoxOf(element: Element | null): Element | null {
  for (let parent = element; parent; parent = parent.parentElement) {
    const scrolls = parent.scrollHeight > parent.clientHeight + 1
    if (scrolls && /auto|scroll/.test(getComputedStyle(parent).overflowY)) return parent
  }
  return null
}
