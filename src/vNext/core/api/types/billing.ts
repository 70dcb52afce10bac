export type UsageStatus = 'succeeded' | 'failed' | 'cancelled' | 'refunded'

/** The application itself, or a developer key. */
export type RequestSource = 'app' | 'api'

export type CacheWriteWarningCode = 'UNREQUESTED_1H' | 'DURATION_UNKNOWN' | 'DURATION_INCONSISTENT'

/** How the tokens written to the prompt cache were charged. */
export interface CacheWriteBilling {
  /** The request asked for the one-hour cache. */
  explicit1h: boolean
  billedDefaultTokens: number
  billed1hTokens: number
  defaultPricePerMillionMicrounits: number | null
  oneHourPricePerMillionMicrounits: number | null
  /** Tokens whose cache duration was not reported. */
  unclassifiedTokens: number
  warning?: CacheWriteWarningCode | null
}

/** The prompt-cache figures of a usage record; older records have none. */
export interface CacheWriteUsage {
  cacheWriteTokens?: number | null
  cacheWrite5mTokens?: number | null
  cacheWrite1hTokens?: number | null
  cacheWriteBilling?: CacheWriteBilling | null
}

export interface UsageUser {
  id: string
  memberNo: string | null
  name: string
}

/** One billed model request. */
export interface UsageRecord extends CacheWriteUsage {
  requestId: string
  /** The developer key that made the request; null for the app. */
  apiKeyId: string | null
  model: string
  modelDisplayName?: string
  source: RequestSource
  inputTokens: number
  outputTokens: number
  cachedInputTokens: number
  costMicrounits: number
  priceVersion: string
  durationMs: number
  status: UsageStatus
  groupId?: string
  groupMultiplierMicros?: number
  user?: UsageUser
  /** How far the request went past the limit of its key. */
  keyLimitOverrunMicrounits?: number | null
  /** What the key's limit still allowed when the request began. */
  keyLimitHeadroomAtStartMicrounits?: number | null
  createdAt: string
}

export interface Wallet {
  currency: string
  /** Micro-units per yuan. */
  scale: number
  availableMicrounits: number
  /** Held for running requests and tasks. */
  reservedMicrounits: number
  lifetimeSpentMicrounits: number
  /** The server's own rendering of the balance; shown as it comes when present. */
  displayAvailable?: string
  updatedAt: string
}

export type LedgerEntryType =
  'recharge' | 'settle' | 'reserve' | 'release' | 'refund' | 'adjustment' | 'reversal' | 'bonus'

export type LedgerReferenceType =
  | 'model_request'
  | 'recharge_code'
  | 'recharge_order'
  | 'video_task'
  | 'video_compose'
  | 'storyboard'
  | 'admin_adjustment'
  | 'internal'
  | 'referral'
  | 'system_reversal'

export interface LedgerEntry {
  id: string
  type: LedgerEntryType
  /** Negative for money leaving the balance. */
  amountMicrounits: number
  availableAfterMicrounits: number
  reservedAfterMicrounits: number
  status: string
  referenceType: LedgerReferenceType
  referenceId: string | null
  idempotencyKey?: string | null
  description: string
  createdAt: string
}

export type RechargeChannelId = 'xunhu' | 'zpay'

export interface RechargeChannel {
  id: RechargeChannelId
  label: string
}

export interface RechargePackage {
  id: string
  displayPaid: string
  displayCredit: string
  paidAmountMicrounits: number
  creditAmountMicrounits: number
  bonusLabel: string | null
}

export interface RechargeOptions {
  channels: RechargeChannel[]
  packages: RechargePackage[]
}

export type RechargeOrderStatus = 'pending' | 'paid' | 'expired' | 'canceled'

export interface RechargeOrder {
  orderNo: string
  status: RechargeOrderStatus
  channel: RechargeChannelId
  channelLabel: string
  displayPaid: string
  displayCredit: string
  /** A payment page can still be opened. */
  canRepay: boolean
  createdAt: string
  paidAt: string | null
}

/** A new order with its payment page; amounts are yuan with two decimals. */
export interface RechargeOrderCreated {
  orderNo: string
  payUrl: string
  paidAmount: string
  creditAmount: string
}

/** The payment page of an older order. */
export interface RechargeOrderPayment {
  orderNo: string
  payUrl: string
  displayPaid: string
  displayCredit: string
  /** The order is older than 24 hours. */
  stale: boolean
}

/** What a running payment is asked for. */
export interface RechargeOrderState {
  orderNo: string
  status: RechargeOrderStatus
  displayPaid: string
  displayCredit: string
  /** Null until the order is paid. */
  wallet: Wallet | null
}

export type ApiKeyStatus = 'active' | 'disabled' | 'expired'

export interface ApiKey {
  id: string
  name: string
  /** The visible beginning of the key. */
  prefix: string
  /** The last four characters. */
  suffix: string
  status: ApiKeyStatus
  totalLimitMicrounits: number | null
  dailyLimitMicrounits: number | null
  spentMicrounits: number
  /** Null where the backend does not count by day. */
  todaySpentMicrounits: number | null
  requestCount: number
  /** Empty allows every model. */
  allowedModels: string[]
  /** Requests per minute. */
  rpmLimit: number
  modelGroupId: string | null
  /** The bound price group as it is now. */
  modelGroup: ApiKeyGroup | null
  /** Addresses or CIDR ranges; empty allows every address. An older backend does not tell them. */
  allowedIps?: string[] | null
  expiresAt: string | null
  createdAt: string
  lastUsedAt: string | null
}

export interface ApiKeyGroup {
  id: string
  name: string
  multiplierMicros: number | null
  available: boolean
}

/** A key just created or rotated: the whole key travels this once. */
export interface ApiKeyWithSecret extends ApiKey {
  secret: string
}

export type RevealedApiKey = Pick<ApiKeyWithSecret, 'id' | 'name' | 'prefix' | 'suffix' | 'secret'>
