import type { AdminModel } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { microsFromText } from '../../shared/yuanText'
import type { SideMode } from '../rules/capabilities'
import { costChangeToPatch, costFieldChange } from '../rules/costField'
import type { Change, PriceInput, RateChanges } from '../rules/pricePatch'
import { TOKEN_RATES } from '../rules/rates'
import { parseVideoSeconds, type VideoOptions } from '../rules/videoOptions'
import type { FormFault, ModelEditorForm } from './modelForm'
import { SIDE_PRICES } from './pricePairs'

const PRICE_FAULTS = {
  image: '按次计费请输入有效的每张价格（元/次，大于 0，最多 6 位小数）',
  video: '按秒计费请输入有效的每秒价格（元/秒，大于 0，最多 6 位小数）',
  tts: '按千字计费请输入有效的配音价格（元/千字，大于 0，最多 6 位小数）',
} as const satisfies Record<SideMode, string>

const COST_FAULTS = {
  image: '成本无效（元/张，最多 6 位小数；留空表示未登记、不做倒挂检查）',
  video: '成本无效（元/秒，最多 6 位小数；留空表示未登记、不做倒挂检查）',
} as const

/** The prices of the current billing mode, or the first thing that is wrong with them. */
export function checkPrices(form: ModelEditorForm, model: AdminModel | null): PriceInput | FormFault {
  switch (form.priceMode) {
    case 'token':
      return checkTokenPrices(form, model)
    case 'tts':
      return checkVoicePrice(form, model)
    case 'image':
      return checkMediaPrice('image', form)
    case 'video': {
      const prices = checkMediaPrice('video', form)
      return 'fault' in prices ? prices : (videoSecondsFault(form) ?? prices)
    }
  }
}

/** An optional amount: null for an empty field. */
function optionalMicros(text: string): number | null | 'invalid' {
  return text.trim() === '' ? null : (microsFromText(text) ?? 'invalid')
}

function checkMediaPrice(mode: 'image' | 'video', form: ModelEditorForm): PriceInput | FormFault {
  const fields = SIDE_PRICES[mode]
  const price = microsFromText(form[fields.price])
  if (!price) return { fault: translate(PRICE_FAULTS[mode]), field: fields.price }
  const cost = optionalMicros(form[fields.cost])
  return cost === 'invalid'
    ? { fault: translate(COST_FAULTS[mode]), field: fields.cost }
    : { mode, price, cost }
}

/** A stored 0 is no amount. Undefined where the text leaves the stored one as it is. */
function changedMicros(text: string, stored: Change): Change | 'invalid' {
  const change = costFieldChange(text, stored)
  return change.kind === 'invalid' ? 'invalid' : costChangeToPatch(change)
}

function checkVoicePrice(form: ModelEditorForm, model: AdminModel | null): PriceInput | FormFault {
  const price = microsFromText(form.ttsYuan)
  if (!price) return { fault: translate(PRICE_FAULTS.tts), field: 'ttsYuan' }
  const cost = changedMicros(form.ttsCostYuan, model?.ttsCostPerKcharMicrounits)
  return cost === 'invalid'
    ? { fault: translate('配音成本无效（元/千字，最多 6 位小数；留空表示未登记）'), field: 'ttsCostYuan' }
    : { mode: 'tts', price, cost }
}

const READ_PRICE = {
  refused: text => microsFromText(text) ?? 'invalid',
  'as-input': optionalMicros,
  off: changedMicros,
} as const satisfies Record<string, (text: string, stored: Change) => Change | 'invalid'>

/** What must be there is looked at first. */
const CHECK_ORDER = [
  ...TOKEN_RATES.filter(({ whenEmpty }) => whenEmpty === 'refused'),
  ...TOKEN_RATES.filter(({ whenEmpty }) => whenEmpty !== 'refused'),
]

function checkTokenPrices(form: ModelEditorForm, model: AdminModel | null): PriceInput | FormFault {
  const rates: RateChanges = {}
  for (const { whenEmpty, price } of CHECK_ORDER) {
    const amount = READ_PRICE[whenEmpty](form[price.field], model?.[price.stored])
    if (amount === 'invalid') return { fault: translate(price.complaint), field: price.field }
    rates[price.stored] = amount
  }
  const contextWindow = /^\d+$/.test(form.contextWindow.trim()) ? Number(form.contextWindow) : 0
  if (contextWindow < 1 || !Number.isSafeInteger(contextWindow)) {
    return { fault: translate('上下文窗口需为正整数（tokens）'), field: 'contextWindow' }
  }
  for (const { cost } of CHECK_ORDER) {
    const amount = changedMicros(form[cost.field], model?.[cost.stored])
    if (amount === 'invalid') {
      const name = translate(cost.name)
      const fault = translate('{name}无效（元/百万 tokens，最多 6 位小数；留空表示未登记）', { name })
      return { fault, field: cost.field }
    }
    rates[cost.stored] = amount
  }
  return { mode: 'token', rates, contextWindow }
}

function videoSecondsFault({ secondsMin, secondsDefault, secondsOnly }: VideoOptions): FormFault | null {
  const wrong = (field: FormFault['field'], fault: string) => ({ fault: translate(fault), field })
  const least = parseVideoSeconds(secondsMin)
  if (!least || least.length > 1) return wrong('secondsMin', '最短时长需为 4–15 的单个整数（留空=不限制）')
  const usual = parseVideoSeconds(secondsDefault)
  if (!usual || usual.length > 1) {
    return wrong('secondsDefault', '默认时长需为 4–15 的单个整数（留空=跟随最短时长）')
  }
  const offered = parseVideoSeconds(secondsOnly)
  if (!offered) return wrong('secondsOnly', '时长枚举需为 4–15 的整数、逗号分隔（如 5,10；留空=连续区间）')
  const [min = 0] = least
  const [preset] = usual
  if (preset !== undefined && preset < min) return wrong('secondsDefault', '默认时长不能低于最短时长')
  if (offered.some(seconds => seconds < min)) return wrong('secondsOnly', '时长枚举里不能有低于最短时长的值')
  return preset !== undefined && offered.length > 0 && !offered.includes(preset)
    ? wrong('secondsDefault', '默认时长必须落在时长枚举集合内（或清空默认，自动取集合最小值）')
    : null
}
