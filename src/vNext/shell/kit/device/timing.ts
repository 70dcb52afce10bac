export const waitMs = (ms: number): Promise<void> => new Promise(resolve => setTimeout(resolve, ms))

/** Waits until the page was drawn `count` times; hidden pages draw nothing, so never longer than `timeoutMs`. */
export function waitFrames(count: number, timeoutMs = 120): Promise<void> {
  return new Promise(resolve => {
    let frame = 0
    const timer = setTimeout(() => {
      cancelAnimationFrame(frame)
      resolve()
    }, timeoutMs)
    const waitFor = (left: number) => {
      frame = requestAnimationFrame(() => {
        if (left > 1) return waitFor(left - 1)
        clearTimeout(timer)
        resolve()
      })
    }
    waitFor(count)
  })
}

/** Runs once the browser has nothing better to do, and within four seconds. Answers the way to call it off. */
export function whenIdle(run: () => void): () => void {
  if ('requestIdleCallback' in window) {
    const request = requestIdleCallback(run, { timeout: 4000 })
    return () => cancelIdleCallback(request)
  }
  const timer = setTimeout(run, 800)
  return () => clearTimeout(timer)
}
