import { useEffect } from 'react'
import { setGenerationWatcher } from '../../shell/kit/inbox'

/** While the studio is open it follows the user's videos itself. */
export function useVideoWatch(userId: string): void {
  useEffect(() => {
    if (!userId) return
    setGenerationWatcher(userId, 'video', true)
    return () => setGenerationWatcher(userId, 'video', false)
  }, [userId])
}
