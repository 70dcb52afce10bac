import { createNetworkError } from '../errors'

/** A timer that is so late stood still with its device. */
const ASLEEP_MS = 5000

/**
 * Gives up a request that gets no answer: whatever waits behind it, in any tab, must go on. Each call of `heard`
 * begins the time anew.
 */
export async function withinTimeLimit<Answer>(
  limitMs: number,
  ask: (signal: AbortSignal, heard: () => void) => Promise<Answer>,
): Promise<Answer> {
  const abort = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const begin = (mayHaveSlept: boolean) => {
    const endsAt = Date.now() + limitMs
    clearTimeout(timer)
    timer = setTimeout(() => {
      // Nobody waited meanwhile. The answer may lie ready, or the browser is about to say that the line broke.
      if (mayHaveSlept && Date.now() - endsAt > ASLEEP_MS) begin(false)
      else abort.abort(createNetworkError())
    }, limitMs)
  }
  begin(true)
  try {
    return await ask(abort.signal, () => begin(true))
  } catch (failure) {
    throw abort.signal.aborted ? abort.signal.reason : failure
  } finally {
    clearTimeout(timer)
  }
}
