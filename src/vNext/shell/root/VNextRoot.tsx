import '../kit/styles/tokens.css'
import '../kit/styles/base.css'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { createApiClient, getBuildConfig } from '../../core/bootstrap'
import { ApiContext, MockScenarioContext, SessionContext } from '../../core/contexts'
import { type MockScenarioId, scenarioFromHash } from '../../core/demo/scenarios'
import { demoAuthResult } from '../../core/demo/session'
import { isNativeRuntime } from '../../core/device/platform'
import { LanguageProvider } from '../../core/i18n/LanguageProvider'
import { loadRememberedAccount } from '../../core/session/account'
import { createMemorySessionStore } from '../../core/session/memory'
import { createNativeSessionStore } from '../../core/session/native'
import type { SessionStore } from '../../core/session/types'
import { createWebSessionStore } from '../../core/session/web'
import { IS_DEMO } from '../../core/settings'
import { removeOutdatedCaches, wipeAllLocalData } from '../../core/storage/wipe'
import { BootScreen } from '../frames/BootScreen'
import { useHashRoute } from '../kit/routing/useHashRoute'
import { AppearanceProvider } from '../kit/theme/appearance'
import { ThemeContext, useThemeModeState } from '../kit/theme/theme'
import { SplashScreen, ToastProvider } from '../kit/ui'
import { LazyPart, lazyPart } from '../kit/ui/LazyPart'
import { preloadFirstPage } from '../routes/pagesAhead'
import { RouteErrorBoundary } from '../routes/RouteErrorBoundary'
import { RouteSwitch } from '../routes/RouteSwitch'
import { TitleSync } from '../routes/TitleSync'
import { ExitHint, useBackButton } from './backButton'
import { type BootState, bootClient } from './boot'
import { useDocumentTheme, useNavigationDirection, useStatusBar } from './documentMarks'
import { Overlays } from './Overlays'
import { replaceableApi } from './replaceableApi'
import { useLineProbeOnResume, useSignInRedirect, useUserSwitchWipe } from './sessionEffects'

const config = getBuildConfig()
const isNative = isNativeRuntime()
removeOutdatedCaches()

// Only the phone shell updates itself.
const UpdateSheet = lazyPart(() => import('../kit/update/UpdateSheet'), 'UpdateSheet')

// The demo backend reads the scenario before every call, long after the client was made.
let latestScenario: MockScenarioId = 'normal'

/** The whole application: starts the client, then shows the page of the address and what lies over it. */
export function VNextRoot() {
  const [store] = useState(createStore)
  const user = useSyncExternalStore(store.subscribe, store.getUser)
  const { path } = useHashRoute()
  const scenario = scenarioFromHash(window.location.hash)
  const theme = useThemeModeState()
  const boot = useBoot(store)
  const [splashDone, setSplashDone] = useState(!isNative)
  latestScenario = scenario

  useUserSwitchWipe(user?.id ?? null)
  useSignInRedirect({ booted: boot.phase === 'ready', user, path })
  useLineProbeOnResume(boot.phase === 'ready')
  useDocumentTheme(theme.resolved)
  useStatusBar()
  useNavigationDirection(path)
  const exitHintVisible = useBackButton()

  return (
    <LanguageProvider>
      <ThemeContext value={theme}>
        <AppearanceProvider key={user?.id ?? 'signed-out'} userId={user?.id ?? null} theme={theme.resolved}>
          <TitleSync path={path} />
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
                    <Overlays path={path} user={user} splashDone={splashDone} />
                  </SessionContext>
                </MockScenarioContext>
              </ApiContext>
            </ToastProvider>
          ) : (
            <BootScreen {...bootFailure(boot)} />
          )}
          <ExitHint visible={exitHintVisible} />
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

function createStore(): SessionStore {
  if (IS_DEMO) return createMemorySessionStore(demoAuthResult)
  return isNative ? createNativeSessionStore() : createWebSessionStore()
}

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
    // Moves an account remembered by an old build into today's record.
    if (!IS_DEMO) loadRememberedAccount()
    const createClient = () => {
      preloadFirstPage(store.getUser() !== null || (store.canRestore() && hasSignedInHere(store)))
      return createApiClient(config, {
        session: store,
        getMockScenario: () => latestScenario,
        apiLines: isNative ? config.apiLines : undefined,
        loadDemo: loadDemoBackend,
        wrapApi: import.meta.env.QC_API_MODE === 'live' ? undefined : replaceableApi,
      })
    }
    void bootClient({ store, restores: !IS_DEMO, createClient, wipeAllLocalData }).then(result => {
      if (alive) setState(result)
    })
    return () => {
      alive = false
    }
  }, [store, phase])
  return state
}

// The mode is a constant of the build, so that a live build contains nothing of the demo.
const loadDemoBackend = import.meta.env.QC_API_MODE === 'live' ? undefined : () => import('../../demo')
