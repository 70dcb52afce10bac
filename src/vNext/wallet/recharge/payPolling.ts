export const PAY_POLL_INTERVAL_MS = 3000
/** Five minutes for each order. */
export const PAY_POLL_MAX_ROUNDS = 100

export interface IntervalHost {
  setInterval(callback: () => void, ms: number): number
  clearInterval(id: number): void
}

export const windowIntervalHost = (): IntervalHost => ({
  setInterval: (callback, ms) => window.setInterval(callback, ms),
  clearInterval: id => window.clearInterval(id),
})
