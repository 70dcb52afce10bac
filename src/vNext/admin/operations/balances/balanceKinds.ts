import type { UpstreamBalanceCurrency, UpstreamBalanceKind } from '../../../core/api/types'

interface BalanceKind {
  readonly kind: UpstreamBalanceKind
  /** A text key. */
  readonly label: string
  /** What such a source counts in; without it the administrator chooses. */
  readonly currency?: UpstreamBalanceCurrency
}

/** In the order of the editor. */
export const UPSTREAM_BALANCE_KINDS = [
  { kind: 'newapi-account', label: '中转站账号', currency: 'UNIT' },
  { kind: 'openai-dashboard', label: 'Key限额', currency: 'UNIT' },
  { kind: 'deepseek', label: 'DeepSeek', currency: 'CNY' },
  { kind: 'moonshot', label: 'Moonshot', currency: 'CNY' },
  { kind: 'manual', label: '手填' },
] as const satisfies readonly BalanceKind[]

/** These need an address, and always count in units of the station. */
const RELAY_BALANCE_KINDS: readonly UpstreamBalanceKind[] = ['newapi-account', 'openai-dashboard']

export const isRelayKind = (kind: UpstreamBalanceKind): boolean => RELAY_BALANCE_KINDS.includes(kind)

export const findBalanceKind = (kind: UpstreamBalanceKind): BalanceKind | undefined =>
  UPSTREAM_BALANCE_KINDS.find(known => known.kind === kind)
