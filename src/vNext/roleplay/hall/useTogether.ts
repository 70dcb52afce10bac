import { useEffect, useState } from 'react'
import type { AsyncResourceState } from '../../shell/kit/data/useAsyncResource'

const PATIENCE_MS = 600

const isSettled = ({ status, data }: AsyncResourceState<unknown>) =>
  status !== 'loading' || data !== undefined

/**
 * Whether the cards of a hall may appear. They wait a moment for what stands above them, which would
 * otherwise push them away from under the user's finger.
 */
export function useTogether(
  cards: AsyncResourceState<unknown>,
  ...above: readonly AsyncResourceState<unknown>[]
): boolean {
  const [isLate, setIsLate] = useState(false)
  const isThere = isSettled(cards)
  const isComplete = above.every(isSettled)
  useEffect(() => {
    if (!isThere || isComplete) return
    const timer = setTimeout(() => setIsLate(true), PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [isThere, isComplete])
  return isThere && (isComplete || isLate)
}
