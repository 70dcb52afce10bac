import type { SideMode } from '../rules/capabilities'
import { marginFromText } from '../rules/priceFloor'
import { TOKEN_RATES } from '../rules/rates'
import type { ModelEditorForm, ModelFormTexts } from './modelForm'

/** A price with the cost that it has to cover. */
interface PricePair {
  readonly price: keyof ModelFormTexts
  readonly cost: keyof ModelFormTexts
}

export const SIDE_PRICES = {
  image: { price: 'imageYuan', cost: 'imageCostYuan' },
  video: { price: 'videoYuan', cost: 'videoCostYuan' },
  tts: { price: 'ttsYuan', cost: 'ttsCostYuan' },
} as const satisfies Record<SideMode, PricePair>

/** The price to mend after a refusal: one below cost, else one below its floor, else the first of them. */
export function refusedPrice(form: ModelEditorForm, markupMicros: number): keyof ModelFormTexts | undefined {
  if (form.priceMode !== 'token') return SIDE_PRICES[form.priceMode].price
  const firstThatIs = (kind: 'below-cost' | 'below-floor') =>
    TOKEN_RATES.find(
      ({ price, cost }) => marginFromText(form[price.field], form[cost.field], markupMicros)?.kind === kind,
    )
  return (firstThatIs('below-cost') ?? firstThatIs('below-floor') ?? TOKEN_RATES[0])?.price.field
}
