/*
 * Shows a dot while a feature's spotlight is active for the present user. The state comes from
 * isFeatureSpotlightActive and is read again when the feature or user changes, or when a window
 * event names this feature.
 */
import { useEffect, useState } from 'react'
import { useSession } from '../../../core/contexts'
import { isFeatureSpotlightActive, SPOTLIGHT_CHANGE_EVENT, type SpotlightFeature } from '../guides/marks'
import './marks.css'

/** Gold beside the door to something new, until it was opened once. */
export function SpotlightDot({ feature }: { feature: SpotlightFeature }) {
  const userId = useSession().user?.id
  const [isActive, setIsActive] = useState(() => isFeatureSpotlightActive(feature, userId))

  useEffect(() => {
    const check = () => setIsActive(isFeatureSpotlightActive(feature, userId))
    const onChange = (event: Event) => {
      if (event instanceof CustomEvent && event.detail?.feature === feature) check()
    }
    // The initial state was read for the first feature and user only; this catches up when either
    // changes.
    check()
    window.addEventListener(SPOTLIGHT_CHANGE_EVENT, onChange)
    return () => window.removeEventListener(SPOTLIGHT_CHANGE_EVENT, onChange)
  }, [feature, userId])

  return isActive && <span className="qc-spot" aria-hidden="true" />
}
