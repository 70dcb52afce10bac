import type { PersonRef, UserRef } from './adminUsers'
import type {
  CacheWriteUsage,
  LedgerEntry,
  RechargeChannelId,
  RechargeOrderStatus,
  RequestSource,
  UsageStatus,
} from './billing'
import type { Page } from './paging'

export interface RechargeCodeBatch {
  id: string
  /** Credited for each code. */
  amountMicrounits: number
  /** What a buyer pays for a code. */
  paidAmountMicrounits?: number | null
  /** Credited over paid: in millionths, and as a plain factor. */
  multiplierMicros?: number | null
  multiplier?: number | null
  quantity: number
  redeemedCount: number
  disabledCount: number
  expiresAt: string | null
  note: string | null
  createdAt: string
}

/** A new batch; the whole codes travel this once. */
export interface NewRechargeCodeBatch extends RechargeCodeBatch {
  codes: string[]
}

export interface RechargeCode {
  id: string
  /** The code shows masked: its beginning and its end. */
  prefix: string
  suffix: string
  amountMicrounits: number
  paidAmountMicrounits?: number | null
  createdAt: string
  expiresAt: string | null
  redeemedAt: string | null
  redeemedByUserId: string | null
  redeemedByEmail: string | null
  redeemedByDisplayName: string | null
  disabledAt: string | null
}

export interface DisabledRechargeCodes {
  disabledCount: number
  redeemedCount: number
  alreadyDisabledCount: number
}

export interface AdminRechargeOrder {
  orderNo: string
  user: UserRef
  paidAmountMicrounits: number
  creditAmountMicrounits: number
  channel: RechargeChannelId
  status: RechargeOrderStatus
  createdAt: string
  paidAt: string | null
  channelTransactionNo: string | null
}

export interface CreditedRechargeOrder {
  orderNo: string
  status: RechargeOrderStatus
  /** It had been credited before; nothing was added. */
  alreadyCredited: boolean
  paidAt: string | null
  creditAmountMicrounits: number
}

export interface AdminLedgerEntry extends LedgerEntry {
  /** Null for entries of the system. */
  user: UserRef | null
  /** Who posted it by hand. */
  operator: PersonRef | null
}

export interface AdminLedgerPage extends Page<AdminLedgerEntry> {
  /** The user whose entries were asked for. */
  filterUser?: PersonRef & { balanceMicrounits: number }
}

/** The evidence for what the platform paid its supplier for a request. */
export interface BillingAudit {
  warnings: string[]
  cost: {
    estimatedMicrounits: number | null
    /** For the delivering attempt alone. */
    deliveryCostEstimatedMicrounits: number | null
  }
  usage: {
    source?: 'reported' | 'partial' | 'estimated' | 'unknown'
    cacheWrite5mTokens: number | null
    cacheWrite1hTokens: number | null
    raw?: unknown
    audio?: unknown
  }
  upstream: {
    supplier?: string | null
    channelId?: string | number | null
    group?: string | null
    supplierGroup?: string | null
    channelGroup?: string | null
    model?: string | null
    requestId: string | null
    /** Every attempt. */
    requests?: unknown[]
  }
}

export interface AdminUsageRecord extends CacheWriteUsage {
  id: string
  requestId: string
  source: RequestSource | 'internal'
  status: UsageStatus
  errorCode: string | null
  modelId: string
  modelDisplayName: string
  upstreamModel: string | null
  inputTokens: number
  outputTokens: number
  costMicrounits: number
  durationMs: number | null
  createdAt: string
  user: UserRef
  billingAudit?: BillingAudit | null
}

/** A request that went wrong, or was delivered without being billed. */
export interface Anomaly {
  id: string
  requestId: string
  source: RequestSource | 'internal'
  status?: UsageStatus
  errorCode: string
  modelId: string
  modelDisplayName: string
  upstreamModel: string | null
  durationMs: number | null
  createdAt: string
  user: UserRef
}

export interface AuditEntry {
  id: string
  /** A dotted name such as "model.rename". */
  action: string
  targetType: string | null
  targetId: string | null
  metadata: Record<string, unknown> | null
  ipAddress: string | null
  createdAt: string
  /** Null for the system's own doings. */
  actor: UserRef | null
}
