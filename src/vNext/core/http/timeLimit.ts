import { createNetworkError } from '../errors'

/** A timer that is so late stood still with its device. */
const ASLEEP_MS = 5000

interface Patience {
  /** The time begins anew. */
  renew(): void
  end(): void
}

/** Gives up after some time without an end, in which nobody has slept. */
export function waitAtMost(limitMs: number, giveUp: () => void): Patience {
  let timer: ReturnType<typeof setTimeout> | undefined
  const begin = (mayHaveSlept: boolean) => {
    const endsAt = Date.now() + limitMs
    clearTimeout(timer)
    timer = setTimeout(() => {
      // Nobody waited meanwhile. The answer may lie ready, or the browser is about to say that the line broke.
      if (mayHaveSlept && Date.now() - endsAt > ASLEEP_MS) begin(false)
      else giveUp()
    }, limitMs)
  }
  begin(true)
  return { renew: () => begin(true), end: () => clearTimeout(timer) }
}

/**
 * Gives up a request that gets no answer: whatever waits behind it, in any tab, must go on. Each call of `heard`
 * begins the time anew.
 */
export async function withinTimeLimit<Answer>(
  limitMs: number,
  ask: (signal: AbortSignal, heard: () => void) => Promise<Answer>,
): Promise<Answer> {
  const abort = new AbortController()
  const patience = waitAtMost(limitMs, () => abort.abort(createNetworkError()))
  try {
    return await ask(abort.signal, patience.renew)
  } catch (failure) {
    throw abort.signal.aborted ? abort.signal.reason : failure
  } finally {
    patience.end()
  }
}
