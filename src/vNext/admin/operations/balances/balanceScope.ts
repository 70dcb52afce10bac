import type { UpstreamBalance, UpstreamBalanceKind } from '../../../core/api/types'

type BalanceScope = NonNullable<UpstreamBalance['balanceScope']>

const SCOPES: Partial<Record<UpstreamBalanceKind, BalanceScope>> = {
  'openai-dashboard': 'key_quota',
  manual: 'manual',
}

const SCOPE_LABELS = {
  account: '账号余额',
  key_quota: '密钥限额（不是账号余额）',
  manual: '手填记录',
} as const satisfies Record<BalanceScope, string>

const FRESH_MS = 24 * 60 * 60 * 1000

/** What the figure of a source stands for, and whether it still holds at the time `now`. */
export function upstreamBalanceScope(source: UpstreamBalance, now: number) {
  const scope = source.balanceScope ?? SCOPES[source.kind] ?? 'account'
  const lastSuccessAt = source.lastSuccessAt ?? null
  // A source that was never read has no age, which is not within the limit either.
  const isRecent = now - Date.parse(lastSuccessAt ?? '') <= FRESH_MS
  const stale = Boolean(source.lastError) || source.stale === true || !isRecent
  return {
    scope,
    /** A text key. */
    scopeLabel: SCOPE_LABELS[scope],
    stale,
    lastSuccessAt,
    hasOldValue: stale && source.amountMicrounits !== null,
  }
}
