import { refusal } from '../engine/errors'

const MICROS = 1_000_000n

/**
 * The product of the factors divided by the divisor, exact and rounded up. The factors' names are those
 * of the request's fields, which a refusal tells.
 */
export function ceilDivMicros(factors: Readonly<Record<string, number>>, divisor: bigint): number {
  let product = 1n
  for (const [name, value] of Object.entries(factors)) {
    if (!Number.isSafeInteger(value) || value < 0) {
      throw refusal(400, 'INVALID_SUPPLIER_INPUT', `${name} 必须是非负安全整数`)
    }
    product *= BigInt(value)
  }
  if (divisor <= 0n) throw refusal(400, 'INVALID_SUPPLIER_INPUT', '换算分母必须大于 0')
  const result = (product + divisor - 1n) / divisor
  if (result > Number.MAX_SAFE_INTEGER) {
    throw refusal(422, 'SUPPLIER_PRICE_OVERFLOW', '比价结果超出安全整数范围')
  }
  return Number(result)
}

/** A price times a multiplier in micro-units; also the lowest price that a cost and a markup allow. */
export const applyMultiplierMicros = (price: number, multiplierMicros: number): number =>
  ceilDivMicros({ price, multiplierMicros }, MICROS)
