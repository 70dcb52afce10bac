import { describe, expect, it } from 'vitest'
import type { Model } from '../../../core/api/types'
import { modelVendorName } from '../../../core/modelVendor'
import {
  charsForAmount,
  fallbackChatModelId,
  filterAllowedModels,
  formatCharAmount,
  imageEditFlags,
  modelExactPriceText,
  modelFriendlyPriceText,
  prettyModelName,
  textAmountAnalogy,
} from '.'

const model = (changes: Partial<Model> = {}): Model => ({
  id: 'm',
  displayName: 'M',
  provider: 'p',
  vendor: '',
  description: '',
  capabilities: ['text'],
  priceVersion: '',
  contextWindow: 128_000,
  status: 'available',
  inputPricePerMillionMicrounits: 2_000_000,
  outputPricePerMillionMicrounits: 8_000_000,
  ...changes,
})
const painter = model({ id: 'painter', capabilities: ['image'], imagePricePerImageMicrounits: 300_000 })
const editor = { ...painter, id: 'editor', imageRefSupported: true }

describe('names', () => {
  it.each([
    ['o3-mini', 'GPT'],
    ['proto3', ''],
    ['glm-via-qwen', '阿里云'],
    ['Moonshot V1', '月之暗面'],
    ['Nano Banana', ''],
  ])('finds the maker of %s', (name, vendor) => expect(modelVendorName(name)).toBe(vendor))

  it.each([
    ['', 'deepseek-v4-flash', 'DeepSeek V4 Flash'],
    ['Kimi K3-Turbo', 'k', 'Kimi K3-Turbo'],
    ['gpt-5.6--turbo', 'k', 'GPT 5.6 Turbo'],
    ['constructor-x', 'k', 'Constructor X'],
    ['claude', 'k', 'claude'],
  ])('writes "%s" (%s) as %s', (name, id, written) => expect(prettyModelName(name, id)).toBe(written))
})

describe('what a chat may use', () => {
  it('falls back to a text model that is up', () => {
    const down = model({ id: 'down', status: 'offline' })
    const up = model({ id: 'up' })
    expect(fallbackChatModelId([editor, down, up], 'editor')).toBeNull()
    expect(fallbackChatModelId([painter, down, up], 'painter')).toBe('up')
    expect(fallbackChatModelId([painter, down], null)).toBe('down')
    expect(fallbackChatModelId([painter], 'gone')).toBeNull()
  })

  it('ignores an allow list that names nothing offered', () => {
    expect(filterAllowedModels([painter, editor], ['editor'])).toEqual([editor])
    expect(filterAllowedModels([painter, editor], ['gone'])).toHaveLength(2)
  })

  it('marks requests to models that change pictures', () => {
    expect([editor, painter, null].map(imageEditFlags)).toEqual([{ imageEdit: true }, {}, {}])
  })
})

describe('prices', () => {
  it.each([
    [0.004, '100 字'],
    [0.5, '5000 字'],
    [0.996, '1 万字'],
    [4.444, '4.4 万字'],
    [123.4, '123 万字'],
  ])('writes %s ten thousands of characters as %s', (amount, text) =>
    expect(formatCharAmount(amount)).toBe(text),
  )

  it.each([
    [60, '≈ 一部《红楼梦》'],
    [17.9, '≈ 一本《活着》'],
    [4.44, '≈ 22 篇公众号长文'],
    [0.01, '≈ 1 篇高考作文'],
  ])('compares %s with %s', (amount, text) => expect(textAmountAnalogy(amount)).toBe(text))

  it('says what a yuan buys, and counts more tokens for Claude', () => {
    const claude = model({ id: 'my-Claude', outputPricePerMillionMicrounits: 15_000_000 })
    expect(modelFriendlyPriceText(claude)).toBe('¥1 ≈ 写 4.4 万字 · 读 33.3 万字 · ≈ 22 篇公众号长文')
    expect(charsForAmount(1_000_000, claude)).toBe('50 万字')
    expect(charsForAmount(1_000_000, { ...claude, id: 'claude-x' })).toBe('33.3 万字')
    expect(charsForAmount(0, claude)).toBeNull()
  })

  it('lists every rate that exists', () => {
    const full = model({
      capabilities: ['text', 'image'],
      cachedInputPricePerMillionMicrounits: 0,
      cacheWritePricePerMillionMicrounits: 2_500_000,
      cacheWrite1hPricePerMillionMicrounits: 4_000_000,
      imagePricePerImageMicrounits: 200_000,
    })
    expect(modelExactPriceText(full)).toBe(
      '每百万 tokens · 输入 ¥2.00（命中 ¥0.00） · 写缓存（默认5分钟） ¥2.50 · 输出 ¥8.00' +
        ' · 1小时写入 ¥4.00 · 仅 /v1/messages 主动选择 · 生图 ¥0.20/张',
    )
  })

  it('shows the exact rates where no amount of text can be said', () => {
    expect(modelFriendlyPriceText(painter)).toBe('按次计费 ·\u00a0¥0.30/张')
    expect(modelFriendlyPriceText(model({ outputPricePerMillionMicrounits: 0 }))).toBe(
      '每百万 tokens · 输入\u00a0¥2.00 · 输出\u00a0¥0.00',
    )
    expect(modelExactPriceText({ ...painter, imagePricePerImageMicrounits: null })).toBe('按次计费 · 未定价')
  })
})
