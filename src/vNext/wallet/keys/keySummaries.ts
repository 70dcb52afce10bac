import type { ApiKey } from '../../core/api/types'
import { serverNow } from '../../core/serverClock'
import {
  dropTrailingZeros,
  fixed,
  formatDate,
  formatMultiplier,
  MICROUNITS_PER_YUAN,
} from '../../shell/kit/format'

export const DAY_MS = 24 * 60 * 60 * 1000
const EXPIRY_WARNING_DAYS = 7

export interface KeyQuotaSummary {
  readonly spent: number
  readonly totalLimit: number | null
  /** Null where there is nothing to say about today. */
  readonly sub: { readonly today: number | null; readonly daily: number | null } | null
  /** Null without a total limit. */
  readonly bar: { readonly used: number; readonly limit: number } | null
}

export function keyQuotaSummary(key: ApiKey): KeyQuotaSummary {
  const { spentMicrounits: spent, totalLimitMicrounits: totalLimit } = key
  const today = key.todaySpentMicrounits ?? null
  const daily = key.dailyLimitMicrounits
  return {
    spent,
    totalLimit,
    sub: today === null && daily === null ? null : { today, daily },
    bar: totalLimit === null ? null : { used: spent, limit: totalLimit },
  }
}

/** How far a limit is used, from 0 on; a limit of nothing has no such share. */
export const usedRatio = (used: number, limit: number): number => (limit > 0 ? used / limit : 0)

export type LimitSummary =
  | { readonly kind: 'count'; readonly n: number }
  | { readonly kind: 'unlimited' }
  | { readonly kind: 'unknown' }

const countOf = (entries: readonly string[]): LimitSummary =>
  entries.length > 0 ? { kind: 'count', n: entries.length } : { kind: 'unlimited' }

export const modelLimitSummary = (allowedModels: ApiKey['allowedModels']): LimitSummary =>
  countOf(allowedModels ?? [])

/** An older backend does not say which addresses are allowed. */
export const ipLimitSummary = (allowedIps: ApiKey['allowedIps']): LimitSummary =>
  allowedIps ? countOf(allowedIps) : { kind: 'unknown' }

export type ExpirySummary =
  | { readonly kind: 'never' }
  | { readonly kind: 'expired' }
  | { readonly kind: 'date'; readonly daysLeft: number; readonly warn: boolean }

export function expirySummary(expiresAt: string | null, now = serverNow()): ExpirySummary {
  if (!expiresAt) return { kind: 'never' }
  const remaining = Date.parse(expiresAt) - now
  if (remaining <= 0) return { kind: 'expired' }
  const daysLeft = Math.ceil(remaining / DAY_MS)
  return { kind: 'date', daysLeft, warn: daysLeft <= EXPIRY_WARNING_DAYS }
}

/** For limits and what is left of them: "¥50", "¥1.5". What was spent is told by `formatMoney`. */
export function formatYuanShort(microunits: number): string {
  const hundredths = Math.round(microunits / (MICROUNITS_PER_YUAN / 100))
  return `¥${dropTrailingZeros(fixed(hundredths / 100, 2))}`
}

/** Month and day, with the year when it is not the present one. */
export function formatShortDate(timestamp: string, now = serverNow()): string {
  const date = formatDate(timestamp)
  const thisYear = `${new Date(now).getFullYear()}-`
  return date.startsWith(thisYear) ? date.slice(thisYear.length) : date
}

/** Null where a group's prices are the public ones. */
export const groupMultiplierText = (multiplierMicros: number | null | undefined): string | null =>
  multiplierMicros == null || multiplierMicros === 1_000_000 ? null : formatMultiplier(multiplierMicros)
