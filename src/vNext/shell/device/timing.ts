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
