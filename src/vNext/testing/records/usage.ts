import type { AdminUsageRecord, BillingAudit, CacheWriteUsage, UsageRecord } from '../../core/api/types'
import { pick, textAt, timeAt } from './many'
import { userRef } from './userRefs'

/** None, written for five minutes, and written for an hour that nobody asked for. */
const CACHE_WRITES: readonly [CacheWriteUsage, ...CacheWriteUsage[]] = [
  {},
  {
    cacheWriteTokens: 2048,
    cacheWrite5mTokens: 2048,
    cacheWrite1hTokens: 0,
    cacheWriteBilling: {
      explicit1h: false,
      billedDefaultTokens: 2048,
      billed1hTokens: 0,
      defaultPricePerMillionMicrounits: 2_200_000,
      oneHourPricePerMillionMicrounits: null,
      unclassifiedTokens: 0,
    },
  },
  { cacheWriteTokens: 512, cacheWriteBilling: null },
  {
    cacheWriteTokens: 8192,
    cacheWrite5mTokens: 0,
    cacheWrite1hTokens: 6144,
    cacheWriteBilling: {
      explicit1h: false,
      billedDefaultTokens: 8192,
      billed1hTokens: 0,
      defaultPricePerMillionMicrounits: 2_200_000,
      oneHourPricePerMillionMicrounits: 4_400_000,
      unclassifiedTokens: 2048,
      warning: 'UNREQUESTED_1H',
    },
  },
]

/** Refunded, failed, stopped, free and very large ones are among the first; so are keys over their limit. */
export const usageRecord = (vary: Partial<UsageRecord> = {}, index = 0): UsageRecord => ({
  requestId: `req-${index}`,
  apiKeyId: index % 3 === 1 ? 'key-0' : null,
  model: pick(['gpt-5.6-turbo', 'claude-sonnet-latest', 'model-that-is-gone'], index),
  ...(index % 3 !== 2 && { modelDisplayName: textAt(index) }),
  source: index % 3 === 1 ? 'api' : 'app',
  inputTokens: pick([812, 0, 1_234_567], index),
  outputTokens: pick([1260, 0, 98_765], index),
  cachedInputTokens: index % 4 === 3 ? 4096 : 0,
  costMicrounits: pick([1_200_000, 0, 1, 987_654_321_000], index),
  priceVersion: '2026-07-01',
  durationMs: pick([4280, 90, 754_000], index),
  status: pick(['succeeded', 'succeeded', 'refunded', 'failed', 'cancelled'], index),
  ...(index % 6 === 4 && { keyLimitOverrunMicrounits: 250_000, keyLimitHeadroomAtStartMicrounits: 40_000 }),
  createdAt: timeAt(index),
  ...pick(CACHE_WRITES, index),
  ...vary,
})

export const billingAudit = (vary: Partial<BillingAudit> = {}): BillingAudit => ({
  warnings: ['ACTUAL_COST_UNKNOWN', 'MULTIPLE_UPSTREAM_ATTEMPTS', 'A_CODE_OF_TOMORROW'],
  cost: { estimatedMicrounits: 840_000, deliveryCostEstimatedMicrounits: 610_000 },
  usage: {
    source: 'partial',
    cacheWrite5mTokens: 2048,
    cacheWrite1hTokens: null,
    raw: { prompt_tokens: 812, completion_tokens: 1260 },
  },
  upstream: {
    supplier: textAt(1),
    channelId: 7,
    group: 'vip',
    model: 'gpt-5.6-turbo',
    requestId: null,
    requests: [
      { attempt: 1, status: 502 },
      { attempt: 2, status: 200 },
    ],
  },
  ...vary,
})

/** With, without and with an empty purchase audit. */
export function adminUsageRecord(vary: Partial<AdminUsageRecord> = {}, index = 0): AdminUsageRecord {
  const { requestId, model, costMicrounits, inputTokens, outputTokens, status, createdAt } = usageRecord(
    {},
    index,
  )
  return {
    ...{ requestId, costMicrounits, inputTokens, outputTokens, status, createdAt },
    ...pick(CACHE_WRITES, index),
    id: `usage-${index}`,
    source: pick(['app', 'api', 'internal'], index),
    errorCode: status === 'failed' ? 'UPSTREAM_ERROR' : null,
    modelId: model,
    modelDisplayName: index % 4 === 3 ? model : textAt(index),
    upstreamModel: index % 5 === 4 ? null : model,
    durationMs: index % 5 === 4 ? null : 4280,
    user: userRef({}, index),
    billingAudit: pick([billingAudit(), null, billingAudit({ warnings: [] })], index),
    ...vary,
  }
}
