import type { Model } from '../../../core/api/types'
import { modelVendorName } from '../../../core/modelVendor'

type Capable = Pick<Model, 'capabilities'>

export const isModelUp = ({ status }: Pick<Model, 'status'>): boolean =>
  status !== 'offline' && status !== 'maintenance'

export const isAvailableTextModel = (model: Pick<Model, 'status' | 'capabilities'>): boolean =>
  isModelUp(model) && model.capabilities.includes('text')

const makesOnly = ({ capabilities }: Capable, media: 'image' | 'video' | 'tts') =>
  capabilities.includes(media) && !capabilities.includes('text')

export const isImageGenerationModel = (model: Capable): boolean => makesOnly(model, 'image')
export const isVideoGenerationModel = (model: Capable): boolean => makesOnly(model, 'video')
export const isVoiceModel = (model: Capable): boolean => makesOnly(model, 'tts')

/** Takes a picture and an instruction from the chat and answers the changed picture. */
export const isImageEditModel = (
  model: Capable & Pick<Model, 'imageRefSupported' | 'imagePricePerImageMicrounits'>,
): boolean =>
  isImageGenerationModel(model) &&
  model.imageRefSupported === true &&
  (model.imagePricePerImageMicrounits ?? 0) > 0

export const isTextChatModel = (model: Capable): boolean =>
  !isImageGenerationModel(model) && !isVideoGenerationModel(model) && !isVoiceModel(model)

export const isChatUsableModel = (model: Model): boolean => isTextChatModel(model) || isImageEditModel(model)

/** What a chat request says besides when its model edits pictures. */
export const imageEditFlags = (model: Model | null | undefined): { imageEdit?: true } =>
  model && isImageEditModel(model) ? { imageEdit: true } : {}

/** The model to change to when the current one cannot chat; null while it can, or when none can. */
export function fallbackChatModelId(
  models: readonly Model[],
  currentId: string | null | undefined,
): string | null {
  if (models.some(model => model.id === currentId && isChatUsableModel(model))) return null
  const textModels = models.filter(isTextChatModel)
  return (textModels.find(isModelUp) ?? textModels[0])?.id ?? null
}

/** An allow list that names none of the models is out of date, and ignored. */
export function filterAllowedModels<M extends Pick<Model, 'id'>>(
  models: readonly M[],
  allowedIds: readonly string[],
): readonly M[] {
  const allowed = models.filter(model => allowedIds.includes(model.id))
  return allowed.length > 0 ? allowed : models
}

/** The platform's own section, for models whose name tells no maker. */
export const HOUSE_VENDOR = '栖川'

export const modelVendorGroup = ({ displayName }: Pick<Model, 'displayName'>): string =>
  modelVendorName(displayName) || HOUSE_VENDOR

const VENDOR_WORDS: ReadonlyMap<string, string> = new Map([
  ['deepseek', 'DeepSeek'],
  ['gemini', 'Gemini'],
  ['claude', 'Claude'],
  ['kimi', 'Kimi'],
  ['glm', 'GLM'],
  ['gpt', 'GPT'],
  ['grok', 'Grok'],
  ['qwen', 'Qwen'],
  ['minimax', 'MiniMax'],
])

/** Makes a name of an id-like one: "deepseek-v4-flash" reads "DeepSeek V4 Flash". */
export function prettyModelName(displayName: string, id: string): string {
  const name = (displayName || id).trim()
  const isIdLike = /^[a-z\d][a-z\d.-]*$/i.test(name) && name.includes('-')
  return isIdLike ? name.split('-').filter(Boolean).map(writtenWord).join(' ') : name
}

function writtenWord(word: string): string {
  const vendor = VENDOR_WORDS.get(word.toLowerCase())
  if (vendor) return vendor
  return /^v\d/i.test(word) ? word.toUpperCase() : word.charAt(0).toUpperCase() + word.slice(1)
}
