import { lazy, Suspense, useSyncExternalStore } from 'react'
import { onWelcomeTourRequest, requestedWelcomeTour } from './marks'

const WelcomeTour = lazy(() => import('./WelcomeTour').then(tour => ({ default: tour.WelcomeTour })))

/**
 * Shows the tour that a page asked for. `ready` holds once the splash and the minors' notice are gone:
 * under a notice the tour would take the back gesture meant for it and count as seen.
 */
export function WelcomeTourHost({ ready }: { ready: boolean }) {
  const request = useSyncExternalStore(onWelcomeTourRequest, requestedWelcomeTour)
  if (!ready || !request) return null
  return (
    <Suspense>
      <WelcomeTour veteran={request.veteran} onFinish={request.onFinish} />
    </Suspense>
  )
}
