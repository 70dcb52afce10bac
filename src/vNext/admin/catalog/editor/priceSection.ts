import type { AdminModel } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import type { SideMode } from '../rules/capabilities'
import { costChangeToPatch, costFieldChange } from '../rules/costField'
import type { PriceInput, TokenCostField } from '../rules/pricePatch'
import { parseVideoSeconds, type VideoOptions } from '../rules/videoOptions'
import { microsFromText } from '../rules/yuanText'
import type { ModelEditorForm, ModelFormTexts } from './modelForm'

interface TokenCost {
  readonly field: keyof ModelFormTexts
  readonly stored: TokenCostField
  /** As a complaint calls it. */
  readonly name: string
}

const TOKEN_COSTS: readonly TokenCost[] = [
  { field: 'inputCostYuan', stored: 'inputCostPerMillionMicrounits', name: '输入成本' },
  { field: 'outputCostYuan', stored: 'outputCostPerMillionMicrounits', name: '输出成本' },
  { field: 'cachedCostYuan', stored: 'cachedInputCostPerMillionMicrounits', name: '缓存命中成本' },
  { field: 'cacheWriteCostYuan', stored: 'cacheWriteCostPerMillionMicrounits', name: '缓存写入成本' },
  {
    field: 'cacheWrite1hCostYuan',
    stored: 'cacheWrite1hCostPerMillionMicrounits',
    name: '1小时缓存写入成本',
  },
]

const PRICE_FAULTS = {
  image: '按次计费请输入有效的每张价格（元/次，大于 0，最多 6 位小数）',
  video: '按秒计费请输入有效的每秒价格（元/秒，大于 0，最多 6 位小数）',
  tts: '按千字计费请输入有效的配音价格（元/千字，大于 0，最多 6 位小数）',
} as const satisfies Record<SideMode, string>

const COST_FAULTS = {
  image: '成本无效（元/张，最多 6 位小数；留空表示未登记、不做倒挂检查）',
  video: '成本无效（元/秒，最多 6 位小数；留空表示未登记、不做倒挂检查）',
} as const

/** The prices of the current billing mode, or the first thing that is wrong with them, in words. */
export function checkPrices(form: ModelEditorForm, model: AdminModel | null): PriceInput | string {
  switch (form.priceMode) {
    case 'token':
      return checkTokenPrices(form, model)
    case 'tts':
      return checkVoicePrice(form, model)
    case 'image':
      return checkMediaPrice('image', form.imageYuan, form.imageCostYuan)
    case 'video': {
      const prices = checkMediaPrice('video', form.videoYuan, form.videoCostYuan)
      return typeof prices === 'string' ? prices : (videoSecondsFault(form.videoBits) ?? prices)
    }
  }
}

/** An optional amount: null for an empty field. */
function optionalMicros(text: string): number | null | 'invalid' {
  return text.trim() === '' ? null : (microsFromText(text) ?? 'invalid')
}

function checkMediaPrice(mode: 'image' | 'video', priceText: string, costText: string): PriceInput | string {
  const price = microsFromText(priceText)
  if (!price) return translate(PRICE_FAULTS[mode])
  const cost = optionalMicros(costText)
  return cost === 'invalid' ? translate(COST_FAULTS[mode]) : { mode, price, cost }
}

function checkVoicePrice(form: ModelEditorForm, model: AdminModel | null): PriceInput | string {
  const price = microsFromText(form.ttsYuan)
  if (!price) return translate(PRICE_FAULTS.tts)
  const cost = costFieldChange(form.ttsCostYuan, model?.ttsCostPerKcharMicrounits)
  return cost.kind === 'invalid'
    ? translate('配音成本无效（元/千字，最多 6 位小数；留空表示未登记）')
    : { mode: 'tts', price, cost: costChangeToPatch(cost) }
}

function checkTokenPrices(form: ModelEditorForm, model: AdminModel | null): PriceInput | string {
  const input = microsFromText(form.inputYuan)
  const output = microsFromText(form.outputYuan)
  if (input === null || output === null) {
    return translate('请输入有效的价格（元/百万 tokens，最多 6 位小数）')
  }
  const cached = optionalMicros(form.cachedYuan)
  if (cached === 'invalid') {
    return translate('缓存命中价无效（元/百万 tokens，最多 6 位小数；留空表示不区分命中/未命中）')
  }
  const cacheWrite = optionalMicros(form.cacheWriteYuan)
  if (cacheWrite === 'invalid') {
    return translate('缓存写入价无效（元/百万 tokens，最多 6 位小数；留空表示不区分）')
  }
  const hourly = costFieldChange(form.cacheWrite1hYuan, model?.cacheWrite1hPricePerMillionMicrounits)
  if (hourly.kind === 'invalid') {
    return translate('1小时缓存写入价无效（元/百万，最多6位小数；留空关闭）')
  }
  const contextWindow = /^\d+$/.test(form.contextWindow.trim()) ? Number(form.contextWindow) : 0
  if (contextWindow < 1 || !Number.isSafeInteger(contextWindow)) {
    return translate('上下文窗口需为正整数（tokens）')
  }
  const costs: Partial<Record<TokenCostField, number | null | undefined>> = {}
  for (const { field, stored, name } of TOKEN_COSTS) {
    const change = costFieldChange(form[field], model?.[stored])
    if (change.kind === 'invalid') {
      return translate('{name}无效（元/百万 tokens，最多 6 位小数；留空表示未登记）', {
        name: translate(name),
      })
    }
    costs[stored] = costChangeToPatch(change)
  }
  const cacheWrite1h = costChangeToPatch(hourly)
  return { mode: 'token', input, output, cached, cacheWrite, cacheWrite1h, contextWindow, costs }
}

function videoSecondsFault({ secondsMin, secondsDefault, secondsOnly }: VideoOptions): string | null {
  const least = parseVideoSeconds(secondsMin)
  if (!least || least.length > 1) return translate('最短时长需为 4–15 的单个整数（留空=不限制）')
  const usual = parseVideoSeconds(secondsDefault)
  if (!usual || usual.length > 1) return translate('默认时长需为 4–15 的单个整数（留空=跟随最短时长）')
  const offered = parseVideoSeconds(secondsOnly)
  if (!offered) return translate('时长枚举需为 4–15 的整数、逗号分隔（如 5,10；留空=连续区间）')
  const [min = 0] = least
  const [preset] = usual
  if (preset !== undefined && preset < min) return translate('默认时长不能低于最短时长')
  if (offered.some(seconds => seconds < min)) return translate('时长枚举里不能有低于最短时长的值')
  return preset !== undefined && offered.length > 0 && !offered.includes(preset)
    ? translate('默认时长必须落在时长枚举集合内（或清空默认，自动取集合最小值）')
    : null
}
