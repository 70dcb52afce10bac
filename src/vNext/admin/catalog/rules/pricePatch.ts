import type { ModelInput } from '../../../core/api/types'
import type { TokenCostField, TokenPriceField } from './rates'

/** Left out, the stored amount stays; null clears it. */
export type Change = number | null | undefined

export type RateChanges = Partial<Record<TokenPriceField | TokenCostField, Change>>

/** The prices of one billing mode, checked and in micro-units. */
export type PriceInput =
  | { readonly mode: 'image' | 'video'; readonly price: number; readonly cost: number | null }
  | { readonly mode: 'tts'; readonly price: number; readonly cost?: Change }
  | { readonly mode: 'token'; readonly rates: Readonly<RateChanges>; readonly contextWindow: number }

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
      return { ...prices.rates, contextWindow: prices.contextWindow }
  }
}

const withoutAbsent = <Fields extends object>(fields: Fields): Partial<Fields> =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Partial<Fields>
