import type { Model } from '../../core/api/types'

/** The prices that a group's multiplier scales; the others are the same in every group. */
const SCALED_PRICES = [
  'inputPricePerMillionMicrounits',
  'outputPricePerMillionMicrounits',
  'cachedInputPricePerMillionMicrounits',
  'imagePricePerImageMicrounits',
  'videoPricePerSecondMicrounits',
] as const satisfies (keyof Model)[]

/** A model with the prices it has inside a group; 1,000,000 is the plain price. */
export function priceForGroup<M extends Model>(model: M, multiplierMicros: number): M {
  const priced = { ...model }
  for (const field of SCALED_PRICES) {
    const price = model[field]
    if (price !== undefined && price !== null) {
      Object.assign(priced, { [field]: Math.round((price * multiplierMicros) / 1_000_000) })
    }
  }
  return priced
}
