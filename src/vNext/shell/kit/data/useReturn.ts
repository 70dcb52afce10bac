import { useEffect } from 'react'
import { useLatest } from './useLatest'

/** Calls back when the user comes back to the page: much may have happened elsewhere, even a new day begun. */
export function useReturn(onReturn: () => void): void {
  const latest = useLatest(onReturn)
  useEffect(() => {
    const follow = () => {
      if (document.visibilityState === 'visible') latest.current()
    }
    document.addEventListener('visibilitychange', follow)
    return () => document.removeEventListener('visibilitychange', follow)
  }, [latest])
}
