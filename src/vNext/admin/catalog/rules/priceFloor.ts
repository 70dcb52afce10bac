import type { PriceSyncSettings } from '../../../core/api/types'
import { dropTrailingZeros, fixed } from '../../../shell/kit/format'
import { microsFromText } from '../../shared/yuanText'

// A price should earn its cost times a markup, the price floor. The backend refuses what lies below; the
// texts made from these verdicts warn before.

/** ×1.5 */
export const DEFAULT_MARKUP_MICROS = 1_500_000

export type MarginVerdict =
  | { readonly kind: 'no-cost' }
  | { readonly kind: 'below-cost'; readonly lossMicro: number }
  | { readonly kind: 'below-floor'; readonly ratio: number }
  | { readonly kind: 'ok'; readonly ratio: number }

const isPositive = (value: number | null | undefined): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value > 0

/** The multiplier that the price floor uses now; the usual one while the settings are not there. */
export function markupInForce(settings: PriceSyncSettings | null | undefined): number {
  const markups = [settings?.priceFloorMarkupMicros, settings?.defaultMarkupMicros]
  return markups.find(isPositive) ?? DEFAULT_MARKUP_MICROS
}

export function marginVerdict(
  price: number,
  cost: number | null | undefined,
  markup = DEFAULT_MARKUP_MICROS,
): MarginVerdict {
  if (!isPositive(cost)) return { kind: 'no-cost' }
  if (price < cost) return { kind: 'below-cost', lossMicro: cost - price }
  const ratio = Math.round((price * 100) / cost) / 100
  const multiplier = isPositive(markup) ? markup : DEFAULT_MARKUP_MICROS
  return { kind: isBelowFloor(price, cost, multiplier) ? 'below-floor' : 'ok', ratio }
}

/** With big integers: the products of dear prices are beyond what numbers hold exactly. */
function isBelowFloor(price: number, cost: number, markup: number): boolean {
  const units = (micros: number) => BigInt(Math.round(micros))
  return units(price) * 1_000_000n < units(cost) * units(markup)
}

/** The verdict on two fields while they are typed in; null until both hold an amount. */
export function marginFromText(priceText: string, costText: string, markup?: number): MarginVerdict | null {
  if (costText.trim() === '') return { kind: 'no-cost' }
  const price = microsFromText(priceText)
  const cost = microsFromText(costText)
  return isPositive(price) && isPositive(cost) ? marginVerdict(price, cost, markup) : null
}

/** "1.5" for ×1.5 */
export const formatMarkup = (markup: number): string => dropTrailingZeros(fixed(markup / 1_000_000, 6))
