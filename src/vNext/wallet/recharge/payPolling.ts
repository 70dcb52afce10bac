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

interface PayStatusPollerOptions {
  /** Whether the order is paid. A failure only costs this question. */
  readonly probe: (orderNo: string) => Promise<boolean>
  readonly onPaid: (orderNo: string) => void
  readonly onGiveUp?: (orderNo: string) => void
  readonly timers?: IntervalHost
}

/** Asks again and again whether orders are paid, each on a timer of its own. */
export interface PayStatusPoller {
  /** Begins anew for an order that is followed already; does nothing while suspended. */
  start(orderNo: string): void
  stop(orderNo: string): void
  /** Allows starts again; what was followed before must be started again. */
  resume(): void
  suspend(): void
  /** The orders followed just now. */
  polling(): string[]
}

export function createPayStatusPoller({
  probe,
  onPaid,
  onGiveUp,
  timers = windowIntervalHost(),
}: PayStatusPollerOptions): PayStatusPoller {
  const runs = new Map<string, { readonly timer: number }>()
  let isSuspended = false

  function stop(orderNo: string) {
    const run = runs.get(orderNo)
    if (run) timers.clearInterval(run.timer)
    runs.delete(orderNo)
  }

  return {
    stop,
    polling: () => [...runs.keys()],
    resume: () => {
      isSuspended = false
    },
    suspend: () => {
      isSuspended = true
      for (const orderNo of [...runs.keys()]) stop(orderNo)
    },

    start: orderNo => {
      if (isSuspended) return
      stop(orderNo)
      let rounds = 0
      const ask = async () => {
        rounds += 1
        if (rounds > PAY_POLL_MAX_ROUNDS) {
          stop(orderNo)
          onGiveUp?.(orderNo)
          return
        }
        const isPaid = await probe(orderNo).catch(() => false)
        // A slow answer may come after a later one, or after the order was let go.
        if (!isPaid || runs.get(orderNo) !== run) return
        stop(orderNo)
        onPaid(orderNo)
      }
      const run = { timer: timers.setInterval(() => void ask(), PAY_POLL_INTERVAL_MS) }
      runs.set(orderNo, run)
    },
  }
}
