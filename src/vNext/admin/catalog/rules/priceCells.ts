import type { AdminModel } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { formatContextWindow, formatMoney, formatPerMillion, NO_VALUE } from '../../../shell/kit/format'
import { PRICE_SEPARATOR } from '../../../shell/kit/models'
import { isImageOnlyModel, isMediaOnlyModel, isTtsOnlyModel, isVideoOnlyModel } from './capabilities'
import { inTextOrder, ratesOf } from './rates'

// The price cells of the model list. The parts of a cell are for tables that give each a line of its own.

export const TTS_UNPRICED_TEXT = '未定价 · 配音选不到'

type MaybePrice = number | null | undefined

/** A text with the price in it; nothing where there is no price. */
const priced = (key: string, price: MaybePrice, format: (micros: number) => string = formatPerMillion) =>
  typeof price === 'number' ? [translate(key, { price: format(price) })] : []

/** Media that cost nothing are media without a price. */
const pricedMedia = (key: string, price: MaybePrice) => priced(key, price || null, formatMoney)

/** What tokens cost, each rate on its own. */
const rateParts = (model: AdminModel, rates: ReturnType<typeof ratesOf>): string[] =>
  rates.flatMap(({ price: { stored, listed } }) =>
    listed ? priced(listed, model[stored]) : formatPerMillion(model[stored] ?? 0),
  )

export const inputPriceParts = (model: AdminModel): string[] =>
  isMediaOnlyModel(model) ? [NO_VALUE] : rateParts(model, ratesOf('input'))

export function outputPriceParts(model: AdminModel): string[] {
  const { capabilities, imagePricePerImageMicrounits, videoPricePerSecondMicrounits } = model
  const { ttsPricePerKcharMicrounits } = model
  if (isImageOnlyModel(model)) return mediaPrice('{price}/张', imagePricePerImageMicrounits, '按次')
  if (isVideoOnlyModel(model)) return mediaPrice('{price}/秒', videoPricePerSecondMicrounits, '按秒')
  if (isTtsOnlyModel(model)) {
    return mediaPrice('{price}/千字', ttsPricePerKcharMicrounits, '按千字', translate(TTS_UNPRICED_TEXT))
  }
  const sides = [
    ...(capabilities.includes('image') ? pricedMedia('生图 {price}/张', imagePricePerImageMicrounits) : []),
    ...(capabilities.includes('video') ? pricedMedia('视频 {price}/秒', videoPricePerSecondMicrounits) : []),
    ...(capabilities.includes('tts') ? voicePrice(ttsPricePerKcharMicrounits) : []),
  ]
  return [...rateParts(model, ratesOf('output')), ...sides]
}

function mediaPrice(key: string, price: MaybePrice, billed: string, unpriced = NO_VALUE): string[] {
  const [text] = pricedMedia(key, price)
  return text === undefined ? [unpriced] : [text, translate(billed)]
}

/** A voice without a price is offered nowhere, which nobody notices unless it is said. */
function voicePrice(price: MaybePrice): string[] {
  const text = pricedMedia('配音 {price}/千字', price)
  return text.length > 0 ? text : [translate('配音 {text}', { text: translate(TTS_UNPRICED_TEXT) })]
}

export const inputPriceText = (model: AdminModel): string =>
  isMediaOnlyModel(model) ? NO_VALUE : rateParts(model, inTextOrder(ratesOf('input'))).join(PRICE_SEPARATOR)
export const outputPriceText = (model: AdminModel): string => outputPriceParts(model).join(PRICE_SEPARATOR)

export const contextCellText = (model: AdminModel): string =>
  isMediaOnlyModel(model) ? NO_VALUE : formatContextWindow(model.contextWindow)
