import { flushSync } from 'react-dom'
import { scrollBoxOf } from './scrollBox'

/** So long after the last movement nobody scrolls any more. */
const CALM_MS = 200

/** Safari leaves it to the page to hold the view while rows above it get their real heights. */
const isHeldByBrowser = typeof CSS === 'undefined' || CSS.supports('overflow-anchor', 'auto')

/**
 * Changes a part of a list. If it begins above the view, what is below it stays in its place: the list is shifted by
 * as much as the part has grown, for setting `scrollTop` would stop a phone that is still rolling. That follows once
 * it has come to rest.
 */
export function changeSteadily(part: object, change: () => void): void {
  const held = !isHeldByBrowser && part instanceof Element ? heldBelow(part) : null
  if (!held) {
    change()
    return
  }
  const { next, list, box } = held
  const before = topOf(next)
  flushSync(change)
  const growth = topOf(next) - before
  if (Math.abs(growth) >= 1) (shifts.get(list) ?? openShift(list, box)).add(growth)
}

function heldBelow(part: Element) {
  const { parentElement: list, nextElementSibling: next } = part
  const box = scrollBoxOf(list)
  return list && next && box && topOf(part) < topOf(box) ? { next, list, box } : null
}

interface Shift {
  readonly add: (px: number) => void
}

/** Of the lists that do not stand where their box says. */
const shifts = new Map<HTMLElement, Shift>()

function openShift(list: HTMLElement, box: Element): Shift {
  const ownMargin = Number.parseFloat(getComputedStyle(list).marginTop)
  let px = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  const settle = () => {
    clearTimeout(timer)
    box.removeEventListener('scroll', onScroll)
    shifts.delete(list)
    list.style.marginTop = ''
    box.scrollTop += px
  }
  const onScroll = () => {
    clearTimeout(timer)
    // Where the list begins there is no room for it.
    if (topOf(list) + Math.max(px, 0) >= topOf(box)) return settle()
    timer = setTimeout(settle, CALM_MS)
  }
  const shift = {
    add(growth: number) {
      px += growth
      list.style.marginTop = `${ownMargin - px}px`
      onScroll()
    },
  }
  box.addEventListener('scroll', onScroll, { passive: true })
  shifts.set(list, shift)
  return shift
}

const topOf = (element: Element) => element.getBoundingClientRect().top
