import type { AdminModel, ModelStatus } from '../../../core/api/types'
import { modelVendorName } from '../../../core/modelVendor'
import { type BillingMode, hasChatCapability, initialPriceMode } from '../rules/capabilities'
import { type VideoOptions, videoOptionsFromCapabilities } from '../rules/videoOptions'
import { costMicrosToText, microsToText } from '../rules/yuanText'

/** The fields that people type in; prices and costs in yuan. */
export interface ModelFormTexts {
  readonly id: string
  readonly displayName: string
  readonly vendor: string
  readonly description: string
  readonly upstreamModel: string
  readonly inputYuan: string
  readonly outputYuan: string
  readonly cachedYuan: string
  readonly cacheWriteYuan: string
  readonly cacheWrite1hYuan: string
  readonly contextWindow: string
  readonly inputCostYuan: string
  readonly outputCostYuan: string
  readonly cachedCostYuan: string
  readonly cacheWriteCostYuan: string
  readonly cacheWrite1hCostYuan: string
  readonly imageYuan: string
  readonly imageCostYuan: string
  readonly videoYuan: string
  readonly videoCostYuan: string
  readonly ttsYuan: string
  readonly ttsCostYuan: string
}

export interface ModelEditorForm extends ModelFormTexts {
  readonly priceMode: BillingMode
  readonly status: ModelStatus
  readonly vision: boolean
  /** Media modes: it sells as a chat model too. */
  readonly keepsChat: boolean
  /** Media modes: it stays on the shelf of the mode. */
  readonly providesSide: boolean
  readonly videoBits: VideoOptions
}

const priceText = (micros: number | null | undefined): string =>
  typeof micros === 'number' ? microsToText(micros) : ''

/** What the editor opens with: the stored model, or a new one that may be named after an upstream model. */
export function formOf(model: AdminModel | null, upstreamName: string): ModelEditorForm {
  return {
    id: model?.id ?? upstreamName,
    displayName: model?.displayName ?? upstreamName,
    vendor: model ? (model.vendor ?? '') : modelVendorName(upstreamName),
    description: model?.description ?? '',
    upstreamModel: model ? (model.upstreamModel ?? '') : upstreamName,
    priceMode: initialPriceMode(model, upstreamName),
    status: model?.status ?? 'available',
    vision: model?.capabilities.includes('vision') ?? false,
    keepsChat: hasChatCapability(model),
    providesSide: true,
    inputYuan: priceText(model?.inputPricePerMillionMicrounits),
    outputYuan: priceText(model?.outputPricePerMillionMicrounits),
    cachedYuan: priceText(model?.cachedInputPricePerMillionMicrounits),
    cacheWriteYuan: priceText(model?.cacheWritePricePerMillionMicrounits),
    cacheWrite1hYuan: costMicrosToText(model?.cacheWrite1hPricePerMillionMicrounits),
    contextWindow: model ? String(model.contextWindow) : '',
    inputCostYuan: costMicrosToText(model?.inputCostPerMillionMicrounits),
    outputCostYuan: costMicrosToText(model?.outputCostPerMillionMicrounits),
    cachedCostYuan: costMicrosToText(model?.cachedInputCostPerMillionMicrounits),
    cacheWriteCostYuan: costMicrosToText(model?.cacheWriteCostPerMillionMicrounits),
    cacheWrite1hCostYuan: costMicrosToText(model?.cacheWrite1hCostPerMillionMicrounits),
    imageYuan: costMicrosToText(model?.imagePricePerImageMicrounits),
    imageCostYuan: costMicrosToText(model?.imageCostMicrounits),
    videoYuan: costMicrosToText(model?.videoPricePerSecondMicrounits),
    videoCostYuan: costMicrosToText(model?.videoCostPerSecondMicrounits),
    ttsYuan: costMicrosToText(model?.ttsPricePerKcharMicrounits),
    ttsCostYuan: costMicrosToText(model?.ttsCostPerKcharMicrounits),
    videoBits: videoOptionsFromCapabilities(model),
  }
}
