import { type DependencyList, useEffect } from 'react'
import { useDependencies } from '../../../shell/kit/data/useDependencies'
import { useLatest } from '../../../shell/kit/data/useLatest'
import { onReturn } from '../../../shell/kit/data/useReturn'
import { isPageHidden } from '../../../shell/kit/inbox'

/**
 * Asks again and again while somebody looks, and at once when they come back. A cycle never begins before
 * the last one has ended; `isWanted` tells it whether to go on after each answer.
 */
export function useVisiblePoll(
  cycle: (isWanted: () => boolean) => Promise<void>,
  intervalMs: number,
  dependencies: DependencyList,
): void {
  const latest = useLatest(cycle)
  const subject = useDependencies(dependencies)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another subject ends the cycle that runs.
  useEffect(() => {
    let isOpen = true
    let isRunning = false
    const run = async () => {
      if (isRunning || isPageHidden()) return
      isRunning = true
      try {
        await latest.current(() => isOpen)
      } finally {
        isRunning = false
      }
    }
    const start = () => void run()
    const timer = setInterval(start, intervalMs)
    const forget = onReturn(start)
    return () => {
      isOpen = false
      clearInterval(timer)
      forget()
    }
  }, [latest, intervalMs, subject])
}
