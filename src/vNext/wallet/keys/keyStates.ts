import type { ApiKey } from '../../core/api/types'
import { serverNow } from '../../core/serverClock'
import type { ChipTone } from '../../shell/kit/ui'

/**
 * How a key is shown. The stored `status` can lag behind: a key whose time or money has run out may still be
 * stored as active.
 */
export type KeyDisplayStatus = 'active' | 'disabled' | 'expired' | 'exhausted'

export const API_KEY_STATUS_LABELS = {
  active: '启用中',
  disabled: '已禁用',
  expired: '已过期',
  exhausted: '已耗尽',
} as const satisfies Record<KeyDisplayStatus, string>

export const API_KEY_STATUS_CHIPS = {
  active: 'ok',
  disabled: 'neutral',
  expired: 'warn',
  exhausted: 'danger',
} as const satisfies Record<KeyDisplayStatus, ChipTone>

const STALE_KEY_AGE_MS = 30 * 24 * 60 * 60 * 1000

export function apiKeyDisplayStatus(
  key: Pick<ApiKey, 'status' | 'expiresAt' | 'totalLimitMicrounits' | 'spentMicrounits'>,
  now = serverNow(),
): KeyDisplayStatus {
  if (key.status === 'disabled') return 'disabled'
  if (key.status === 'expired' || (key.expiresAt && Date.parse(key.expiresAt) <= now)) return 'expired'
  const limit = key.totalLimitMicrounits ?? Number.POSITIVE_INFINITY
  return key.spentMicrounits >= limit ? 'exhausted' : 'active'
}

export const isApiKeyActive = (key: ApiKey, now?: number): boolean =>
  apiKeyDisplayStatus(key, now) === 'active'

/** Such a key can be rotated and disabled. */
export const isApiKeyLive = (key: ApiKey, now?: number): boolean =>
  ['active', 'exhausted'].includes(apiKeyDisplayStatus(key, now))

/** Not used for a month: perhaps nobody needs it any more. */
export const isStaleKey = (lastUsedAt: string | null, now = serverNow()): boolean =>
  lastUsedAt !== null && now - Date.parse(lastUsedAt) >= STALE_KEY_AGE_MS
