import { useCallback, useLayoutEffect, useRef } from 'react'

/**
 * For what comes after an `await`: `startRun()` gives the question "is this run still wanted?". The answer
 * is no once a newer run has started, the subject (a conversation, a filter) has changed or the screen is gone.
 */
export function useRunGuard(subject?: unknown): () => () => boolean {
  const current = useRef<object | null>(null)
  const isGone = useRef(false)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of subject ends the run.
  useLayoutEffect(() => {
    isGone.current = false
    return () => {
      isGone.current = true
      current.current = null
    }
  }, [subject])

  return useCallback(() => {
    const run = {}
    if (!isGone.current) current.current = run
    return () => current.current === run
  }, [])
}
