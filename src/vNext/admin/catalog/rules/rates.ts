import type { AdminModel, ModelCosts, ModelPrices } from '../../../core/api/types'

export type TokenPriceField = Extract<keyof ModelPrices, `${string}PerMillionMicrounits`>
export type TokenCostField = Extract<keyof ModelCosts, `${string}PerMillionMicrounits`>

/** A price per million tokens with the cost that it has to cover. `Field` is a field of the editor's form. */
interface TokenRate<Field = string> {
  /** Tokens that go in, or those that come out. */
  readonly side: 'input' | 'output'
  /**
   * What it means to leave the price empty. `as-input`: such tokens cost as much as plain input. `off`: they are not
   * sold, which a stored 0 says as well.
   */
  readonly whenEmpty: 'refused' | 'as-input' | 'off'
  /** Running text names it after the others of its side. */
  readonly isLastInText?: true
  /** All texts are keys. */
  readonly price: {
    readonly stored: TokenPriceField
    readonly field: Field
    readonly label: string
    readonly placeholder?: string
    readonly complaint: string
    /** As the list of models puts it; the price alone where this is left out. */
    readonly listed?: string
  }
  readonly cost: {
    readonly stored: TokenCostField
    readonly field: Field
    readonly label: string
    /** What a complaint calls it. */
    readonly name: string
    readonly listed: string
  }
}

const NO_PRICE = '请输入有效的价格（元/百万 tokens，最多 6 位小数）'

const RATES = [
  {
    side: 'input',
    whenEmpty: 'refused',
    price: {
      stored: 'inputPricePerMillionMicrounits',
      field: 'inputYuan',
      label: '输入价 · 缓存未命中（元/百万）',
      complaint: NO_PRICE,
    },
    cost: {
      stored: 'inputCostPerMillionMicrounits',
      field: 'inputCostYuan',
      label: '输入成本 · 缓存未命中',
      name: '输入成本',
      listed: '成本',
    },
  },
  {
    side: 'input',
    whenEmpty: 'as-input',
    price: {
      stored: 'cachedInputPricePerMillionMicrounits',
      field: 'cachedYuan',
      label: '输入价 · 缓存命中（元/百万，选填）',
      placeholder: '留空 = 不区分命中/未命中',
      complaint: '缓存命中价无效（元/百万 tokens，最多 6 位小数；留空表示不区分命中/未命中）',
      listed: '命中 {price}',
    },
    cost: {
      stored: 'cachedInputCostPerMillionMicrounits',
      field: 'cachedCostYuan',
      label: '输入成本 · 缓存命中',
      name: '缓存命中成本',
      listed: '命中成本',
    },
  },
  {
    side: 'input',
    whenEmpty: 'as-input',
    isLastInText: true,
    price: {
      stored: 'cacheWritePricePerMillionMicrounits',
      field: 'cacheWriteYuan',
      label: '默认缓存写入价 · 5分钟（元/百万，选填）',
      placeholder: '留空 = 写入按输入价计',
      complaint: '缓存写入价无效（元/百万 tokens，最多 6 位小数；留空表示不区分）',
      listed: '默认写入（5分钟）{price}',
    },
    cost: {
      stored: 'cacheWriteCostPerMillionMicrounits',
      field: 'cacheWriteCostYuan',
      label: '默认写入成本 · 5分钟',
      name: '缓存写入成本',
      listed: '默认写入成本 · 5分钟',
    },
  },
  {
    side: 'input',
    whenEmpty: 'off',
    price: {
      stored: 'cacheWrite1hPricePerMillionMicrounits',
      field: 'cacheWrite1hYuan',
      label: '1小时缓存写入价（元/百万，选填）',
      placeholder: '留空 = 关闭1小时缓存',
      complaint: '1小时缓存写入价无效（元/百万，最多6位小数；留空关闭）',
      listed: '1小时写入 {price} · 仅 /v1/messages 主动选择',
    },
    cost: {
      stored: 'cacheWrite1hCostPerMillionMicrounits',
      field: 'cacheWrite1hCostYuan',
      label: '1小时缓存写入成本',
      name: '1小时缓存写入成本',
      listed: '1小时缓存写入成本',
    },
  },
  {
    side: 'output',
    whenEmpty: 'refused',
    price: {
      stored: 'outputPricePerMillionMicrounits',
      field: 'outputYuan',
      label: '输出价（元/百万）',
      complaint: NO_PRICE,
    },
    cost: {
      stored: 'outputCostPerMillionMicrounits',
      field: 'outputCostYuan',
      label: '输出成本',
      name: '输出成本',
      listed: '成本',
    },
  },
] as const satisfies readonly TokenRate[]

export type RateField = (typeof RATES)[number]['price' | 'cost']['field']

/** All that is sold by the token, in the order of the editor: whoever adds a price adds a row. */
export const TOKEN_RATES: readonly TokenRate<RateField>[] = RATES

export const ratesOf = (side: TokenRate['side']) => TOKEN_RATES.filter(rate => rate.side === side)

export const inTextOrder = (rates: typeof TOKEN_RATES) =>
  rates.toSorted((one, other) => Number(one.isLastInText ?? false) - Number(other.isLastInText ?? false))

/** What tokens of this rate are sold at; nothing where they are not sold. */
export function rateInForce({ whenEmpty, price }: TokenRate, model: AdminModel): number | null {
  const set = model[price.stored] ?? null
  return whenEmpty === 'as-input' ? (set ?? model.inputPricePerMillionMicrounits) : set
}
