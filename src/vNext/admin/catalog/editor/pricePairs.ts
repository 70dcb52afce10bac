import type { BillingMode } from '../rules/capabilities'
import { marginFromText } from '../rules/priceFloor'
import type { ModelEditorForm, ModelFormTexts } from './modelForm'

interface PricePair {
  readonly price: keyof ModelFormTexts
  readonly cost: keyof ModelFormTexts
}

/** Each price with the cost that it has to cover, in the order of the costs. */
export const PRICE_PAIRS = {
  token: [
    { price: 'inputYuan', cost: 'inputCostYuan' },
    { price: 'cachedYuan', cost: 'cachedCostYuan' },
    { price: 'cacheWriteYuan', cost: 'cacheWriteCostYuan' },
    { price: 'cacheWrite1hYuan', cost: 'cacheWrite1hCostYuan' },
    { price: 'outputYuan', cost: 'outputCostYuan' },
  ],
  image: [{ price: 'imageYuan', cost: 'imageCostYuan' }],
  video: [{ price: 'videoYuan', cost: 'videoCostYuan' }],
  tts: [{ price: 'ttsYuan', cost: 'ttsCostYuan' }],
} as const satisfies Record<BillingMode, readonly PricePair[]>

/** The price to mend after a refusal: one below cost, else one below its floor, else the first of them. */
export function refusedPrice(form: ModelEditorForm, markupMicros: number): keyof ModelFormTexts {
  const pairs: readonly PricePair[] = PRICE_PAIRS[form.priceMode]
  const firstThatIs = (kind: 'below-cost' | 'below-floor') =>
    pairs.find(({ price, cost }) => marginFromText(form[price], form[cost], markupMicros)?.kind === kind)
  const [first] = PRICE_PAIRS[form.priceMode]
  return (firstThatIs('below-cost') ?? firstThatIs('below-floor') ?? first).price
}
