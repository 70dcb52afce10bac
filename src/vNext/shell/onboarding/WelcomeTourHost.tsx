import { useEffect, useSyncExternalStore } from 'react'
import { onWelcomeTourRequest, requestedWelcomeTour } from '../kit/guides/marks'
import { LazyPart, lazyPart } from '../kit/ui/LazyPart'

const WelcomeTour = lazyPart(() => import('./WelcomeTour'), 'WelcomeTour')

/**
 * Shows the tour that a page asked for. `ready` holds once the splash and the minors' notice are gone:
 * under a notice the tour would take the back gesture meant for it and count as seen.
 */
export function WelcomeTourHost({ ready }: { ready: boolean }) {
  const request = useSyncExternalStore(onWelcomeTourRequest, requestedWelcomeTour)
  const isWanted = request !== null
  // Fetched under the notice, it takes its place at once and does not interrupt the first words.
  useEffect(() => {
    if (isWanted) WelcomeTour.preload().catch(() => {})
  }, [isWanted])
  if (!ready || !request) return null
  return <LazyPart source={WelcomeTour} veteran={request.veteran} onFinish={request.onFinish} />
}
