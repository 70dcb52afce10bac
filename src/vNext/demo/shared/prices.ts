import { refusal } from '../engine/errors'
import type { DemoState } from '../state/types'

/** The multiplier that leaves a price as it is. */
export const PLAIN_MULTIPLIER = 1_000_000

export const priceOverflowError = () => refusal(422, 'SUPPLIER_PRICE_OVERFLOW', '比价结果超出安全整数范围')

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
  if (result > Number.MAX_SAFE_INTEGER) throw priceOverflowError()
  return Number(result)
}

/** A price times a multiplier in micro-units. */
export const applyMultiplierMicros = (price: number, multiplierMicros: number): number =>
  ceilDivMicros({ price, multiplierMicros }, BigInt(PLAIN_MULTIPLIER))

/** The lowest price that a registered cost allows without a confirmation. */
export const priceFloorMicros = ({ priceSyncDefaultMarkupMicros }: DemoState, cost: number): number =>
  applyMultiplierMicros(cost, priceSyncDefaultMarkupMicros)

/** An amount as price messages write it: 154,000 is "0.154". */
export const yuanText = (micros: number): string => (micros / 1_000_000).toFixed(6).replace(/\.?0+$/, '')

export interface PriceBreach {
  /** What the price is called, for example 输入售价. */
  name: string
  unit: string
  price: number
  cost: number
}

export function belowFloorMessage(state: DemoState, { name, unit, price, cost }: PriceBreach): string {
  const floor = yuanText(priceFloorMicros(state, cost))
  const markup = yuanText(state.priceSyncDefaultMarkupMicros)
  return `${name} ¥${yuanText(price)}/${unit} 低于保护价 ¥${floor}/${unit}（成本 ¥${yuanText(cost)} × ${markup}）`
}
