import { createContext, useContext } from 'react'
import type { QichuanApi } from './api/QichuanApi'
import type { User } from './api/types'
import type { MockScenarioId } from './demo/scenarios'
import type { SessionStore } from './session/types'

export interface SessionContextValue {
  readonly user: User | null
  readonly store: SessionStore
}

export const ApiContext = createContext<QichuanApi | null>(null)
export const SessionContext = createContext<SessionContextValue | null>(null)
export const MockScenarioContext = createContext<MockScenarioId>('normal')

export function useApi(): QichuanApi {
  const api = useContext(ApiContext)
  if (!api) throw new Error('useApi 必须在 VNextRoot 内使用')
  return api
}

export function useSession(): SessionContextValue {
  const session = useContext(SessionContext)
  if (!session) throw new Error('useSession 必须在 VNextRoot 内使用')
  return session
}

export function useMockScenario(): MockScenarioId {
  return useContext(MockScenarioContext)
}
