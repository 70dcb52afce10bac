import { useEffect, useRef } from 'react'
import { loadNativeSse } from '../../core/device/nativeSse'
import { isNativeApp } from '../../core/device/platform'
import { isOnboardingDone } from '../kit/guides/marks'

/** Asks once, and only when nothing else wants the new user's attention. */
export function useNotificationPermission(userId: string | null, isCalm: boolean): void {
  const asked = useRef(false)
  useEffect(() => {
    if (asked.current || !userId || !isCalm || !isNativeApp() || !isOnboardingDone(userId)) return
    asked.current = true
    loadNativeSse()
      .then(({ requestNotifPermission }) => requestNotifPermission?.())
      .catch(() => {
        // Refused or missing: the app works without notifications.
      })
  }, [userId, isCalm])
}
