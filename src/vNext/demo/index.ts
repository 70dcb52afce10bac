import type { QichuanApi } from '../core/api/QichuanApi'
import type { MockScenarioId } from '../core/demo/scenarios'
import type { SessionStore } from '../core/session/types'
import { createAccountsDomain } from './domains/accounts'
import { createCatalogueDomain } from './domains/catalogue'
import { createCharacterAdminDomain } from './domains/characterAdmin'
import { createCharactersDomain } from './domains/characters'
import { createChatStreamDomain } from './domains/chatStream'
import { createContentDeskDomain } from './domains/contentDesk'
import { createConversationsDomain } from './domains/conversations'
import { createDeskDomain } from './domains/desk'
import { createDocumentsDomain } from './domains/documents'
import { createErasureDomain } from './domains/erasure'
import { createImagesDomain } from './domains/images'
import { createInboxDomain } from './domains/inbox'
import { createKeysDomain } from './domains/keys'
import { createMemoryPresetsDomain } from './domains/memoryPresets'
import { createModerationDomain } from './domains/moderation'
import { createPoliciesDomain } from './domains/policies'
import { createPriceComparisonDomain } from './domains/priceComparison'
import { createSuppliersDomain } from './domains/suppliers'
import { createSupplyDomain } from './domains/supply'
import { createVideosDomain } from './domains/videos'
import { createWalletDomain } from './domains/wallet'
import { withAdminRights } from './engine/adminRights'
import { mergeParts } from './engine/api'
import { type DemoClock, deviceClock } from './engine/clock'
import { createDemoContext } from './engine/context'
import { createDemoState } from './state/create'
import type { DemoState } from './state/types'

export interface MockApiOptions {
  getScenario?: (() => MockScenarioId | undefined) | undefined
  session?: SessionStore | undefined
  /**
   * Tests hand in a clock that does not wait, and a state with what the seeds cannot show. The rights
   * follow the role of its user: `state.me = { ...state.me, role: 'operator' }`.
   */
  clock?: DemoClock | undefined
  state?: DemoState | undefined
}

/**
 * A domain is a function in a file of `domains/`: it gets the context and answers its operations by
 * namespace, with `satisfies Pick<QichuanApi, …>` for whole namespaces and `satisfies ApiPart` for some
 * operations of one. Each operation runs in a call of the context (`read`, `write`, `adminRead`,
 * `writeOnce`; `begin` for a timing of its own), makes all its checks and only then changes the state.
 * To add a domain, import it and name it here.
 */
export const DOMAINS = [
  createErasureDomain,
  createAccountsDomain,
  createWalletDomain,
  createKeysDomain,
  createInboxDomain,
  createDeskDomain,
  createConversationsDomain,
  createChatStreamDomain,
  createMemoryPresetsDomain,
  createDocumentsDomain,
  createImagesDomain,
  createVideosDomain,
  createCatalogueDomain,
  createSupplyDomain,
  createSuppliersDomain,
  createPriceComparisonDomain,
  createModerationDomain,
  createCharactersDomain,
  createCharacterAdminDomain,
  createPoliciesDomain,
  createContentDeskDomain,
]

/** The in-memory backend: the same interface as the live client, over demo data that dies with the page. */
export function createMockQichuanApi(options: MockApiOptions = {}): QichuanApi {
  const { getScenario, session, clock = deviceClock } = options
  const context = createDemoContext({
    state: options.state ?? createDemoState(clock.now()),
    clock,
    scenario: () => getScenario?.() ?? 'normal',
    session,
  })
  // The compiler names here what no domain answers.
  const api: QichuanApi = mergeParts(DOMAINS.map(createDomain => createDomain(context)))
  return { ...api, admin: withAdminRights(api.admin, context) }
}
