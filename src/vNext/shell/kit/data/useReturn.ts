import { useEffect } from 'react'
import { useLatest } from './useLatest'

/** Calls back whenever the page is seen again, until the returned function is called. */
export function onReturn(run: () => void): () => void {
  const follow = () => {
    if (document.visibilityState === 'visible') run()
  }
  document.addEventListener('visibilitychange', follow)
  return () => document.removeEventListener('visibilitychange', follow)
}

/** Calls back when the user comes back to the page: much may have happened elsewhere, even a new day begun. */
export function useReturn(run: () => void): void {
  const latest = useLatest(run)
  useEffect(() => onReturn(() => latest.current()), [latest])
}
