import type { ModelInput } from '../../../core/api/types'

export type TokenCostField =
  | 'inputCostPerMillionMicrounits'
  | 'outputCostPerMillionMicrounits'
  | 'cachedInputCostPerMillionMicrounits'
  | 'cacheWriteCostPerMillionMicrounits'
  | 'cacheWrite1hCostPerMillionMicrounits'

/** Left out, the stored amount stays; null clears it. */
type Change = number | null | undefined

/** The prices of one billing mode, checked and in micro-units. */
export type PriceInput =
  | { readonly mode: 'image' | 'video'; readonly price: number; readonly cost: number | null }
  | { readonly mode: 'tts'; readonly price: number; readonly cost?: Change }
  | {
      readonly mode: 'token'
      readonly input: number
      readonly output: number
      readonly cached: number | null
      readonly cacheWrite: number | null
      readonly cacheWrite1h?: Change
      readonly contextWindow: number
      readonly costs: Readonly<Partial<Record<TokenCostField, Change>>>
    }

/** The fields of a save that hold prices and costs: those of one mode, so that the others stay untouched. */
export function buildPricePatch(prices: PriceInput): Partial<ModelInput> {
  return withoutAbsent(priceFields(prices))
}

function priceFields(prices: PriceInput): Partial<ModelInput> {
  switch (prices.mode) {
    case 'image':
      return { imagePriceMicrounits: prices.price, imageCostMicrounits: prices.cost }
    case 'video':
      return { videoPricePerSecondMicrounits: prices.price, videoCostPerSecondMicrounits: prices.cost }
    case 'tts':
      return { ttsPricePerKcharMicrounits: prices.price, ttsCostPerKcharMicrounits: prices.cost }
    case 'token':
      return {
        inputPricePerMillionMicrounits: prices.input,
        outputPricePerMillionMicrounits: prices.output,
        cachedInputPricePerMillionMicrounits: prices.cached,
        cacheWritePricePerMillionMicrounits: prices.cacheWrite,
        cacheWrite1hPricePerMillionMicrounits: prices.cacheWrite1h,
        contextWindow: prices.contextWindow,
        ...prices.costs,
      }
  }
}

const withoutAbsent = <Fields extends object>(fields: Fields): Partial<Fields> =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Partial<Fields>
