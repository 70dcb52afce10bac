import type { UserStatus } from './account'
import type { ModelStatus } from './models'

/** The last 24 hours in figures. */
export interface AdminOverview {
  activeUsers24h: number
  newUsers24h?: number | null
  requests24h: number
  spentMicrounits24h: number
  /** Null where there is no reliable figure. */
  upstreamCostMicrounits24h: number | null
  /** From 0 to 1. */
  errorRate24h: number
  unhealthyChannels: number | null
  /** Models on sale that only one supplier, or only one route, serves. */
  singleSupplierModels?: string[]
  singleRouteModels: string[]
  cashInflowMicrounits24h?: number | null
  rechargeMicrounits24h?: number | null
}

interface RequestOutcomes {
  requests: number
  succeeded: number
  failed: number
  cancelled: number
  spentMicrounits: number
  errorRate: number
}

interface ActivityTotals {
  requests: number
  spentMicrounits: number
  failed: number
  errorRate: number
}

export interface ActiveUser extends RequestOutcomes {
  userId: string
  memberNo: string | null
  displayName: string | null
  email: string
  userStatus: UserStatus
  lastActiveAt: string
}

export interface ActiveUserStats {
  windowHours: number
  totals: ActivityTotals & { users: number }
  items: ActiveUser[]
}

export interface ActiveModelUser {
  userId: string
  memberNo: string | null
  displayName: string | null
  requests: number
}

export interface ActiveModel extends RequestOutcomes {
  modelId: string
  displayName: string
  lastUsedAt: string
  userCount: number
  users: ActiveModelUser[]
}

export interface ActiveModelStats {
  windowHours: number
  totals: ActivityTotals & { models: number }
  items: ActiveModel[]
}

export interface ModelFailures {
  modelId: string
  displayName: string
  upstreamModel: string | null
  failed: number
  errorRate: number
  lastFailedAt: string
  errorCodes: { code: string; count: number }[]
}

export interface ModelFailureStats {
  windowHours: number
  totals: { models: number; failed: number; settled: number; errorRate: number }
  items: ModelFailures[]
}

export interface OpsAlert {
  id: string
  code: string
  message: string
  hits: number
  firstSeenAt: string
  lastSeenAt: string
  status: 'open' | 'resolved'
  resolvedAt: string | null
  resolvedByUserId: string | null
  createdAt: string
  updatedAt: string
}

/** The last change of a model's shelf status, by hand or by the watch. */
export interface ModelStatusChange {
  action: string
  at: string
  source: string
  note: string | null
  from: ModelStatus | null
  to: ModelStatus | null
}

/** How many suppliers and routes stand behind a model; null where nobody could tell. */
export interface ModelSupply {
  enabledSupplierCount?: number | null
  singleSupplier?: boolean
  enabledRouteCount?: number | null
  singleRoute?: boolean
}

export type ModelHealthStatus = 'healthy' | 'unstable' | 'failing' | 'idle'

export interface ModelHealthItem extends ModelSupply {
  modelId: string
  displayName: string
  upstreamModel: string
  shelfStatus: ModelStatus
  /** Names; a disabled one ends with "（已停用）". */
  channels: string[]
  total: number
  settled: number
  succeeded: number
  failed: number
  maintenanceCount: number
  cancelled: number
  /** From 0 to 1. */
  successRate: number | null
  avgDurationMs: number | null
  lastRequestAt: string | null
  lastError: { code: string; at: string } | null
  /** Oldest first. */
  recent: { ok: boolean; at: string; durationMs: number | null }[]
  status: ModelHealthStatus
  lastStatusChange?: ModelStatusChange | null
}

export type ChannelProbeStatus = 'available' | 'configured' | 'unconfigured' | 'unreachable' | 'failed'

/** The check of one channel; which of the optional fields it has depends on who checked. */
export interface ChannelProbe {
  channelId: string | number
  channelName: string
  enabled?: boolean
  success: boolean
  latencyMs: number | null
  message: string | null
  status?: ChannelProbeStatus
  /** Whether something was generated, or only the configuration read. */
  probeType?: 'generation' | 'configuration'
  generationVerified?: boolean
  probedAt?: string
}

export interface ModelProbeResult {
  modelId: string
  upstreamModel: string
  /** How many disabled channels were left out. */
  skippedDisabled: number
  items: ChannelProbe[]
}

export interface AutoProbeSettings {
  enabled: boolean
  intervalMinutes: number
  lastSweepAt: string | null
  /** A channel that timed out is tried again in the same sweep. */
  timeoutRetry: boolean
  skipChannelIds: (string | number)[]
  /** What the last sweep found. */
  channels: ChannelProbe[]
}

export interface ModelHealthReport {
  windowMinutes: number
  since: string
  generatedAt: string
  totals: {
    models: number
    healthy: number
    unstable: number
    failing: number
    idle: number
    requests: number
    failed: number
  }
  autoProbe: AutoProbeSettings
  items: ModelHealthItem[]
}
