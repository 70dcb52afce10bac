import { createNetworkError } from '../errors'

/**
 * Gives up a request that gets no answer: whatever waits behind it, in any tab, must go on. Each call of `heard`
 * begins the time anew.
 */
export async function withinTimeLimit<Answer>(
  limitMs: number,
  ask: (signal: AbortSignal, heard: () => void) => Promise<Answer>,
): Promise<Answer> {
  const abort = new AbortController()
  const begin = () => setTimeout(() => abort.abort(), limitMs)
  let timer = begin()
  const heard = () => {
    clearTimeout(timer)
    timer = begin()
  }
  try {
    return await ask(abort.signal, heard)
  } catch (failure) {
    throw abort.signal.aborted ? createNetworkError() : failure
  } finally {
    clearTimeout(timer)
  }
}
