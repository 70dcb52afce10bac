import type { ApiKey } from '../../core/api/types'
import { serverNow } from '../../core/serverClock'
import { API_KEY_STATUS_LABELS, apiKeyDisplayStatus, type KeyDisplayStatus } from './keyStates'

export type KeyStatusFilter = 'all' | KeyDisplayStatus

export const KEY_STATUS_FILTERS = [
  { value: 'all', label: '全部' },
  { value: 'active', label: API_KEY_STATUS_LABELS.active },
  { value: 'disabled', label: API_KEY_STATUS_LABELS.disabled },
  { value: 'expired', label: API_KEY_STATUS_LABELS.expired },
  { value: 'exhausted', label: API_KEY_STATUS_LABELS.exhausted },
] as const satisfies readonly { readonly value: KeyStatusFilter; readonly label: string }[]

export interface KeyFilter {
  readonly query: string
  readonly status: KeyStatusFilter
}

export const NO_KEY_FILTER: KeyFilter = { query: '', status: 'all' }

export const isKeyFilterActive = ({ query, status }: KeyFilter): boolean =>
  query.trim() !== '' || status !== 'all'

export function apiKeyMatchesQuery({ name, prefix, suffix }: ApiKey, query: string): boolean {
  const wanted = query.trim().toLowerCase()
  return [name, prefix, suffix].some(text => text.toLowerCase().includes(wanted))
}

export const filterApiKeys = (
  keys: readonly ApiKey[],
  { query, status }: KeyFilter,
  now = serverNow(),
): readonly ApiKey[] =>
  keys.filter(
    key => (status === 'all' || apiKeyDisplayStatus(key, now) === status) && apiKeyMatchesQuery(key, query),
  )

export type KeyCounts = Readonly<Record<KeyStatusFilter, number>>

export function countApiKeysByStatus(keys: readonly ApiKey[], now = serverNow()): KeyCounts {
  const counts = { all: keys.length, active: 0, disabled: 0, expired: 0, exhausted: 0 }
  for (const key of keys) counts[apiKeyDisplayStatus(key, now)] += 1
  return counts
}
