/*
 * Checks the money rules of the catalogue: margins against the price floor, cost fields, save
 * patches, the texts of the model list and the consent to low prices. Amounts are in micro-units,
 * so 1_000_000 is ¥1. The cell tests share three model records, while the other tests build their
 * own input.
 */
import { describe, expect, it } from 'vitest'
import { adminModel } from '../../../testing/records/models'
import { costMicrosToText } from '../../shared/yuanText'
import { costChangeToPatch, costFieldChange } from './costField'
import { inputCostLines, outputCostLines } from './costLines'
import { contextCellText, inputPriceText, outputPriceText } from './priceCells'
import { createPriceConsent } from './priceConsent'
import { formatMarkup, marginFromText, marginVerdict, markupInForce } from './priceFloor'
import { buildPricePatch } from './pricePatch'

describe('the margin of a price', () => {
  // A price below cost is reported as such even where the markup is under ×1, and a markup of 0 or
  // NaN falls back to ×1.5. In the last row the price side is 16_001_329_329_000_000 and the floor
  // side is one more; as plain numbers both round to the same value, and the verdict would be ok.
  it.each([
    [900_000, 1_000_000, undefined, { kind: 'below-cost', lossMicro: 100_000 }],
    [1_000_000, 1_000_000, undefined, { kind: 'below-floor', ratio: 1 }],
    [1_500_000, 1_000_000, undefined, { kind: 'ok', ratio: 1.5 }],
    [1_500_000, 1_000_000, 2_000_000, { kind: 'below-floor', ratio: 1.5 }],
    [900_000, 1_000_000, 500_000, { kind: 'below-cost', lossMicro: 100_000 }],
    [1_200_000, 1_000_000, 0, { kind: 'below-floor', ratio: 1.2 }],
    [1_200_000, 1_000_000, Number.NaN, { kind: 'below-floor', ratio: 1.2 }],
    [1_000_000, 0, undefined, { kind: 'no-cost' }],
    [1_000_000, null, undefined, { kind: 'no-cost' }],
    // Just under the floor, where the products no longer fit into a number.
    [16_001_329_329, 12_000_999_997, 1_333_333, { kind: 'below-floor', ratio: 1.33 }],
  ])('%d over a cost of %d at ×%d', (price, cost, markup, verdict) => {
    expect(marginVerdict(price, cost, markup)).toEqual(verdict)
  })

  // A blank cost decides before the price is read, so even "letters" gives no-cost. A typed price
  // of 0 gives null here, whereas marginVerdict itself would call it below cost.
  it.each([
    ['1.2', '1', { kind: 'below-floor', ratio: 1.2 }],
    ['0.5', '0.8', { kind: 'below-cost', lossMicro: 300_000 }],
    ['letters', ' ', { kind: 'no-cost' }],
    ['0', '1', null],
    ['1', '0', null],
    ['1', 'letters', null],
    ['9'.repeat(306), '1', null],
  ])('typed: %s over %s', (price, cost, verdict) => expect(marginFromText(price, cost)).toEqual(verdict))

  it('takes the markup from the settings', () => {
    expect(markupInForce({ priceFloorMarkupMicros: 1_200_000, defaultMarkupMicros: 2_000_000 })).toBe(
      1_200_000,
    )
    // A floor markup of 0 is skipped as not positive, and the default markup from the settings is
    // next in line.
    expect(markupInForce({ priceFloorMarkupMicros: 0, defaultMarkupMicros: 2_000_000 })).toBe(2_000_000)
    expect(markupInForce(null)).toBe(1_500_000)
    expect([1_500_000, 2_000_000, 1_234_567].map(formatMarkup)).toEqual(['1.5', '2', '1.234567'])
  })
})

// Null clears the stored cost and undefined leaves it alone. Empty text over a stored 0 therefore
// sends undefined, as there is nothing to clear, while a typed "0" is sent as a real 0.
it.each([
  ['', 800_000, null],
  ['', 0, undefined],
  ['', undefined, undefined],
  ['0.8', 800_000, undefined],
  [' 0.9 ', 800_000, 900_000],
  ['0', null, 0],
  ['0.1234567', null, 'invalid'],
  ['.5', null, 'invalid'],
])('a cost field with "%s" over a stored %s sends %s', (text, stored, sent) => {
  const change = costFieldChange(text, stored)
  expect(change.kind === 'invalid' ? 'invalid' : costChangeToPatch(change)).toBe(sent)
})

// A stored 0 shows as empty text, which costFieldChange reads as keep, so an untouched field
// changes nothing.
it('shows stored costs as plain numbers', () => {
  expect([300_000, 1, 0, null].map(costMicrosToText)).toEqual(['0.3', '0.000001', '', ''])
})

