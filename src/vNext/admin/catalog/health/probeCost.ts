/*
 * Works out what a manual probe would do and cost, and words it for the confirmation. A model
 * without the text capability gets a text about a configuration check; for others the channels are
 * counted, the cost is estimated from the catalogue prices, and both go into one sentence. Amounts
 * are in micro-units until they are formatted.
 */
import type { AdminModel, ModelHealthItem } from '../../../core/api/types'
import type { TranslateVars } from '../../../core/i18n/translate'
import { formatMoney } from '../../../shell/kit/format'
import { isMediaOnlyModel as makesOnlyMedia } from '../rules/capabilities'
import { isDisabledChannel } from '../rules/channelNames'

/** What one call of a channel is taken to use. */
export const PROBE_INPUT_TOKENS = 100
export const PROBE_OUTPUT_TOKENS = 50

/** One fen: below it an exact amount says nothing. */
const LEAST_COST = 10_000

type Capable = Partial<Pick<AdminModel, 'capabilities'>>
type Priced = Capable & Pick<AdminModel, 'inputPricePerMillionMicrounits' | 'outputPricePerMillionMicrounits'>

/**
 * Unknown capabilities do not count as media only.
 */
export const isMediaOnlyModel = ({ capabilities }: Capable): boolean =>
  capabilities !== undefined && makesOnlyMedia({ capabilities })

/** How many channels a probe would call. */
export function probeRouteCount({
  channels,
  enabledRouteCount,
}: Pick<ModelHealthItem, 'channels' | 'enabledRouteCount'>): number {
  if (channels.length === 0) return 0
  // The backend's count wins even when it is 0; names are counted only if it is null or undefined.
  return enabledRouteCount ?? channels.filter(name => !isDisabledChannel(name)).length
}

/** In micro-units; null where the prices tell nothing. */
export function probeCostEstimate(routeCount: number, model: Priced | undefined): number | null {
  if (!model || isMediaOnlyModel(model)) return null
  const { inputPricePerMillionMicrounits: input, outputPricePerMillionMicrounits: output } = model
  // One price above zero is enough for an estimate.
  if (input <= 0 && output <= 0) return null
  // With prices of 2,000,000 and 8,000,000 a call comes to 200 + 400 = 600 micro-units.
  const perCall = (input * PROBE_INPUT_TOKENS + output * PROBE_OUTPUT_TOKENS) / 1_000_000
  // Rounded up once, after multiplying: 0.4 per call over three channels gives 2, not 3.
  return Math.ceil(perCall * routeCount)
}

type Translate = (key: string, vars?: TranslateVars) => string

/** What a probe of this model will do, and what that costs. */
export function probeConfirmText(
  item: Pick<ModelHealthItem, 'displayName' | 'channels' | 'enabledRouteCount'>,
  model: Priced | undefined,
  t: Translate,
): string {
  const name = item.displayName
  if (model?.capabilities && !model.capabilities.includes('text')) {
    return t(
      '将只读检查「{name}」的媒体渠道配置，不发生成请求、不产生生成费。配置存在不代表已验证供应商余额、鉴权或成片。',
      { name },
    )
  }
  const n = probeRouteCount(item)
  if (n === 0) return t('「{name}」在网关上没有启用中的归属渠道，拨测不会调用任何上游。', { name })
  const cost = costText(probeCostEstimate(n, model), t)
  return t('将真钱调用「{name}」的 {n} 条启用渠道各一次，{cost}。已停用渠道不会被调用。', { name, n, cost })
}

function costText(estimate: number | null, t: Translate): string {
  if (estimate === null) return t('费用按该模型价目计，通常不到一分钱')
  // Three calls at 600 make 1,800, which is under the least amount, so the text says less than
  // that.
  const cost =
    estimate < LEAST_COST ? t('不到 {min}', { min: formatMoney(LEAST_COST) }) : formatMoney(estimate)
  return t('约 {cost}（按每条 ≈{input} 输入 / {output} 输出 tokens 估算，取牌价为上限）', {
    cost,
    input: PROBE_INPUT_TOKENS,
    output: PROBE_OUTPUT_TOKENS,
  })
}
