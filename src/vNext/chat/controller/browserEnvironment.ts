import type { ChatClock } from './chatCore'

export const browserClock: ChatClock = {
  now: Date.now,
  after(ms, run) {
    const timer = setTimeout(run, ms)
    return () => clearTimeout(timer)
  },
  onNextFrame(run) {
    const frame = requestAnimationFrame(run)
    return () => cancelAnimationFrame(frame)
  },
}

/** Whenever the device is online again or the page becomes visible. */
export function onPageReturn(run: () => void): () => void {
  const runIfVisible = () => {
    if (document.visibilityState === 'visible') run()
  }
  window.addEventListener('online', run)
  document.addEventListener('visibilitychange', runIfVisible)
  return () => {
    window.removeEventListener('online', run)
    document.removeEventListener('visibilitychange', runIfVisible)
  }
}
