import { useEffect } from 'react'
import { whenIdle } from '../device/timing'
import { parseHashRoute } from '../routing/route'
import { isProtectedPath, isRoutePath, type RoutePath } from '../routing/routeInfo'
import { pageAt } from './pages'

// The ones that people open next; the admin console and rare pages load when asked for.
const LIKELY_NEXT: readonly RoutePath[] = [
  '/chat',
  '/me',
  '/wallet',
  '/images',
  '/videos',
  '/roles',
  '/tavern',
  '/usage',
  '/keys',
  '/overview',
]

/** Fetches the page that the start leads to while the client is being made. */
export function preloadFirstPage(isSignedIn: boolean): void {
  const { path } = parseHashRoute(location.hash)
  const first = isRoutePath(path) ? path : '/chat'
  // Should it fail, it is fetched, and its failure reported, when it is to be shown.
  pageAt(isSignedIn || !isProtectedPath(first) ? first : '/login')
    .preload()
    .catch(() => {})
}

/** Fetches the likely next pages while the browser has nothing better to do. */
export function usePagesAhead(enabled: boolean): void {
  useEffect(() => {
    if (!enabled || savesData()) return
    let cancelled = false
    const waiting = [...LIKELY_NEXT]
    const fetchNext = async () => {
      const path = waiting.shift()
      if (!path || cancelled) return
      // A page that cannot be fetched now is fetched, and its failure reported, when it is opened.
      await pageAt(path)
        .preload()
        .catch(() => {})
      whenIdle(fetchNext)
    }
    whenIdle(fetchNext)
    return () => {
      cancelled = true
    }
  }, [enabled])
}

const savesData = () =>
  'connection' in navigator && (navigator.connection as { saveData?: boolean } | undefined)?.saveData === true
