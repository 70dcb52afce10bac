/*
 * Defines the metrics that models are ranked by and how their figures are written. A metric pairs
 * valueOf, which may give null, with a format that takes numbers only. The fact list uses the same
 * formats wrapped in orNoValue, so a figure reads alike in both places.
 */
import type { LeaderboardModel } from '../../../core/api/types'
import { fixed, NO_VALUE } from '../../../shell/kit/format'

interface Metric {
  readonly id: string
  /** Text keys, like the hint. */
  readonly label: string
  readonly hint: string
  /**
   * Set where a smaller value is the better one, as with the price.
   */
  readonly lowFirst?: boolean
  readonly valueOf: (model: LeaderboardModel) => number | null
  readonly format: (value: number) => string
}

const formatIndex = (index: number): string => fixed(index, 1)
const formatSpeed = (tokensPerSecond: number): string => `${Math.round(tokensPerSecond)} tok/s`
/**
 * A price of 0.075 gets three decimals and one of 12.5 gets two, as cheap prices differ in the
 * third.
 */
const formatPrice = (usd: number): string => `$${fixed(usd, usd < 1 ? 3 : 2)}`

/** What models can be ranked by, in the order of the chips. */
export const LEADERBOARD_METRICS = [
  {
    id: 'intelligence',
    label: '综合智能',
    hint: '智能指数：Artificial Analysis 综合 9 项评测的 0-100 分',
    valueOf: model => model.intelligenceIndex,
    format: formatIndex,
  },
  {
    id: 'coding',
    label: '编程',
    hint: '编程指数：代码与软件工程类评测综合分',
    valueOf: model => model.codingIndex,
    format: formatIndex,
  },
  {
    id: 'agentic',
    label: '智能体',
    hint: '智能体指数：工具调用与多步任务类评测综合分',
    valueOf: model => model.agenticIndex,
    format: formatIndex,
  },
  {
    id: 'price',
    label: '价格',
    hint: '混合价（3:1 输入输出）：各官方 API 牌价，美元/百万 tokens，越低越靠前；与栖川售价无关',
    lowFirst: true,
    valueOf: model => model.priceBlendedUsdPer1m,
    format: formatPrice,
  },
  {
    id: 'speed',
    label: '速度',
    hint: '输出速度：官方 API 实测中位数，tokens/秒',
    valueOf: model => model.outputTokensPerSecond,
    format: formatSpeed,
  },
] as const satisfies readonly Metric[]

/**
 * Derived from the list, whose const assertion keeps the ids as literals: a new metric extends
 * this type by itself.
 */
export type MetricId = (typeof LEADERBOARD_METRICS)[number]['id']
export type LeaderboardMetric = Metric & { readonly id: MetricId }

/**
 * Only null becomes NO_VALUE; a figure of 0 is formatted like any other.
 */
const orNoValue =
  (format: (value: number) => string) =>
  (value: number | null): string =>
    value === null ? NO_VALUE : format(value)

export const formatUsd = orNoValue(formatPrice)
export const formatScore = orNoValue(formatIndex)
export const formatTokenSpeed = orNoValue(formatSpeed)
export const formatLatency = orNoValue(seconds => `${fixed(seconds, 1)}s`)

/**
 * 2_000_000 becomes 2M, 1_500_000 becomes 1.5M, 128_000 becomes 128K, and 512 stays as it is.
 */
export const formatContextTokens = orNoValue(tokens => {
  if (tokens >= 1_000_000) {
    const millions = tokens / 1_000_000
    return `${fixed(millions, Number.isInteger(millions) ? 0 : 1)}M`
  }
  return tokens >= 1000 ? `${Math.round(tokens / 1000)}K` : String(tokens)
})

const FLAG_LETTER_A = 127_462

/** Two letters name a country; anything else has no flag. */
export function countryFlagEmoji(countryCode: string | null): string {
  if (!countryCode || !/^[a-z]{2}$/i.test(countryCode)) return ''
  // The check above leaves only A to Z, so the offsets run from 0 to 25. "cn" gives 2 and 13, thus
  // the code points 127464 and 127475, a pair that is displayed as one flag where the font has it.
  const letters = [...countryCode.toUpperCase()].map(letter => letter.charCodeAt(0) - 'A'.charCodeAt(0))
  return String.fromCodePoint(...letters.map(letter => FLAG_LETTER_A + letter))
}
