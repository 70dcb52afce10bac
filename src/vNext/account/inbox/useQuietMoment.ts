import { useEffect, useState } from 'react'
import { isPageFree } from '../../shell/kit/guides/freePage'
import { useWriting } from '../../shell/kit/guides/useWriting'
import { isPageHidden } from '../../shell/kit/inbox'

const LOOK_AGAIN_MS = 1000

/**
 * False while `isWanted` waits for a moment at which it disturbs nobody: the page in sight, no surface open, no
 * half-written text under the cursor. Once it has come it stays.
 */
export function useQuietMoment(isWanted: boolean, userId: string | undefined): boolean {
  const [hasCome, setHasCome] = useState(false)
  const isWaiting = isWanted && !hasCome
  const isWriting = useWriting()

  useEffect(() => {
    if (!isWaiting) return
    const look = () => {
      if (!isPageHidden() && isPageFree(userId) && !isWriting()) setHasCome(true)
    }
    const timer = setInterval(look, LOOK_AGAIN_MS)
    return () => clearInterval(timer)
  }, [isWaiting, isWriting, userId])

  return hasCome
}
