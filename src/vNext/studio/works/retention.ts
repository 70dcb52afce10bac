import { translate } from '../../core/i18n/translate'

const HOUR_MS = 3_600_000
const MINUTE_MS = 60_000
/** A copy in the relay box that is gone within these hours is marked as urgent. */
const URGENT_MS = 6 * HOUR_MS

/** What the backend says about how long it keeps a picture or a film. */
export interface KeptWork {
  readonly expiresAt?: string | undefined
  readonly syncedAt: string | null
}

export type RelayTtl =
  /** An old work without an end. */
  | { readonly kind: 'legacy' }
  | { readonly kind: 'expired' }
  /** Only this device sees it; it can still be synced. `remain` is the bare time left. */
  | { readonly kind: 'staged'; readonly text: string; readonly remain: string }
  | { readonly kind: 'synced'; readonly text: string; readonly remain: string; readonly danger: boolean }

export function relayTtlState({ expiresAt, syncedAt }: KeptWork, now: number): RelayTtl {
  if (!expiresAt) return { kind: 'legacy' }
  const remain = remainingTimeLabel(expiresAt, now)
  if (remain === null) return { kind: 'expired' }
  if (!syncedAt) return { kind: 'staged', text: translate('未同步 · {remain}可同步', { remain }), remain }
  return { kind: 'synced', text: remain, remain, danger: Date.parse(expiresAt) - now < URGENT_MS }
}

/** Null when the time is over or cannot be read. */
export function remainingTimeLabel(expiresAt: string, now: number): string | null {
  const ms = Date.parse(expiresAt) - now
  if (!(ms > 0)) return null
  if (ms > HOUR_MS) return translate('剩 {n} 小时', { n: Math.floor(ms / HOUR_MS) })
  return translate('剩 {n} 分钟', { n: Math.max(1, Math.ceil(ms / MINUTE_MS)) })
}
