import type { AdminModel } from '../../../core/api/types'
import type { BillingMode, SideMode } from '../rules/capabilities'
import { marginFromText } from '../rules/priceFloor'
import { TOKEN_RATES } from '../rules/rates'
import { BILLING_MODES } from '../rules/sideShelves'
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

const PRICES: Readonly<Record<BillingMode, readonly PricePair[]>> = {
  token: TOKEN_RATES.map(({ price, cost }) => ({ price: price.field, cost: cost.field })),
  image: [SIDE_PRICES.image],
  video: [SIDE_PRICES.video],
  tts: [SIDE_PRICES.tts],
}

interface RefusedPrice {
  /** The billing mode whose prices are on show with it. */
  readonly priceMode: BillingMode
  readonly field: keyof ModelFormTexts
}

/** The price to mend after a refusal: one below cost, else one below its floor, else the first of them. */
export function refusedPrice(
  form: ModelEditorForm,
  model: AdminModel | null,
  markupMicros: number,
): RefusedPrice | undefined {
  const { priceMode, keepsChat, providesSide } = form
  // All that the model sells by is looked at, whichever prices are on show.
  const others = BILLING_MODES.map(({ mode }) => mode).filter(
    mode =>
      mode !== priceMode && (mode === 'token' ? keepsChat : (model?.capabilities.includes(mode) ?? false)),
  )
  // What leaves its shelf with this save is the least of the worries.
  const modes = providesSide ? [priceMode, ...others] : [...others, priceMode]
  const prices = modes.flatMap(mode => PRICES[mode].map(pair => ({ mode, ...pair })))
  const firstThatIs = (kind: 'below-cost' | 'below-floor') =>
    prices.find(({ price, cost }) => marginFromText(form[price], form[cost], markupMicros)?.kind === kind)
  const found = firstThatIs('below-cost') ?? firstThatIs('below-floor') ?? prices[0]
  return found && { priceMode: found.mode, field: found.price }
}
