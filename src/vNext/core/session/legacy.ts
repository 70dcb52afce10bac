import type { User } from '../api/types'
import type { SafeStorage } from '../storage/safe'

export const SESSION_V1_KEY = 'qc.vnext.session.v1'

const MIN_REFRESH_TOKEN_LENGTH = 16

export interface LegacySession {
  readonly refreshToken: string
  readonly user: User | null
}

export function isRefreshToken(value: unknown): value is string {
  return typeof value === 'string' && value.length >= MIN_REFRESH_TOKEN_LENGTH
}

/** A user record from storage or another tab; its id is what everything kept on the device hangs on. */
export function isUserRecord(value: unknown): value is User {
  return typeof value === 'object' && value !== null && 'id' in value && typeof value.id === 'string'
}

/** The session that older versions kept readable on the device. It is removed in every case. */
export function readLegacySession(storage: SafeStorage): LegacySession | null {
  const stored = storage.getJson(SESSION_V1_KEY)
  storage.remove(SESSION_V1_KEY)
  if (typeof stored !== 'object' || stored === null || !('refreshToken' in stored)) return null
  if (!isRefreshToken(stored.refreshToken)) return null
  const user = 'user' in stored && isUserRecord(stored.user) ? stored.user : null
  return { refreshToken: stored.refreshToken, user }
}
