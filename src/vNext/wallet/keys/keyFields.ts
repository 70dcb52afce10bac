import { isIpOrCidr, MAX_ALLOWED_IPS } from '../../core/ipRanges'
import { serverNow } from '../../core/serverClock'
import { MICROUNITS_PER_YUAN } from '../../shell/kit/format'
import { DAY_MS } from './keySummaries'

const MAX_KEY_BATCH_COUNT = 20

export const KEY_EXPIRY_CHOICES = [
  { id: '1', label: '1 天' },
  { id: '7', label: '7 天' },
  { id: '30', label: '30 天' },
  { id: '90', label: '90 天' },
  { id: '365', label: '365 天' },
  { id: 'never', label: '永久' },
] as const

export const KEY_EXPIRY_EDIT_CHOICES = [{ id: 'keep', label: '不变' }, ...KEY_EXPIRY_CHOICES] as const

export type KeyExpiryChoice = (typeof KEY_EXPIRY_CHOICES)[number]['id']
export type KeyExpiryEditChoice = (typeof KEY_EXPIRY_EDIT_CHOICES)[number]['id']

/** Null for a key that never expires. */
export const expiryFrom = (choice: KeyExpiryChoice, now = serverNow()): string | null =>
  choice === 'never' ? null : new Date(now + Number(choice) * DAY_MS).toISOString()

/** What a form field says, or that it says nothing usable. */
export type Parsed<T> = { readonly ok: true; readonly value: T } | { readonly ok: false }

const INVALID = { ok: false } as const

export const microsToYuanText = (microunits: number | null): string =>
  microunits === null ? '' : String(microunits / MICROUNITS_PER_YUAN)

/** An empty field is no limit, which differs from a limit of 0. */
export function parseYuanToMicros(text: string): Parsed<number | null> {
  const trimmed = text.trim()
  if (trimmed === '') return { ok: true, value: null }
  if (!/^(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i.test(trimmed)) return INVALID
  const value = Math.round(Number(trimmed) * MICROUNITS_PER_YUAN)
  return Number.isFinite(value) ? { ok: true, value } : INVALID
}

export function parseKeyCount(text: string): Parsed<number> {
  const value = /^\d+$/.test(text.trim()) ? Number(text) : 0
  return value >= 1 && value <= MAX_KEY_BATCH_COUNT ? { ok: true, value } : INVALID
}

export const DEFAULT_RPM = 60

/** Requests per minute; an empty field means the usual number. */
export function parseRpm(text: string): Parsed<number> {
  const value = Number(text.trim() || DEFAULT_RPM)
  return Number.isSafeInteger(value) && value > 0 ? { ok: true, value } : INVALID
}

export type AllowedIpsFault =
  | { readonly ok: false; readonly invalid: readonly string[]; readonly tooMany?: undefined }
  | { readonly ok: false; readonly invalid: readonly []; readonly tooMany: number }
export type AllowedIpsParse = { readonly ok: true; readonly ips: readonly string[] } | AllowedIpsFault

export function parseAllowedIps(text: string): AllowedIpsParse {
  const written = new Map<string, string>()
  for (const entry of text.split(/[\s,，]+/)) {
    const sameEntry = entry.toLowerCase()
    if (entry !== '' && !written.has(sameEntry)) written.set(sameEntry, entry)
  }
  const entries = [...written.values()]
  const invalid = entries.filter(entry => !isIpOrCidr(entry))
  if (invalid.length > 0) return { ok: false, invalid }
  if (entries.length > MAX_ALLOWED_IPS) return { ok: false, invalid: [], tooMany: entries.length }
  return { ok: true, ips: entries }
}

export const formatAllowedIps = (ips: readonly string[] | null | undefined): string => ips?.join(', ') ?? ''