it('writes the prices of one billing mode alone', () => {
  expect(buildPricePatch({ mode: 'image', price: 300_000, cost: null })).toEqual({
    imagePriceMicrounits: 300_000,
    imageCostMicrounits: null,
  })
  // Keys are compared because toEqual ignores properties that are undefined and would miss a cost
  // left in the patch.
  expect(Object.keys(buildPricePatch({ mode: 'tts', price: 3, cost: undefined }))).toEqual([
    'ttsPricePerKcharMicrounits',
  ])
  const rates = {
    inputPricePerMillionMicrounits: 0,
    cachedInputPricePerMillionMicrounits: null,
    outputCostPerMillionMicrounits: undefined,
  }
  // Only undefined is dropped; 0 and null must survive, since they set and clear a price.
  expect(Object.entries(buildPricePatch({ mode: 'token', rates, contextWindow: 9 }))).toEqual([
    ['inputPricePerMillionMicrounits', 0],
    ['cachedInputPricePerMillionMicrounits', null],
    ['contextWindow', 9],
  ])
})

describe('the cells of the model list', () => {
  const chat = adminModel({
    capabilities: ['text', 'image', 'tts'],
    cachedInputPricePerMillionMicrounits: 0,
    cacheWrite1hPricePerMillionMicrounits: 3_000_000,
    imagePricePerImageMicrounits: 300_000,
    imageCostMicrounits: 100_000,
    cachedInputCostPerMillionMicrounits: 100_000,
    cacheWriteCostPerMillionMicrounits: 1_200_000,
    cacheWrite1hCostPerMillionMicrounits: 1_000_000,
    contextWindow: 128_000,
  })
  const picture = adminModel({ capabilities: ['image'], imageCostMicrounits: 800_000 })
  const voice = adminModel({ capabilities: ['tts'], ttsCostPerKcharMicrounits: 1 })
  const texts = (lines: readonly { text: string }[]) => lines.map(({ text }) => text)

  it('name every price', () => {
    // A cached price of 0 is still shown, while the default cache write has no price and is left
    // out.
    expect(inputPriceText(chat)).toBe(
      '¥1.50 / 百万 · 命中 ¥0.00 / 百万 · 1小时写入 ¥3.00 / 百万 · 仅 /v1/messages 主动选择',
    )
    expect(outputPriceText(chat)).toBe('¥12.00 / 百万 · 生图 ¥0.30/张 · 配音 未定价 · 配音选不到')
    expect(contextCellText(chat)).toBe('128K')
    expect([picture, voice].map(outputPriceText)).toEqual(['—', '未定价 · 配音选不到'])
    expect(outputPriceText({ ...picture, imagePricePerImageMicrounits: 300_000 })).toBe('¥0.30/张 · 按次')
    expect([inputPriceText(picture), contextCellText(picture)]).toEqual(['—', '—'])
  })

  it('set every cost against its price', () => {
    // The default write has no price of its own, so the input price of ¥1.50 is set against ¥1.20:
    // ×1.25, under the floor of ×1.5.
    expect(texts(inputCostLines(chat))).toEqual([
      '成本 ¥1.00 · ×1.5',
      '命中成本 ¥0.10 · 低于成本',
      '1小时缓存写入成本 ¥1.00 · ×3',
      '默认写入成本 · 5分钟 ¥1.20 · 低于保护价（成本 ×1.5）',
    ])
    expect(texts(outputCostLines(chat))).toEqual(['成本 ¥8.00 · ×1.5', '生图成本 ¥0.10/张 · ×3'])
    expect(texts(outputCostLines(picture))).toEqual(['生图成本 ¥0.80/张 · 低于成本'])
    expect([...inputCostLines(picture), ...outputCostLines(voice)]).toEqual([])
  })
})

it('a "yes" to prices below cost holds for those that were asked about, and for one save', async () => {
  const consent = createPriceConsent()
  const answers: boolean[] = []
  const save = (price: number, isRefused = false) =>
    consent.send(price, async isMeant => {
      // The answer is recorded before the throw, so refused saves count as well.
      answers.push(isMeant)
      if (isRefused) throw new Error()
    })
  await expect(save(1, true)).rejects.toThrow()
  consent.give()
  // This save of other prices is not covered by the consent. Because it fails, the consent for 1
  // stays; the next save of 1 uses it up, and the last one is asked about again.
  await expect(save(2, true)).rejects.toThrow()
  await save(1)
  await save(1)
  expect(answers).toEqual([false, false, true, false])
})
