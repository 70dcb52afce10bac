/** The time and the waits of the demo backend. Tests hand in one that does not really wait. */
export interface DemoClock {
  now(): number
  wait(ms: number, signal?: AbortSignal | null): Promise<void>
}

export const abortFailure = () => new DOMException('Aborted', 'AbortError')

export function mockDelay(ms: number, signal?: AbortSignal | null): Promise<void> {
  return new Promise((resolve, reject) => {
    if (signal?.aborted) {
      reject(abortFailure())
      return
    }
    const stop = () => {
      clearTimeout(timer)
      reject(abortFailure())
    }
    const timer = setTimeout(() => {
      signal?.removeEventListener('abort', stop)
      resolve()
    }, ms)
    signal?.addEventListener('abort', stop, { once: true })
  })
}

export const deviceClock: DemoClock = { now: () => Date.now(), wait: mockDelay }

/** A clock that stands still until it is moved; waits end at once and are noted in `waits`. */
export interface StillClock extends DemoClock {
  readonly waits: number[]
  advance(ms: number): void
}

export function createStillClock(start: string | number = '2026-09-15T10:00:00+08:00'): StillClock {
  let time = new Date(start).getTime()
  const waits: number[] = []
  return {
    waits,
    now: () => time,
    advance(ms) {
      time += ms
    },
    async wait(ms, signal) {
      if (signal?.aborted) throw abortFailure()
      waits.push(ms)
      await null
      if (signal?.aborted) throw abortFailure()
    },
  }
}
