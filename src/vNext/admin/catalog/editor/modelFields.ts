import { translate } from '../../../core/i18n/translate'
import type { SharedField, SharedFields } from '../../../shell/kit/data/mergeChanges'
import { formatMoney } from '../../../shell/kit/format'
import { MODEL_STATUS_LABELS } from '../../../shell/kit/ui'
import { microsFromText } from '../../shared/yuanText'
import { type RateField, TOKEN_RATES } from '../rules/rates'
import { BILLING_MODES } from '../rules/sideShelves'
import { parseVideoSeconds, type VideoOptions } from '../rules/videoOptions'
import type { ModelEditorForm } from './modelForm'

interface Option<Value> {
  readonly value: Value
  /** A text key. */
  readonly label: string
}

export const VIDEO_RATIOS: readonly Option<VideoOptions['ratio']>[] = [
  { value: 'free', label: '七值全开（Seedance 族白名单）' },
  { value: 'basic', label: '基础三值 16:9 / 9:16 / 1:1（video-ratio-basic）' },
  { value: 'fixed', label: '仅自动（video-ratio-fixed）' },
]

export const VIDEO_AUDIO: readonly Option<VideoOptions['audio']>[] = [
  { value: 'user', label: '用户可选开关' },
  { value: 'on', label: '恒有声（video-audio-fixed）' },
  { value: 'off', label: '恒无声（video-audio-fixed + video-audio-off）' },
]

const text = (label: string): SharedField<string> => ({ label, meaning: typed => typed.trim() })

const choice = <Value>(label: string, options: readonly Option<Value>[]): SharedField<Value> => ({
  label,
  show: chosen => translate(options.find(({ value }) => value === chosen)?.label ?? ''),
})

const money = (label: string): SharedField<string> => ({
  label,
  meaning: typed => microsFromText(typed) ?? typed.trim(),
  show: typed => {
    const micros = microsFromText(typed)
    return micros === null ? typed : formatMoney(micros)
  },
})

const seconds = (label: string): SharedField<string> => ({
  label,
  meaning: typed => parseVideoSeconds(typed) ?? typed,
})

const RATE_FIELDS = Object.fromEntries(
  TOKEN_RATES.flatMap(({ price, cost }) => [price, cost].map(({ field, label }) => [field, money(label)])),
) as { readonly [Field in RateField]: SharedField<string> }

/** What the editor calls its fields, and how they are compared with what a colleague has made of them. */
export const MODEL_FIELDS: SharedFields<ModelEditorForm> = {
  ...RATE_FIELDS,
  id: text('模型 ID（对外暴露的调用名）'),
  displayName: text('展示名称'),
  vendor: text('供应商（选填）'),
  description: text('描述（普通用户可见）'),
  upstreamModel: text('对接岱衡：上游模型名'),
  contextWindow: text('上下文窗口（tokens）'),
  imageYuan: money('每张价格（元/次）'),
  imageCostYuan: money('成本（元/张，选填）'),
  videoYuan: money('每秒价格（元/秒）'),
  videoCostYuan: money('成本（元/秒，选填）'),
  ttsYuan: money('配音价格（元/千字）'),
  ttsCostYuan: money('成本（元/千字，选填）'),
  newAlias: text('开发者 API 别名（选填）'),
  priceMode: choice(
    '计费方式',
    BILLING_MODES.map(({ mode, label }) => ({ value: mode, label })),
  ),
  status: { label: '状态', show: status => translate(MODEL_STATUS_LABELS[status]) },
  vision: { label: '看图（vision）' },
  keepsChat: { label: '同时作为对话模型（保留聊天货架位置）' },
  providesSide: { label: '能力' },
  imageRef: { label: '支持参考图图生（video-image-ref，须经真钱验证）' },
  imageOnly: { label: '图生专享（video-image-only：没有文生模型，用户端进档即锁图生）' },
  ratioImageAuto: {
    label:
      '图生画幅跟随参考图（video-ratio-image-auto：图生模式只许「自动」——kie 可灵族图生契约没有画幅字段）',
  },
  ratio: choice('画幅（文生侧）', VIDEO_RATIOS),
  audio: choice('音频', VIDEO_AUDIO),
  secondsMin: seconds('最短时长（秒）'),
  secondsDefault: seconds('默认时长（秒）'),
  secondsOnly: seconds('时长枚举（秒）'),
}
