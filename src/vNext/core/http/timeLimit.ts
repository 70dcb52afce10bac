import { createNetworkError } from '../errors'

/** Gives up a request that gets no answer: whatever waits behind it, in any tab, must go on. */
export async function withinTimeLimit<Answer>(
  limitMs: number,
  ask: (signal: AbortSignal) => Promise<Answer>,
): Promise<Answer> {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), limitMs)
  try {
    return await ask(abort.signal)
  } catch (failure) {
    throw abort.signal.aborted ? createNetworkError() : failure
  } finally {
    clearTimeout(timer)
  }
}
