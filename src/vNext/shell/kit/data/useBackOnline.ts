import { useEffect } from 'react'
import { useLatest } from './useLatest'

/** Calls back once the network is there again. */
export function useBackOnline(run: () => void): void {
  const latest = useLatest(run)
  useEffect(() => {
    const follow = () => latest.current()
    window.addEventListener('online', follow)
    return () => window.removeEventListener('online', follow)
  }, [latest])
}
