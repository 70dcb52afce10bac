import type { ApiKey } from '../../core/api/types'
import { many, pick, textAt, timeAt } from './many'

/** Stopped, expired and used-up keys, and one whose group is gone, follow the plain one. */
export const apiKey = (vary: Partial<ApiKey> = {}, index = 0): ApiKey => ({
  id: `key-${index}`,
  name: textAt(index),
  prefix: 'qc_live_7F2A',
  suffix: String(index).padStart(4, '0'),
  status: pick(['active', 'disabled', 'expired', 'active', 'active'], index),
  totalLimitMicrounits: index % 5 === 3 ? 30_000_000 : null,
  dailyLimitMicrounits: index % 5 === 4 ? 5_000_000 : null,
  spentMicrounits: index % 5 === 3 ? 30_000_000 : 8_600_000,
  todaySpentMicrounits: 1_200_000,
  requestCount: index * 31,
  allowedModels: index % 4 === 3 ? ['gpt-5.6-turbo', 'model-that-is-gone'] : [],
  rpmLimit: 60,
  modelGroupId: index % 5 === 4 ? 'gone' : null,
  modelGroup: index % 5 === 4 ? { id: 'gone', name: 'gone', multiplierMicros: null, available: false } : null,
  allowedIps: index % 6 === 5 ? ['203.0.113.7', '10.0.0.0/8', '2001:db8::/32'] : [],
  expiresAt: index % 5 === 2 ? '2026-07-10T23:59:59+08:00' : null,
  createdAt: timeAt(index + 500),
  lastUsedAt: index % 3 === 1 ? null : timeAt(index),
  ...vary,
})
export const apiKeys = many(apiKey)
