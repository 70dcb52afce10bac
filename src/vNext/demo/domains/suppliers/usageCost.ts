/*
 * Prices a usage against a supplier's price list and says which prices are missing. checkedUsage
 * validates the counts and trims the unit names that the price lookups later match on.
 * scenarioTotal counts a missing price as 0, so its sum means something only when explainGaps
 * reports hasGap as false for the same usage and prices. Both go through unitPriceOf and
 * TOKEN_COUNTS, so they agree on which price belongs to which count.
 */
import type { SupplierPrice, SupplierPrices, SupplierUsage, TokenPrices } from '../../../core/api/types'
import { ceilDivMicros, priceOverflowError } from '../../shared/prices'
import { requiredSafeInt, supplierInputError } from './amounts'
import { TOKEN_DIMENSIONS } from './priceRows'

/**
 * The satisfies clause makes a new token price fail to compile until it is paired with a usage
 * field.
 */
const TOKEN_COUNTS = {
  input: 'inputTokens',
  output: 'outputTokens',
  cacheRead: 'cacheReadTokens',
  cacheWrite: 'cacheWriteTokens',
} as const satisfies Record<keyof TokenPrices, keyof SupplierUsage>

export function checkedUsage(usage: SupplierUsage): SupplierUsage {
  const count = (field: Exclude<keyof SupplierUsage, 'units'>) => requiredSafeInt(usage[field], field)
  return {
    inputTokens: count('inputTokens'),
    outputTokens: count('outputTokens'),
    cacheReadTokens: count('cacheReadTokens'),
    cacheWriteTokens: count('cacheWriteTokens'),
    ...(usage.units && {
      units: usage.units.map(unit => {
        // The trimmed name is what gets returned, since the price lookup compares names exactly.
        const unitType = unit.unitType?.trim()
        if (!unitType) throw supplierInputError('unitType 不能为空')
        return { unitType, count: requiredSafeInt(unit.count, `units.${unitType}`) }
      }),
    }),
  }
}

/** Prices by unit type. */
export function unitPrices(
  rows: readonly SupplierPrice[],
  field: 'perUnitMicrounits' | 'basePerUnitMicrounits',
) {
  return Object.fromEntries(
    rows.flatMap(row => {
      // A price of 0 is kept and only null is dropped. If two rows name the same unit type, the
      // later one wins.
      const price = row[field]
      return row.perUnitType !== null && price !== null ? [[row.perUnitType, price] as const] : []
    }),
  )
}

/**
 * The own-property check keeps a unit type such as "constructor" from finding something inherited
 * from Object.prototype.
 */
const unitPriceOf = ({ perUnit }: SupplierPrices, unitType: string): number | null =>
  Object.hasOwn(perUnit, unitType) ? (perUnit[unitType] ?? null) : null

/** What the usage costs in yuan; every price that it needs is known. Each part is rounded up by itself. */
export function scenarioTotal(usage: SupplierUsage, prices: SupplierPrices): number {
  // Token prices are per million tokens, hence the divisor; unit prices below are per single unit.
  const tokens = TOKEN_DIMENSIONS.map(dimension =>
    ceilDivMicros({ price: prices[dimension] ?? 0, count: usage[TOKEN_COUNTS[dimension]] }, 1_000_000n),
  )
  const units = (usage.units ?? []).map(({ unitType, count }) =>
    ceilDivMicros({ price: unitPriceOf(prices, unitType) ?? 0, count }, 1n),
  )
  const total = [...tokens, ...units].reduce((sum, part) => sum + part, 0)
  // Beyond this limit a number is no longer exact, even if each part was.
  if (total > Number.MAX_SAFE_INTEGER) throw priceOverflowError()
  return total
}

/** Why prices are missing, and whether the usage needs one of them. */
export function explainGaps(
  known: Record<string, string>,
  usage: SupplierUsage,
  raw: SupplierPrices,
  cny: SupplierPrices,
) {
  // The perUnit reason is set aside because it applies only when the supplier lists no unit price
  // at all. The rest is a copy, so the caller's record stays unchanged.
  const { perUnit, ...reasons } = known
  if (Object.keys(raw.perUnit).length === 0) reasons.perUnit = perUnit ?? '站点快照未提供按次价格'
  for (const dimension of TOKEN_DIMENSIONS) {
    // A reason already known beats the generic one here. A price that exists but has no yuan value
    // gets the conversion reason, replacing any earlier one.
    if (raw[dimension] === null) reasons[dimension] ??= `站点快照未提供 ${dimension} 价格`
    else if (cny[dimension] === null) reasons[dimension] = '站点没有可用的充值档位，无法折算人民币'
  }
  const missingUnits = (usage.units ?? []).filter(
    ({ unitType, count }) => count > 0 && unitPriceOf(cny, unitType) === null,
  )
  for (const { unitType } of missingUnits) reasons[`unit:${unitType}`] = `站点未提供 ${unitType} 单价`

  // Only counts above 0 need a price, so reasons can be listed while hasGap is false.
  const lacksTokenPrice = TOKEN_DIMENSIONS.some(
    dimension => usage[TOKEN_COUNTS[dimension]] > 0 && cny[dimension] === null,
  )
  return { unavailableReasons: reasons, hasGap: lacksTokenPrice || missingUnits.length > 0 }
}
