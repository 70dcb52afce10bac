import { type ReactNode, useEffect } from 'react'
import { ForcedPasswordChangePage } from '../../account/pages'
import { useMockScenario } from '../../core/contexts'
import { isNativeApp } from '../../core/device/platform'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Frame } from '../frames/Frame'
import { frameFor } from '../frames/frameFor'
import { NotAdminNotice } from '../frames/NotAdminNotice'
import { replaceRoute } from '../routing/route'
import { isProtectedPath, isRoutePath, pageTitleFor, type RoutePath } from '../routing/routeInfo'
import { useWideLayout } from '../routing/wideLayout'
import { Spinner } from '../ui'
import { LazyPart, type PartSource } from '../ui/LazyPart'
import { SignInWall } from '../ui/pageBlocks'
import { PageOffline } from './PageOffline'
import { pageAt } from './pages'
import { usePagesAhead } from './pagesAhead'
import './routes.css'

interface RouteSwitchProps {
  readonly path: string
  readonly authed: boolean
  readonly isAdmin: boolean
  readonly mustChangePassword: boolean
}

const CONSOLE_ONLY = new Set<RoutePath>(['/overview', '/dashboard'])

const isAdminPath = (path: string) => path === '/admin' || path.startsWith('/admin/')

/** The page of the address in its frame, for whoever may see it. */
export function RouteSwitch({ path, authed, isAdmin, mustChangePassword }: RouteSwitchProps) {
  const { t } = useI18n()
  const scenario = useMockScenario()
  // Who works in the console opens other pages of the console next, and those load when asked for.
  usePagesAhead(authed && !mustChangePassword && !isAdminPath(path))

  if (!authed && isProtectedPath(path)) return null
  if (authed && mustChangePassword) {
    return (
      <FramedPage path="/login">
        <Page source={ForcedPasswordChangePage} />
      </FramedPage>
    )
  }
  if (!isRoutePath(path)) return <FallbackRedirect />
  if (isAdminPath(path) && !isAdmin) return <NotAdminNotice />
  if (path === '/leaderboard' && !authed) return <SignInWall what={t(pageTitleFor(path) ?? '')} path={path} />

  // The developer console has no place in the phone shell.
  const shownPath = isNativeApp() && CONSOLE_ONLY.has(path) ? '/me' : path
  return (
    <FramedPage path={path}>
      <Page key={`${path} ${scenario}`} source={pageAt(shownPath)} />
    </FramedPage>
  )
}

function FramedPage({ path, children }: { path: RoutePath; children: ReactNode }) {
  const isWide = useWideLayout()
  const frame = frameFor(path, { isWide, isNative: isNativeApp() })
  return frame ? <Frame {...frame}>{children}</Frame> : children
}

function Page({ source }: { source: PartSource<object> }) {
  return (
    <LazyPart source={source} fallback={<PageLoading />} offline={retry => <PageOffline onRetry={retry} />} />
  )
}

function PageLoading() {
  return (
    <div className="qc-page-loading">
      <Spinner size={22} />
    </div>
  )
}

function FallbackRedirect() {
  useEffect(() => replaceRoute('/chat'), [])
  return null
}
