import { runBackAction } from './backTarget'
import { parseHashRoute } from './route'

export const BACK_SWIPE_EDGE_PX = 24
export const BACK_SWIPE_MIN_DX_PX = 80
export const BACK_SWIPE_MAX_DY_PX = 60
export const BACK_SWIPE_MAX_MS = 700

export interface TouchMark {
  readonly x: number
  readonly y: number
  readonly t: number
}

export function isBackSwipe(start: TouchMark, end: TouchMark): boolean {
  return (
    start.x <= BACK_SWIPE_EDGE_PX &&
    end.t - start.t <= BACK_SWIPE_MAX_MS &&
    Math.abs(end.y - start.y) <= BACK_SWIPE_MAX_DY_PX &&
    end.x - start.x >= BACK_SWIPE_MIN_DX_PX
  )
}

/** Goes back on a swipe from the left edge, which the iPhone shell leaves to the page. */
export function installIosBackSwipe(target: Document | HTMLElement = document): () => void {
  let start: TouchMark | null = null

  const begin = (event: Event) => {
    const { touches } = event as TouchEvent
    const touch = touches.length === 1 ? touches[0] : undefined
    start = touch && touch.clientX <= BACK_SWIPE_EDGE_PX ? markOf(touch) : null
  }
  const end = (event: Event) => {
    const touch = (event as TouchEvent).changedTouches[0]
    const isBack = start && touch && isBackSwipe(start, markOf(touch))
    start = null
    if (!isBack) return
    const { path, query } = parseHashRoute(location.hash)
    runBackAction(path, query)
  }
  const forget = () => {
    start = null
  }

  const listeners = { touchstart: begin, touchend: end, touchcancel: forget }
  for (const [type, listener] of Object.entries(listeners)) {
    target.addEventListener(type, listener, { passive: true })
  }
  return () => {
    for (const [type, listener] of Object.entries(listeners)) target.removeEventListener(type, listener)
  }
}

const markOf = (touch: Touch): TouchMark => ({ x: touch.clientX, y: touch.clientY, t: Date.now() })
