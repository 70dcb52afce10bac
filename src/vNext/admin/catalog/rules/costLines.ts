import type { AdminModel } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { formatMoney } from '../../../shell/kit/format'
import { PRICE_SEPARATOR } from '../../../shell/kit/models'
import { isMediaOnlyModel } from './capabilities'
import { DEFAULT_MARKUP_MICROS, formatMarkup, type MarginVerdict, marginVerdict } from './priceFloor'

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
  if (!cost || cost <= 0) return null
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

/** Where a model has no price for cached tokens, they sell at the input price. */
export function inputCostLines(model: AdminModel, markup = DEFAULT_MARKUP_MICROS): CostLine[] {
  if (isMediaOnlyModel(model)) return []
  const input = model.inputPricePerMillionMicrounits
  const hourly = model.cacheWrite1hPricePerMillionMicrounits
  return [
    costLine('成本', input, model.inputCostPerMillionMicrounits, markup),
    costLine(
      '命中成本',
      model.cachedInputPricePerMillionMicrounits ?? input,
      model.cachedInputCostPerMillionMicrounits,
      markup,
    ),
    typeof hourly === 'number' &&
      costLine('1小时缓存写入成本', hourly, model.cacheWrite1hCostPerMillionMicrounits, markup),
    costLine(
      '默认写入成本 · 5分钟',
      model.cacheWritePricePerMillionMicrounits ?? input,
      model.cacheWriteCostPerMillionMicrounits,
      markup,
    ),
  ].filter(isLine)
}

export function outputCostLines(model: AdminModel, markup = DEFAULT_MARKUP_MICROS): CostLine[] {
  const { capabilities } = model
  return [
    !isMediaOnlyModel(model) &&
      costLine('成本', model.outputPricePerMillionMicrounits, model.outputCostPerMillionMicrounits, markup),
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
