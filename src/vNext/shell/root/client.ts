import { createApiClient, getBuildConfig } from '../../core/bootstrap'
import { type MockScenarioId, scenarioFromHash } from '../../core/demo/scenarios'
import { demoAuthResult } from '../../core/demo/session'
import { isNativeRuntime } from '../../core/device/platform'
import { loadRememberedAccount } from '../../core/session/account'
import { createMemorySessionStore } from '../../core/session/memory'
import type { SessionStore } from '../../core/session/types'
import { createWebSessionStore } from '../../core/session/web'
import { IS_DEMO } from '../../core/settings'
import { wipeAllLocalData, wipeUserLocalData } from '../../core/storage/wipe'
import { type BootState, bootClient } from './boot'
import { replaceableApi } from './replaceableApi'

const isNative = isNativeRuntime()

let store: SessionStore | null = null

/** The one store of the page, once `startClientAhead` has opened it. */
export function sessionStore(): SessionStore {
  if (!store) throw new Error('The client has not been started')
  return store
}

async function createStore(): Promise<SessionStore> {
  if (IS_DEMO) return createMemorySessionStore(demoAuthResult)
  if (!isNative) return createWebSessionStore()
  // Browsers never need it.
  const { createNativeSessionStore } = await import('../../core/session/native')
  return createNativeSessionStore()
}

// The demo backend reads the scenario before every call, long after the client was made.
let latestScenario: MockScenarioId = scenarioFromHash(location.hash)

export function setMockScenario(scenario: MockScenarioId): void {
  latestScenario = scenario
}

let begun: Promise<BootState> | null = null
let isBegunOver = false

/** Called by the entry: who is signed in is found out while the page itself is still on its way. */
export async function startClientAhead(): Promise<void> {
  store = await createStore()
  begun = start().finally(() => {
    isBegunOver = true
  })
}

/** Starts the client, or goes on with the start that the entry has begun. */
export async function startClient(): Promise<BootState> {
  // Without a network the page came late as well, and the network may be back by now.
  const mayBeOld = isBegunOver
  const ahead = await begun
  begun = null
  return ahead && !(ahead.phase === 'blocked' && mayBeOld) ? ahead : start()
}

function start(): Promise<BootState> {
  // Moves an account remembered by an old build into today's record.
  if (!IS_DEMO) loadRememberedAccount()
  const session = sessionStore()
  const config = getBuildConfig()
  const createClient = () =>
    createApiClient(config, {
      session,
      getMockScenario: () => latestScenario,
      apiLines: isNative ? config.apiLines : undefined,
      loadDemo: loadDemoBackend,
      wrapApi: import.meta.env.QC_API_MODE === 'live' ? undefined : replaceableApi,
    })
  return bootClient({ store: session, restores: !IS_DEMO, createClient, wipeAllLocalData, wipeUserLocalData })
}

// The mode is a constant of the build, so that a live build contains nothing of the demo.
const loadDemoBackend = import.meta.env.QC_API_MODE === 'live' ? undefined : () => import('../../demo')
