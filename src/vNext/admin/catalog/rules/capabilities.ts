import type { AdminModel, ModelCapability } from '../../../core/api/types'
import { isImageGenerationModel, isVideoGenerationModel, isVoiceModel } from '../../../shell/kit/models'

/** The capabilities that put a model on a shelf of the product. */
export const SHELF_CAPABILITIES = ['text', 'image', 'video', 'tts'] as const satisfies ModelCapability[]

/** What is sold on the shelves other than the chat's, each with a price of its own kind. */
export type SideMode = 'image' | 'video' | 'tts'

/** A model may sell in several ways; an editor prices one at a time. */
export type BillingMode = 'token' | SideMode

type Capable = Pick<AdminModel, 'capabilities'>

export const isImageOnlyModel = (model: Capable | null): boolean =>
  model !== null && isImageGenerationModel(model)
export const isVideoOnlyModel = (model: Capable | null): boolean =>
  model !== null && isVideoGenerationModel(model)
export const isTtsOnlyModel = (model: Capable | null): boolean => model !== null && isVoiceModel(model)

/** Sells something, but no chat. */
export const isMediaOnlyModel = (model: Capable): boolean =>
  isImageOnlyModel(model) || isVideoOnlyModel(model) || isTtsOnlyModel(model)

export const hasChatCapability = (model: Capable | null): boolean =>
  model?.capabilities.includes('text') ?? false

export const isOnAnyShelf = (capabilities: readonly ModelCapability[]): boolean =>
  SHELF_CAPABILITIES.some(shelf => capabilities.includes(shelf))

/** The billing mode that an editor opens with; for a new model its upstream name tells. */
export function initialPriceMode(model: Capable | null, upstreamName = ''): BillingMode {
  if (!model) {
    if (/tts|speech/i.test(upstreamName)) return 'tts'
    return /image/i.test(upstreamName) ? 'image' : 'token'
  }
  if (isVideoOnlyModel(model)) return 'video'
  if (isImageOnlyModel(model)) return 'image'
  return isTtsOnlyModel(model) ? 'tts' : 'token'
}

interface CapabilityChoices {
  /** Chat models only: reads pictures. */
  readonly vision: boolean
  /** Media modes: whether it also sells as a chat model; as before when left out. */
  readonly keepsChat?: boolean
  /** Media modes: takes the model off the shelf of this mode. */
  readonly dropSide: boolean
}

/** The capabilities after a save in one billing mode; those of other modes stay. */
export function capabilitiesForSave(
  model: Capable | null,
  mode: BillingMode,
  { vision, keepsChat = hasChatCapability(model), dropSide }: CapabilityChoices,
): ModelCapability[] {
  const kept = new Set(model?.capabilities)
  const put = (capability: ModelCapability, isOn: boolean) =>
    isOn ? kept.add(capability) : kept.delete(capability)
  if (mode === 'token') {
    put('text', true)
    put('vision', vision)
  } else {
    put(mode, !dropSide)
    put('text', keepsChat)
    if (!keepsChat) put('vision', false)
  }
  return [...kept]
}
