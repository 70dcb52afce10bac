/*
 * Guards sale prices against registered costs and against the floor that priceFloorMicros derives
 * from a cost. One table ties each price field to its cost field, and both guards read it: one for
 * a model's own prices, the other for prices after a group's multiplier. A price without a
 * positive cost is not checked. The guards change nothing; they return quietly or throw the first
 * refusal they find, so callers run them before writing.
 */
import type { ModelCosts, ModelPrices } from '../../../core/api/types'
import { refusal } from '../../engine/errors'
import { applyMultiplierMicros, belowFloorMessage, priceFloorMicros, yuanText } from '../../shared/prices'
import type { DemoState, StoredModel } from '../../state/types'

interface Dimension {
  price: keyof ModelPrices
  cost: keyof ModelCosts
  name: string
  unit: string
}

/** What a model is sold by, in the order in which a save checks it. */
const DIMENSIONS = {
  image: {
    price: 'imagePricePerImageMicrounits',
    cost: 'imageCostMicrounits',
    name: '出图售价',
    unit: '张',
  },
  video: {
    price: 'videoPricePerSecondMicrounits',
    cost: 'videoCostPerSecondMicrounits',
    name: '视频售价',
    unit: '秒',
  },
  input: {
    price: 'inputPricePerMillionMicrounits',
    cost: 'inputCostPerMillionMicrounits',
    name: '输入售价',
    unit: '百万 token',
  },
  output: {
    price: 'outputPricePerMillionMicrounits',
    cost: 'outputCostPerMillionMicrounits',
    name: '输出售价',
    unit: '百万 token',
  },
  cachedInput: {
    price: 'cachedInputPricePerMillionMicrounits',
    cost: 'cachedInputCostPerMillionMicrounits',
    name: '缓存命中售价',
    unit: '百万 token',
  },
  cacheWrite1h: {
    price: 'cacheWrite1hPricePerMillionMicrounits',
    cost: 'cacheWrite1hCostPerMillionMicrounits',
    name: '1小时缓存写入售价',
    unit: '百万 token',
  },
  cacheWrite: {
    price: 'cacheWritePricePerMillionMicrounits',
    cost: 'cacheWriteCostPerMillionMicrounits',
    name: '缓存写入售价',
    unit: '百万 token',
  },
  tts: {
    price: 'ttsPricePerKcharMicrounits',
    cost: 'ttsCostPerKcharMicrounits',
    name: '配音售价',
    unit: '千字',
  },
} as const satisfies Record<string, Dimension>

/**
 * The table is declared "as const satisfies", which keeps its literal keys, so a misspelt
 * dimension in the list below does not compile.
 */
type DimensionName = keyof typeof DIMENSIONS

/** The order in which a group checks the same, with what its multiplier does to a price. */
const GROUP_CHECKS: readonly { dimension: DimensionName; orInput?: true; unscaled?: true }[] = [
  { dimension: 'input' },
  { dimension: 'output' },
  { dimension: 'cachedInput', orInput: true },
  { dimension: 'cacheWrite', orInput: true },
  { dimension: 'cacheWrite1h' },
  { dimension: 'image' },
  { dimension: 'video' },
  { dimension: 'tts', unscaled: true },
]

/** Refuses a model's own prices below cost anywhere, and only then prices below their floor. */
export function checkModelPriceFloor(state: DemoState, model: StoredModel): void {
  // Only pairs with a set price and a cost above 0 are kept. A price of 0 counts as set, so it is
  // a loss against any registered cost.
  const sales = Object.values(DIMENSIONS).flatMap(({ price, cost, name, unit }) => {
    const sale = model[price]
    const registered = model[cost] ?? 0
    return sale != null && registered > 0 ? [{ name, unit, price: sale, cost: registered }] : []
  })
  // Losses are sought in all dimensions first. If the image price is only under its floor but the
  // output price is under its cost, the refusal is about the output price.
  const loss = sales.find(({ price, cost }) => price < cost)
  if (loss) {
    const { name, unit, price, cost } = loss
    throw refusal(
      409,
      'PRICE_BELOW_COST',
      `${name} ¥${yuanText(price)}/${unit} 低于登记成本 ¥${yuanText(cost)}/${unit}——每卖一${unit}亏 ¥${yuanText(cost - price)}`,
    )
  }
  // No price is below its cost by now, so a hit here lies between cost and floor.
  const breach = sales.find(({ price, cost }) => price < priceFloorMicros(state, cost))
  if (breach) throw refusal(409, 'PRICE_BELOW_FLOOR', belowFloorMessage(state, breach))
}

/** Refuses a multiplier that takes a price of one of the models below its cost or its floor. */
export function checkGroupPriceFloor(
  state: DemoState,
  models: readonly StoredModel[],
  multiplierMicros: number,
): void {
  // Here both limits are tested per dimension, so a floor breach in an earlier dimension is
  // reported before a loss in a later one.
  for (const model of models) {
    for (const { dimension, orInput, unscaled } of GROUP_CHECKS) {
      const { price, cost } = DIMENSIONS[dimension]
      // With orInput, a missing cache price is replaced by the input price. With an input price of
      // 2,000, no cachedInput price and a cachedInput cost of 2,500, a multiplier that leaves the
      // price at 2,000 is refused.
      const sale = model[price] ?? (orInput ? model.inputPricePerMillionMicrounits : null)
      const registered = model[cost] ?? 0
      if (sale == null || registered <= 0) continue
      // An unscaled price is compared as it stands, so no multiplier can make it pass or fail.
      const final = unscaled ? sale : applyMultiplierMicros(sale, multiplierMicros)
      const refuse = (code: string, limit: string) =>
        refusal(409, code, `分组中 ${model.displayName} 的最终售价低于${limit}，请明确确认后保存`)
      if (final < registered) throw refuse('PRICE_BELOW_COST', '成本')
      if (final < priceFloorMicros(state, registered)) throw refuse('PRICE_BELOW_FLOOR', '保护价')
    }
  }
}
