/*
 * Builds the cost lines of a model, each pairing a translated text with the margin verdict behind
 * it. Token costs come from the rate table and are set against the price in force; image and video
 * costs are added on the output side. Entries without a registered cost or a price in force drop
 * out in a final filter.
 */
import type { AdminModel } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { formatMoney } from '../../../shell/kit/format'
import { PRICE_SEPARATOR } from '../../../shell/kit/models'
import { isMediaOnlyModel } from './capabilities'
import { DEFAULT_MARKUP_MICROS, formatMarkup, type MarginVerdict, marginVerdict } from './priceFloor'
import { inTextOrder, rateInForce, ratesOf } from './rates'

/** What something costs the platform, and how its price stands to that. */
export interface CostLine {
  readonly text: string
  readonly verdict: MarginVerdict
}

type Amount = number | null | undefined

/** Nothing where no cost is registered. `label` and `unit` are text keys. */
export function costLine(
  label: string,
  price: Amount,
  cost: Amount,
  markup: number,
  unit?: string,
): CostLine | null {
  // Zero counts as no cost, so it gives no line.
  if (!cost || cost <= 0) return null
  // A missing price counts as 0, so a registered cost without a price reads as below cost.
  const verdict = marginVerdict(price ?? 0, cost, markup)
  const amount = unit ? `${formatMoney(cost)}/${translate(unit)}` : formatMoney(cost)
  return { text: `${translate(label)} ${amount}${PRICE_SEPARATOR}${verdictText(verdict, markup)}`, verdict }
}

function verdictText(verdict: MarginVerdict, markup: number): string {
  if (verdict.kind === 'below-cost') return translate('低于成本')
  if (verdict.kind === 'below-floor') {
    return translate('低于保护价（成本 ×{n}）', { n: formatMarkup(markup) })
  }
  return verdict.kind === 'ok' ? `×${verdict.ratio}` : ''
}

const isLine = (line: CostLine | null | false): line is CostLine => Boolean(line)

function rateCostLines(model: AdminModel, side: 'input' | 'output', markup: number) {
  if (isMediaOnlyModel(model)) return []
  // Text order moves the default cache write behind the one-hour write.
  return inTextOrder(ratesOf(side)).map(rate => {
    const price = rateInForce(rate, model)
    // An empty cached price falls back to the input price and still gets a line; an empty one-hour
    // price is null and gives none, even with a cost stored.
    return price !== null && costLine(rate.cost.listed, price, model[rate.cost.stored], markup)
  })
}

export const inputCostLines = (model: AdminModel, markup = DEFAULT_MARKUP_MICROS): CostLine[] =>
  rateCostLines(model, 'input', markup).filter(isLine)

export function outputCostLines(model: AdminModel, markup = DEFAULT_MARKUP_MICROS): CostLine[] {
  const { capabilities } = model
  // A capability the model lacks leaves false in the list, which isLine removes along with null.
  return [
    ...rateCostLines(model, 'output', markup),
    capabilities.includes('image') &&
      costLine(
        '生图成本',
        model.imagePricePerImageMicrounits,
        model.imageCostMicrounits,
        markup,
        'asu.unitImage',
      ),
    capabilities.includes('video') &&
      costLine(
        '视频成本',
        model.videoPricePerSecondMicrounits,
        model.videoCostPerSecondMicrounits,
        markup,
        'asu.unitSecond',
      ),
  ].filter(isLine)
}

export type VerdictTone = 'danger' | 'warn' | 'muted'

export function marginVerdictTone({ kind }: MarginVerdict): VerdictTone {
  if (kind === 'below-cost') return 'danger'
  return kind === 'below-floor' ? 'warn' : 'muted'
}
