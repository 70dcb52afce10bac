export type WebSearchProvider = 'bocha' | 'tavily' | 'zhipu'

export interface WebSearchKeyState {
  configured: boolean
  /** "admin" for a key saved from the console, "none" without one; else the server's own settings. */
  source: string
  /** The last characters of the stored key. */
  keySuffix: string | null
  updatedAt: string | null
}

/** The active provider's state, and that of every provider. */
export interface WebSearchConfig extends WebSearchKeyState {
  provider: WebSearchProvider
  providers: Record<WebSearchProvider, WebSearchKeyState>
}

export interface WebSearchQuota {
  provider: WebSearchProvider
  configured: boolean
  /** The provider reports its own quota. */
  supportsOfficial: boolean
  kind: 'official' | 'manual' | 'none'
  remaining: number | null
  manual: { entered: number; enteredAt: string; usedSince: number } | null
  official: { plan: string | null; limit: number | null; usage: number | null } | null
  officialError: string | null
}

export interface WebSearchQuotas {
  items: WebSearchQuota[]
  generatedAt: string
}

export interface WebSearchProviderUsage {
  provider: string
  total: number
  ok: number
  error: number
  last30d: number
  lastUsedAt: string | null
}

export interface WebSearchUsage {
  total: number
  ok: number
  error: number
  today: number
  last7d: number
  last30d: number
  userCount: number
  firstUsedAt: string | null
  lastUsedAt: string | null
  /** Searches that the user switched on, and automatic ones. */
  byTrigger: { on: number; auto: number }
  byProvider: WebSearchProviderUsage[]
  /** Oldest first. */
  daily: { date: string; total: number; ok: number; error: number }[]
  days: number
  tzOffset: number
  generatedAt: string
}

export type UpstreamBalanceKind = 'newapi-account' | 'openai-dashboard' | 'deepseek' | 'moonshot' | 'manual'

/** "UNIT" is a relay station's own credit. */
export type UpstreamBalanceCurrency = 'CNY' | 'USD' | 'UNIT'

/** What is left at a supplier. Its credential never comes back. */
export interface UpstreamBalance {
  id: string
  name: string
  kind: UpstreamBalanceKind
  baseUrl: string | null
  hasCredential: boolean
  credentialSuffix: string | null
  /** In millionths of the source's own currency. */
  amountMicrounits: number | null
  currency: UpstreamBalanceCurrency
  note: string | null
  lastFetchedAt: string | null
  lastError: string | null
  balanceScope?: 'account' | 'key_quota' | 'manual'
  lastSuccessAt?: string | null
  stale?: boolean
  /** What one unit costs in yuan. */
  cnyPerUnitMicrounits?: number | null
  quotaPerUnit?: number | null
  estimatedCnyMicrounits?: number | null
  sortOrder: number
  createdAt: string
  updatedAt: string
}
