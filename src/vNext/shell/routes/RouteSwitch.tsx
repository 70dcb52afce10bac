import { type ReactNode, useEffect } from 'react'
import { ForcedPasswordChangePage } from '../../account/pages'
import { ADMIN_LAYOUT } from '../../admin/pages'
import { useMockScenario } from '../../core/contexts'
import { isNativeApp } from '../../core/device/platform'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Frame } from '../frames/Frame'
import { frameFor } from '../frames/frameFor'
import { replaceRoute } from '../kit/routing/route'
import { isProtectedPath, isRoutePath, pageTitleFor, type RoutePath } from '../kit/routing/routeInfo'
import { useWideLayout } from '../kit/routing/wideLayout'
import { Spinner } from '../kit/ui'
import { LazyPart, lazyPart, type PartSource } from '../kit/ui/LazyPart'
import { SignInWall } from '../kit/ui/pageBlocks'
import { OfflineNotice, PageOffline } from './PageOffline'
import { isAdminPath, pageAt, preloadPage } from './pages'
import { usePagesAhead, usePressedPage } from './pagesAhead'
import './routes.css'

const NotAdminNotice = lazyPart(() => import('../frames/NotAdminNotice'), 'NotAdminNotice')

interface RouteSwitchProps {
  readonly path: string
  readonly authed: boolean
  readonly isAdmin: boolean
  readonly mustChangePassword: boolean
}

const CONSOLE_ONLY = new Set<RoutePath>(['/overview', '/dashboard'])

/** The page of the address in its frame, for whoever may see it. */
export function RouteSwitch({ path, authed, isAdmin, mustChangePassword }: RouteSwitchProps) {
  const { t } = useI18n()
  const scenario = useMockScenario()
  // Who works in the console opens other pages of the console next, and those load when asked for.
  usePressedPage()
  usePagesAhead(!mustChangePassword && !isAdminPath(path), authed)

  if (!authed && isProtectedPath(path)) return null
  if (authed && mustChangePassword) {
    return (
      <FramedPage path="/login">
        <Page source={ForcedPasswordChangePage} />
      </FramedPage>
    )
  }
  if (!isRoutePath(path)) return null
  if (isAdminPath(path) && !isAdmin) return <Page source={NotAdminNotice} />
  if (path === '/leaderboard' && !authed) return <SignInWall what={t(pageTitleFor(path) ?? '')} path={path} />

  const key = `${path} ${scenario}`
  if (isAdminPath(path)) {
    return (
      <AdminArea path={path}>
        <Page key={key} source={pageAt(path)} offline={retry => <OfflineNotice onRetry={retry} />} />
      </AdminArea>
    )
  }
  // The developer console has no place in the phone shell.
  const shownPath = isNativeApp() && CONSOLE_ONLY.has(path) ? '/me' : path
  return (
    <FramedPage path={path}>
      <Page key={key} source={pageAt(shownPath)} />
    </FramedPage>
  )
}

function AdminArea({ path, children }: { path: RoutePath; children: ReactNode }) {
  // The page is fetched together with what stands around it.
  useEffect(() => {
    void preloadPage(path)
  }, [path])
  return (
    <Page source={ADMIN_LAYOUT} active={path}>
      {children}
    </Page>
  )
}

function FramedPage({ path, children }: { path: RoutePath; children: ReactNode }) {
  const isWide = useWideLayout()
  const frame = frameFor(path, { isWide, isNative: isNativeApp() })
  return frame ? <Frame {...frame}>{children}</Frame> : children
}

type PageProps<Props> = Props & {
  readonly source: PartSource<Props>
  /** Where a frame with a title and a way back stays around it. */
  readonly offline?: (retry: () => void) => ReactNode
}

function Page<Props extends object>(props: PageProps<Props>) {
  return (
    <LazyPart<Props>
      offline={retry => <PageOffline onRetry={retry} />}
      {...props}
      fallback={<PageLoading />}
    />
  )
}

function PageLoading() {
  return (
    <div className="qc-page-loading">
      <Spinner size={22} />
    </div>
  )
}

/** Leads on from an address that is no page. */
export function FallbackRedirect() {
  useEffect(() => replaceRoute('/chat'), [])
  return null
}
