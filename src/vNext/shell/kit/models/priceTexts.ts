import type { Model } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { dropTrailingZeros, fixed, formatMoney, MICROUNITS_PER_YUAN } from '../format'
import { isImageGenerationModel } from './modelKinds'

// Amounts of text count in units of 10,000 characters (万字), as Chinese readers do.

/** Between the parts of a price text; the interface breaks the line there. */
export const PRICE_SEPARATOR = ' · '

/** Models that cut Chinese into more tokens cost more for the same text. */
export const tokensPerCharFactor = (modelId: string): number => (/claude/i.test(modelId) ? 1.5 : 1)

/** How much text one yuan buys. */
export function charsPerYuan(pricePerMillionMicrounits: number, factor: number): number | null {
  return pricePerMillionMicrounits > 0 && factor > 0
    ? 100_000_000 / (pricePerMillionMicrounits * factor)
    : null
}

export function formatCharAmount(amount: number): string {
  const chars = Math.round(amount * 100) * 100
  if (amount < 1 && chars < 10_000) return translate('{n} 字', { n: Math.max(100, chars) })
  const n = amount >= 100 ? Math.round(amount) : Math.max(1, Math.round(amount * 10) / 10)
  return translate('{n} 万字', { n, west: westernAmount(n * 10_000) })
}

const westernAmount = (chars: number): string =>
  chars >= 1_000_000 ? `${dropTrailingZeros(fixed(chars / 1_000_000, 1))}M` : `${Math.round(chars / 1000)}k`

const BOOKS = [
  [60, '≈ 一部《红楼梦》'],
  [18, '≈ 一本《三体》'],
  [10, '≈ 一本《活着》'],
  [5, '≈ 半本《活着》'],
] as const satisfies readonly (readonly [number, string])[]

const ARTICLE_CHARS = 2000
const SCHOOL_ESSAY_CHARS = 800

/** The amount as something that people have read or written. */
export function textAmountAnalogy(amount: number): string {
  const book = BOOKS.find(([least]) => amount >= least)
  if (book) return translate(book[1])
  const pieces = (length: number) => Math.max(1, Math.round((amount * 10_000) / length))
  return amount >= 1
    ? translate('≈ {n} 篇公众号长文', { n: pieces(ARTICLE_CHARS) })
    : translate('≈ {n} 篇高考作文', { n: pieces(SCHOOL_ESSAY_CHARS) })
}

/** How much text an amount of money lets a model read; null where that cannot be said. */
export function charsForAmount(
  amountMicrounits: number,
  model: Pick<Model, 'id' | 'inputPricePerMillionMicrounits'> | null | undefined,
): string | null {
  if (!model || !(amountMicrounits > 0)) return null
  const factor = model.id.startsWith('claude') ? 1.5 : 1
  const perYuan = charsPerYuan(model.inputPricePerMillionMicrounits, factor)
  return perYuan === null ? null : formatCharAmount((amountMicrounits / MICROUNITS_PER_YUAN) * perYuan)
}

const isPriced = (microunits: number | null | undefined): microunits is number =>
  typeof microunits === 'number'

function imagePriceText({ capabilities, imagePricePerImageMicrounits: price }: Model): string | null {
  return capabilities.includes('image') && isPriced(price)
    ? translate('生图 {price}/张', { price: formatMoney(price) })
    : null
}

const joinParts = (parts: readonly (string | null)[]): string =>
  parts.filter(part => part !== null).join(PRICE_SEPARATOR)

/** Every rate of a model, per million tokens or per picture. */
export function modelExactPriceText(model: Model): string {
  if (isImageGenerationModel(model)) {
    const perImage = model.imagePricePerImageMicrounits
    return isPriced(perImage)
      ? translate('按次计费 · {price}/张', { price: formatMoney(perImage) })
      : translate('按次计费 · 未定价')
  }
  const hourly = model.cacheWrite1hPricePerMillionMicrounits
  return joinParts([
    translate('每百万 tokens · {input} · 输出 {output}', {
      input: inputPriceText(model),
      output: formatMoney(model.outputPricePerMillionMicrounits),
    }),
    isPriced(hourly)
      ? translate('1小时写入 {price} · 仅 /v1/messages 主动选择', { price: formatMoney(hourly) })
      : null,
    imagePriceText(model),
  ])
}

function inputPriceText(model: Model): string {
  const price = formatMoney(model.inputPricePerMillionMicrounits)
  const cached = model.cachedInputPricePerMillionMicrounits
  const cacheWrite = model.cacheWritePricePerMillionMicrounits
  return joinParts([
    isPriced(cached)
      ? translate('输入 {price}（命中 {cached}）', { price, cached: formatMoney(cached) })
      : translate('输入 {price}', { price }),
    isPriced(cacheWrite)
      ? translate('写缓存（默认5分钟） {price}', { price: formatMoney(cacheWrite) })
      : null,
  ])
}

/** Keeps each amount on the line of the word before it. */
const tieAmounts = (text: string): string => text.replaceAll(' ¥', '\u00a0¥')

export const modelPriceTextNbsp = (model: Model): string => tieAmounts(modelExactPriceText(model))

/** What one yuan buys from a model; the exact rates where that cannot be said. */
export function modelFriendlyPriceText(model: Model): string {
  const factor = tokensPerCharFactor(model.id)
  const written = charsPerYuan(model.outputPricePerMillionMicrounits, factor)
  if (isImageGenerationModel(model) || written === null) return modelPriceTextNbsp(model)
  const read = charsPerYuan(model.inputPricePerMillionMicrounits, factor)
  return tieAmounts(
    joinParts([
      translate('¥1 ≈ 写 {out}', { out: formatCharAmount(written) }),
      read === null ? null : translate('读 {in}', { in: formatCharAmount(read) }),
      textAmountAnalogy(written),
      imagePriceText(model),
    ]),
  )
}

const PRICE_TIERS = [
  [5, '¥'],
  [10, '¥¥'],
  [40, '¥¥¥'],
] as const satisfies readonly (readonly [number, string])[]

/** From "¥" for cheap to "¥¥¥¥", by the output price in yuan per million tokens. */
export const priceTierSymbol = (yuan: number): string =>
  PRICE_TIERS.find(([below]) => yuan < below)?.[1] ?? '¥¥¥¥'

export function formatShortPrice(yuan: number): string {
  if (yuan >= 100) return fixed(yuan, 0)
  return fixed(yuan, yuan >= 10 ? 1 : 2)
}
