import { useCallback, useState } from 'react'
import { useEndOfList } from './nearView'

const STEP = 60

/** The beginning of a long list; more of it as its end comes near. Another `resetKey` starts at the top. */
export function useProgressiveList<T>(items: readonly T[], resetKey: string, step = STEP) {
  const [drawn, setDrawn] = useState({ resetKey, count: step })
  const count = drawn.resetKey === resetKey ? drawn.count : step
  // A new function after every step, so that an end that is still near is told of again.
  const loadMore = useCallback(() => setDrawn({ resetKey, count: count + step }), [resetKey, count, step])
  const sentinelRef = useEndOfList(loadMore)
  return { visible: items.slice(0, count), hasMore: items.length > count, sentinelRef, loadMore }
}
