import '../kit/styles/tokens.css'
import '../kit/styles/base.css'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { ApiContext, MockScenarioContext, SessionContext } from '../../core/contexts'
import { scenarioFromHash } from '../../core/demo/scenarios'
import { isNativeRuntime } from '../../core/device/platform'
import { LanguageProvider } from '../../core/i18n/LanguageProvider'
import { loadPageTextsAhead } from '../../core/i18n/translate'
import type { SessionStore } from '../../core/session/types'
import { removeOutdatedCaches } from '../../core/storage/wipe'
import { BootScreen } from '../frames/BootScreen'
import { whenIdle } from '../kit/device/timing'
import { isRoutePath } from '../kit/routing/routeInfo'
import { useHashRoute } from '../kit/routing/useHashRoute'
import { AppearanceProvider } from '../kit/theme/appearance'
import { ThemeContext, useThemeModeState } from '../kit/theme/theme'
import { SplashScreen, ToastProvider } from '../kit/ui'
import { LazyPart, lazyPart } from '../kit/ui/LazyPart'
import { preloadFirstPage } from '../routes/pagesAhead'
import { RouteErrorBoundary } from '../routes/RouteErrorBoundary'
import { FallbackRedirect, RouteSwitch } from '../routes/RouteSwitch'
import { TitleSync } from '../routes/TitleSync'
import type { BootState } from './boot'
import { sessionStore, setMockScenario, startClient } from './client'
import { useDocumentTheme, useFirstMoment, useNavigationDirection } from './documentMarks'
import { useSignInRedirect, useUserSwitchWipe } from './sessionEffects'

const isNative = isNativeRuntime()
removeOutdatedCaches()

// Nothing in them belongs to the first second.
const Overlays = lazyPart(() => import('./Overlays'), 'Overlays')
// Browsers need neither: only the phone shell updates itself.
const PhoneShell = lazyPart(() => import('./PhoneShell'), 'PhoneShell')
const UpdateSheet = lazyPart(() => import('../kit/update/UpdateSheet'), 'UpdateSheet')

/** The whole application: starts the client, then shows the page of the address and what lies over it. */
export function VNextRoot() {
  const store = sessionStore()
  const user = useSyncExternalStore(store.subscribe, store.getUser)
  const { path } = useHashRoute()
  const scenario = scenarioFromHash(window.location.hash)
  const theme = useThemeModeState()
  const boot = useBoot(store)
  const [splashDone, setSplashDone] = useState(!isNative)
  setMockScenario(scenario)

  useUserSwitchWipe(user?.id ?? null)
  useSignInRedirect({ booted: boot.phase === 'ready', user, path })
  useFirstMoment()
  useDocumentTheme(theme.resolved)
  useNavigationDirection(path)
  useEffect(() => whenIdle(loadPageTextsAhead), [])

  return (
    <LanguageProvider>
      <ThemeContext value={theme}>
        <AppearanceProvider key={user?.id ?? 'signed-out'} userId={user?.id ?? null} theme={theme.resolved}>
          <TitleSync path={path} />
          {/* Also behind the start screen: the page is then drawn once, and in time. */}
          {!isRoutePath(path) && <FallbackRedirect />}
          {boot.phase === 'ready' ? (
            <ToastProvider>
              <ApiContext value={boot.api}>
                <MockScenarioContext value={scenario}>
                  <SessionContext value={{ user, store }}>
                    <RouteErrorBoundary path={path}>
                      <RouteSwitch
                        path={path}
                        authed={user !== null}
                        isAdmin={user?.role === 'admin' || user?.role === 'operator'}
                        mustChangePassword={user?.mustChangePassword === true}
                      />
                    </RouteErrorBoundary>
                    <LazyPart source={Overlays} ahead path={path} user={user} splashDone={splashDone} />
                  </SessionContext>
                </MockScenarioContext>
              </ApiContext>
            </ToastProvider>
          ) : (
            <BootScreen {...bootFailure(boot)} />
          )}
          {isNative && (
            <LazyPart source={PhoneShell} theme={theme.resolved} booted={boot.phase === 'ready'} />
          )}
          {isNative && splashDone && <LazyPart source={UpdateSheet} ahead />}
          {!splashDone && <SplashScreen ready={boot.phase === 'ready'} onDone={() => setSplashDone(true)} />}
        </AppearanceProvider>
      </ThemeContext>
    </LanguageProvider>
  )
}

/** Browsers do not tell whether they hold a sign-in; where nobody ever signed in there is none. */
const hasSignedInHere = ({ refreshTransport, getAuthEpoch }: SessionStore) =>
  refreshTransport === 'token' || getAuthEpoch() > 0

function bootFailure(boot: BootState): { error?: string; kind?: 'network' | 'site-storage' } {
  if (boot.phase === 'blocked') return { error: boot.message, kind: boot.cause }
  return boot.phase === 'failed' ? { error: boot.message } : {}
}

function useBoot(store: SessionStore): BootState {
  const [state, setState] = useState<BootState>({ phase: 'starting' })
  const { phase } = state

  useEffect(() => {
    if (phase !== 'blocked') return
    const startAgain = () => setState({ phase: 'starting' })
    window.addEventListener('online', startAgain)
    return () => window.removeEventListener('online', startAgain)
  }, [phase])

  useEffect(() => {
    if (phase !== 'starting') return
    let alive = true
    void store.ready().then(() => {
      void preloadFirstPage(store.getUser() !== null || (store.canRestore() && hasSignedInHere(store)))
    })
    const start = async () => {
      const result = await startClient()
      const user = store.getUser()
      // The start screen stays until the page can take its place.
      if (result.phase === 'ready') await preloadFirstPage(user !== null, user?.mustChangePassword)
      if (alive) setState(result)
    }
    void start()
    return () => {
      alive = false
    }
  }, [store, phase])
  return state
}
