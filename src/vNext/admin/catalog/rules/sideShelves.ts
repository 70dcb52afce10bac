import { type AdminModel, MODEL_STATUSES, type ModelStatus } from '../../../core/api/types'
import type { BillingMode, SideMode } from './capabilities'

/** A shelf besides the chat's, with everything that the editor says about it. The texts are keys. */
export interface SideShelf {
  readonly mode: SideMode
  /** The capability that puts a model there. */
  readonly cap: SideMode
  readonly tab: string
  readonly capName: string
  /** Where users find its models. */
  readonly where: string
  readonly priceName: string
  readonly unit: string
  readonly priceOf: (model: AdminModel) => number | null | undefined
}

export const SIDE_SHELVES: readonly SideShelf[] = [
  {
    mode: 'image',
    cap: 'image',
    tab: '按次 · 每张图',
    capName: '生图',
    where: '图片生成的模型选择',
    priceName: '生图价',
    unit: '张',
    priceOf: model => model.imagePricePerImageMicrounits,
  },
  {
    mode: 'video',
    cap: 'video',
    tab: '按秒 · 生成视频',
    capName: '生视频',
    where: '视频生成的模型选择',
    priceName: '视频价',
    unit: '秒',
    priceOf: model => model.videoPricePerSecondMicrounits,
  },
  {
    mode: 'tts',
    cap: 'tts',
    tab: '按千字 · 配音',
    capName: '配音',
    where: '视频合成的配音选择',
    priceName: '配音价',
    unit: '千字',
    priceOf: model => model.ttsPricePerKcharMicrounits,
  },
]

export const sideShelfOf = (mode: BillingMode): SideShelf | null =>
  SIDE_SHELVES.find(shelf => shelf.mode === mode) ?? null

/** The billing modes in the order of the editor's buttons. */
export const BILLING_MODES: readonly { readonly mode: BillingMode; readonly label: string }[] = [
  { mode: 'token', label: '按 token 用量' },
  ...SIDE_SHELVES.map(({ mode, tab }) => ({ mode, label: tab })),
]

export const MODEL_STATUS_ORDER: readonly ModelStatus[] = MODEL_STATUSES
