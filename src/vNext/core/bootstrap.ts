import type { QichuanApi } from './api/QichuanApi'
import type { MockScenarioId } from './demo/scenarios'
import { parseApiLines } from './lineList'
import type { SessionStore } from './session/types'
import { type ApiMode, BUILD_SETTINGS } from './settings'

export interface BuildConfig {
  readonly apiMode: ApiMode
  readonly apiBaseUrl: string
  /** The base address first, then the further ones for the phone shell. */
  readonly apiLines: readonly string[]
  /** The host of the addresses that are shown to users. */
  readonly publicApiHost: string
}

export function getBuildConfig(): BuildConfig {
  const { apiMode, apiBaseUrl, apiLines, publicHost } = BUILD_SETTINGS
  return {
    apiMode,
    apiBaseUrl,
    apiLines: [apiBaseUrl, ...parseApiLines(apiLines, apiBaseUrl)],
    publicApiHost: publicHost,
  }
}

export interface DemoBackendOptions {
  getScenario?: () => MockScenarioId
  session?: SessionStore
}

export interface DemoBackendModule {
  createMockQichuanApi: (options: DemoBackendOptions) => QichuanApi
}

export interface ApiClientOptions {
  session: SessionStore
  getMockScenario: () => MockScenarioId
  /** Given inside the phone shell alone: a browser always talks to the base address. */
  apiLines?: readonly string[] | undefined
  /** Fetches the demo backend; a live build leaves it out, code and all. */
  loadDemo?: (() => Promise<DemoBackendModule>) | undefined
  /** Lets a test replace single operations. */
  wrapApi?: ((api: QichuanApi) => QichuanApi) | undefined
}

export async function createApiClient(config: BuildConfig, options: ApiClientOptions): Promise<QichuanApi> {
  const api = config.apiMode === 'live' ? await liveApi(config, options) : await demoApi(options)
  return options.wrapApi ? options.wrapApi(api) : api
}

async function liveApi({ apiBaseUrl }: BuildConfig, { session, apiLines = [] }: ApiClientOptions) {
  const { createHttpQichuanApi } = await import('./http/client')
  if (apiLines.length < 2) return createHttpQichuanApi({ baseUrl: apiBaseUrl, session })

  const { createApiLineManager, registerApiLineManager } = await import('./lines')
  const lines = createApiLineManager({ lines: apiLines })
  registerApiLineManager(lines)
  void lines.probe('启动')
  const fetchFn = lines.wrapFetch((input, init) => fetch(input, init))
  return createHttpQichuanApi({ baseUrl: apiBaseUrl, session, fetchFn })
}

async function demoApi({ session, getMockScenario, loadDemo }: ApiClientOptions) {
  if (!loadDemo) throw new Error('This build has no demo backend')
  const { createMockQichuanApi } = await loadDemo()
  return createMockQichuanApi({ getScenario: getMockScenario, session })
}
