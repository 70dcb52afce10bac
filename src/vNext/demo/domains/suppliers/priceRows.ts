/*
 * Holds the shared ways of identifying, reading, comparing and fingerprinting supplier prices. The
 * stored rows are flat, with long field names, while the token helpers regroup them by dimension
 * so that callers can treat input, output and both cache prices alike. A null price means that
 * there is none and is kept apart from zero throughout. Nothing here changes the state or the rows
 * passed in.
 */
import type { SupplierPrice, SupplierPriceRow, SupplierSite, TokenPrices } from '../../../core/api/types'
import type { DemoState } from '../../state/types'

export const TOKEN_DIMENSIONS = [
  'input',
  'output',
  'cacheRead',
  'cacheWrite',
] as const satisfies readonly (keyof TokenPrices)[]

/** The identity of a price within one list. */
export const supplierPriceKey = ({
  externalModelId,
  siteGroupExternalId,
  perUnitType,
}: SupplierPrice): string => [externalModelId, siteGroupExternalId, perUnitType ?? ''].join('\0')

/** What is compared of a price. Equal prices have equal JSON texts, so the order of the fields is fixed. */
export const projectSupplierPrice = (row: SupplierPrice): SupplierPrice => ({
  externalModelId: row.externalModelId,
  siteGroupExternalId: row.siteGroupExternalId,
  pricingMode: row.pricingMode,
  precision: row.precision,
  baseInputMicrounitsPerMillionTokens: row.baseInputMicrounitsPerMillionTokens,
  baseOutputMicrounitsPerMillionTokens: row.baseOutputMicrounitsPerMillionTokens,
  baseCacheReadMicrounitsPerMillionTokens: row.baseCacheReadMicrounitsPerMillionTokens,
  baseCacheWriteMicrounitsPerMillionTokens: row.baseCacheWriteMicrounitsPerMillionTokens,
  basePerUnitMicrounits: row.basePerUnitMicrounits,
  inputMicrounitsPerMillionTokens: row.inputMicrounitsPerMillionTokens,
  outputMicrounitsPerMillionTokens: row.outputMicrounitsPerMillionTokens,
  cacheReadMicrounitsPerMillionTokens: row.cacheReadMicrounitsPerMillionTokens,
  cacheWriteMicrounitsPerMillionTokens: row.cacheWriteMicrounitsPerMillionTokens,
  perUnitType: row.perUnitType,
  perUnitMicrounits: row.perUnitMicrounits,
  modelRatioMicros: row.modelRatioMicros,
  completionRatioMicros: row.completionRatioMicros,
  groupMultiplierMicros: row.groupMultiplierMicros,
  unavailableReasons: { ...row.unavailableReasons },
})

/**
 * Both ids must match, so rows kept from the site's other snapshots are left out.
 */
export const activeRows = (
  { supplierPrices }: DemoState,
  { id, activeSnapshotId }: SupplierSite,
): SupplierPriceRow[] =>
  supplierPrices.filter(({ siteId, snapshotId }) => siteId === id && snapshotId === activeSnapshotId)

/**
 * Accepts a missing row and answers with four nulls, so callers need no separate branch for it.
 */
export const finalTokenPrices = (row: SupplierPrice | undefined): TokenPrices => ({
  input: row?.inputMicrounitsPerMillionTokens ?? null,
  output: row?.outputMicrounitsPerMillionTokens ?? null,
  cacheRead: row?.cacheReadMicrounitsPerMillionTokens ?? null,
  cacheWrite: row?.cacheWriteMicrounitsPerMillionTokens ?? null,
})

export const baseTokenPrices = (row: SupplierPrice): TokenPrices => ({
  input: row.baseInputMicrounitsPerMillionTokens,
  output: row.baseOutputMicrounitsPerMillionTokens,
  cacheRead: row.baseCacheReadMicrounitsPerMillionTokens,
  cacheWrite: row.baseCacheWriteMicrounitsPerMillionTokens,
})

export const mapTokenPrices = (
  prices: TokenPrices,
  change: (price: number | null, dimension: keyof TokenPrices) => number | null,
): TokenPrices => ({
  input: change(prices.input, 'input'),
  output: change(prices.output, 'output'),
  cacheRead: change(prices.cacheRead, 'cacheRead'),
  cacheWrite: change(prices.cacheWrite, 'cacheWrite'),
})

const { compare } = new Intl.Collator()

/** A fingerprint of a price list, whatever the order of its rows: FNV-1a over the JSON text. */
export function supplierPricesHash(rows: readonly SupplierPrice[]): string {
  // Each row is projected before it is turned into text, so extra fields such as those of a stored
  // row do not affect the hash.
  const sorted = rows
    .map(row => ({ key: supplierPriceKey(row), price: projectSupplierPrice(row) }))
    .sort((a, b) => compare(a.key, b.key))
  const text = JSON.stringify(sorted.map(({ price }) => price))
  let hash = 2_166_136_261
  for (let index = 0; index < text.length; index++) {
    // Math.imul keeps the low 32 bits of the product; ordinary multiplication would pass the range
    // of exact integers and lose them. The hash takes in UTF-16 code units, not UTF-8 bytes.
    hash = Math.imul(hash ^ text.charCodeAt(index), 16_777_619)
  }
  // Math.imul gives a signed number, so the shift makes it unsigned first: -1 becomes ffffffff.
  // Repeating the eight digits fills 64 characters but adds no information beyond 32 bits.
  return (hash >>> 0).toString(16).padStart(8, '0').repeat(8)
}

/** More than doubled, or less than halved. */
export const isAbnormalStep = (before: number, after: number): boolean =>
  after > before * 2 || after * 2 < before

/**
 * Base prices and the group multiplier are not watched themselves; a change in them counts when it
 * moves a final price or a ratio.
 */
const WATCHED_FIELDS = [
  'inputMicrounitsPerMillionTokens',
  'outputMicrounitsPerMillionTokens',
  'cacheReadMicrounitsPerMillionTokens',
  'cacheWriteMicrounitsPerMillionTokens',
  'perUnitMicrounits',
  'modelRatioMicros',
  'completionRatioMicros',
] as const satisfies readonly (keyof SupplierPrice)[]

export const isAbnormalPriceChange = (before: SupplierPrice, after: SupplierPrice): boolean =>
  WATCHED_FIELDS.some(field => {
    // A price that appears or vanishes is abnormal, while null on both sides is not. From 100, a
    // move to 200 or 50 still passes, but 201 or 49 does not; from 0, any positive price is
    // abnormal.
    const [old, now] = [before[field], after[field]]
    return old === null || now === null ? old !== now : isAbnormalStep(old, now)
  })
