import type { AdminModel, ModelStatus } from '../../../core/api/types'
import { modelVendorName } from '../../../core/modelVendor'
import { costMicrosToText, microsToText } from '../../shared/yuanText'
import { type BillingMode, hasChatCapability, initialPriceMode } from '../rules/capabilities'
import { type RateField, TOKEN_RATES } from '../rules/rates'
import { type VideoOptions, videoOptionsFromCapabilities } from '../rules/videoOptions'

type RateTexts = { readonly [Field in RateField]: string }

type SecondsTexts = Pick<VideoOptions, 'secondsMin' | 'secondsDefault' | 'secondsOnly'>

/** The fields that people type in; prices and costs in yuan. */
export interface ModelFormTexts extends RateTexts, SecondsTexts {
  readonly id: string
  readonly displayName: string
  readonly vendor: string
  readonly description: string
  readonly upstreamModel: string
  readonly contextWindow: string
  readonly imageYuan: string
  readonly imageCostYuan: string
  readonly videoYuan: string
  readonly videoCostYuan: string
  readonly ttsYuan: string
  readonly ttsCostYuan: string
  /** Typed, but not added: aliases are stored apart from the form. */
  readonly newAlias: string
}

export interface ModelEditorForm extends ModelFormTexts, VideoOptions {
  readonly priceMode: BillingMode
  readonly status: ModelStatus
  readonly vision: boolean
  /** Media modes: it sells as a chat model too. */
  readonly keepsChat: boolean
  /** Media modes: it stays on the shelf of the mode. */
  readonly providesSide: boolean
}

export interface FormFault {
  readonly fault: string
  /** The field to mark. */
  readonly field?: keyof ModelFormTexts
}

/** A stored model, or a new one. */
export function formOf(model: AdminModel | null): ModelEditorForm {
  return {
    ...rateTexts(model),
    ...videoOptionsFromCapabilities(model),
    id: model?.id ?? '',
    displayName: model?.displayName ?? '',
    vendor: model?.vendor ?? '',
    description: model?.description ?? '',
    upstreamModel: model?.upstreamModel ?? '',
    priceMode: initialPriceMode(model),
    status: model?.status ?? 'available',
    vision: model?.capabilities.includes('vision') ?? false,
    keepsChat: hasChatCapability(model),
    providesSide: true,
    contextWindow: model ? String(model.contextWindow) : '',
    imageYuan: costMicrosToText(model?.imagePricePerImageMicrounits),
    imageCostYuan: costMicrosToText(model?.imageCostMicrounits),
    videoYuan: costMicrosToText(model?.videoPricePerSecondMicrounits),
    videoCostYuan: costMicrosToText(model?.videoCostPerSecondMicrounits),
    ttsYuan: costMicrosToText(model?.ttsPricePerKcharMicrounits),
    ttsCostYuan: costMicrosToText(model?.ttsCostPerKcharMicrounits),
    newAlias: '',
  }
}

/** What the name of an upstream model says of the new model that is made from it. */
export const formFromUpstream = (name: string) =>
  ({
    id: name,
    displayName: name,
    vendor: modelVendorName(name),
    upstreamModel: name,
    priceMode: initialPriceMode(null, name),
  }) satisfies Partial<ModelEditorForm>

function rateTexts(model: AdminModel | null): RateTexts {
  const texts = TOKEN_RATES.flatMap(({ whenEmpty, price, cost }) => {
    const stored = model?.[price.stored]
    const isZeroShown = whenEmpty !== 'off' && typeof stored === 'number'
    return [
      [price.field, isZeroShown ? microsToText(stored) : costMicrosToText(stored)],
      [cost.field, costMicrosToText(model?.[cost.stored])],
    ]
  })
  return Object.fromEntries(texts)
}
