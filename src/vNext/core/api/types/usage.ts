/** Days and months of these figures follow the calendar of the device that asks. */
export interface UsageSummary {
  /** The first day of the month. */
  since: string
  requests: number
  costMicrounits: number
  inputTokens: number
  outputTokens: number
}

export interface UsageTotals {
  requests: number
  costMicrounits: number
}

export interface UsageOverview {
  today: UsageTotals
  month: UsageTotals
  avgDurationMs24h: number | null
  activeApiKeys: number
  generatedAt: string
}

export interface DailyUsage {
  date: string
  requests: number
  costMicrounits: number
  inputTokens: number
  outputTokens: number
}

export interface DailyUsageReport {
  /** Oldest first. */
  days: DailyUsage[]
  tzOffset: number
}

export interface ModelUsage {
  model: string
  requests: number
  costMicrounits: number
  inputTokens: number
  outputTokens: number
  avgDurationMs: number | null
}

export interface KeyUsage {
  /** Both null for the app itself. */
  apiKeyId: string | null
  name: string | null
  requests: number
  costMicrounits: number
  lastUsedAt: string | null
}
