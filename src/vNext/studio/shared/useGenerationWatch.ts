import { useEffect } from 'react'
import { type GenerationKind, setGenerationWatcher } from '../../shell/kit/inbox'

/** While a studio is open it follows what its user has ordered there itself. */
export function useGenerationWatch(userId: string, kind: GenerationKind): void {
  useEffect(() => {
    if (!userId) return
    setGenerationWatcher(userId, kind, true)
    return () => setGenerationWatcher(userId, kind, false)
  }, [userId, kind])
}
