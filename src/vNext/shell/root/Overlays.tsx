import { Component, type ReactNode, useState, useSyncExternalStore } from 'react'
import {
  AnnouncementPopup,
  GenerationDoneBanner,
  GenerationTaskWatcher,
  InboxPoller,
} from '../../account/overlays'
import type { User } from '../../core/api/types'
import { logDiagnostic } from '../../core/diagnostics/log'
import { isBusyKey, ONBOARDING_GUIDE_BUSY_KEY, onBusyChange } from '../../core/flags/busy'
import { InstallAppBanner } from '../install/InstallAppBanner'
import { isMinorNoticeAcked, MinorProtectionNotice } from '../install/MinorProtectionNotice'
import { AUTH_ROUTES } from '../kit/routing/routeInfo'
import { LazyPart, lazyPart } from '../kit/ui/LazyPart'
import { WelcomeTourHost } from '../onboarding/WelcomeTourHost'
import { useNotificationPermission } from './notificationPermission'

const CoachMarks = lazyPart(() => import('../onboarding/CoachMarks'), 'CoachMarks')

interface OverlaysProps {
  readonly path: string
  readonly user: User | null
  readonly splashDone: boolean
}

const isTourRunning = () => isBusyKey(ONBOARDING_GUIDE_BUSY_KEY)

/** What may lie over any page. None of it covers a sign-in form. */
export function Overlays({ path, user, splashDone }: OverlaysProps) {
  const [isMinorNoticeDone, setMinorNoticeDone] = useState(isMinorNoticeAcked)
  const [isMinorNoticeClosed, setMinorNoticeClosed] = useState(isMinorNoticeDone)
  const tourRunning = useSyncExternalStore(onBusyChange, isTourRunning)
  const suppressed = AUTH_ROUTES.includes(path) || user?.mustChangePassword === true
  const announces = user !== null && splashDone && isMinorNoticeDone && !tourRunning && !suppressed
  const [isAnnounced, setIsAnnounced] = useState(false)
  useNotificationPermission(user?.id ?? null, splashDone && isMinorNoticeDone && !tourRunning)

  return (
    <>
      {splashDone && !isMinorNoticeDone && !suppressed && (
        <SilentBoundary name="minors-notice">
          <MinorProtectionNotice
            onAcked={() => setMinorNoticeDone(true)}
            onClosed={() => setMinorNoticeClosed(true)}
          />
        </SilentBoundary>
      )}
      {user && splashDone && !tourRunning && !suppressed && (
        <SilentBoundary name="install-banner">
          <InstallAppBanner />
        </SilentBoundary>
      )}
      {user && !suppressed && (
        <SilentBoundary name="welcome-tour">
          {/* One thing at a time: a tour under the notice would be closed by the notice's Escape. */}
          <WelcomeTourHost ready={splashDone && (isMinorNoticeDone || isMinorNoticeClosed)} />
        </SilentBoundary>
      )}
      {user && (
        <SilentBoundary name="inbox">
          <LazyPart source={InboxPoller} ahead userId={user.id} />
        </SilentBoundary>
      )}
      {announces && (
        <SilentBoundary name="announcements">
          <LazyPart source={AnnouncementPopup} ahead onDone={() => setIsAnnounced(true)} />
        </SilentBoundary>
      )}
      {user && (
        <SilentBoundary name="generations">
          <LazyPart source={GenerationDoneBanner} ahead />
          <LazyPart source={GenerationTaskWatcher} ahead />
        </SilentBoundary>
      )}
      {/* A bubble that is being read must not be covered by an announcement. */}
      {user && (isAnnounced || !announces) && (
        <SilentBoundary name="coach-marks">
          <LazyPart source={CoachMarks} ahead userId={user.id} />
        </SilentBoundary>
      )}
    </>
  )
}

/** An overlay that crashes goes; the page under it stays. */
class SilentBoundary extends Component<{ name: string; children: ReactNode }, { failed: boolean }> {
  override state = { failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override componentDidCatch(error: unknown): void {
    const { message, stack } = error instanceof Error ? error : { message: String(error), stack: undefined }
    logDiagnostic('error', this.props.name, message, stack)
  }

  override render(): ReactNode {
    return this.state.failed ? null : this.props.children
  }
}
