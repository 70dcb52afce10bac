import { onReturn } from '../../shell/kit/data/useReturn'
import type { ChatClock } from './chatCore'

/** Nobody reads faster, and each update of a long answer costs a slow phone more than one picture. */
const LEAST_PAUSE_MS = 50

let lastFrame = Number.NEGATIVE_INFINITY

export const browserClock: ChatClock = {
  now: Date.now,
  after(ms, run) {
    const timer = setTimeout(run, ms)
    return () => clearTimeout(timer)
  },
  onNextFrame(run) {
    let frame = 0
    const ask = () => {
      frame = requestAnimationFrame(() => {
        lastFrame = performance.now()
        run()
      })
    }
    // A picture takes some time itself: asked for a little early, it comes when the pause is over.
    const wait = lastFrame + LEAST_PAUSE_MS - performance.now() - 8
    const timer = wait > 0 ? setTimeout(ask, wait) : undefined
    if (timer === undefined) ask()
    return () => {
      clearTimeout(timer)
      cancelAnimationFrame(frame)
    }
  },
}

/** Whenever the device is online again or the page becomes visible. */
export function onPageReturn(run: () => void): () => void {
  window.addEventListener('online', run)
  const forget = onReturn(run)
  return () => {
    window.removeEventListener('online', run)
    forget()
  }
}

/** Whenever the browser is about to leave the page; it breaks off its lines first. Answers the way to unsubscribe. */
export function onPageLeave(run: () => void): () => void {
  window.addEventListener('beforeunload', run)
  return () => window.removeEventListener('beforeunload', run)
}
