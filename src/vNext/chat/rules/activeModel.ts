import type { Model } from '../../core/api/types'
import { isImageEditModel } from '../../shell/kit/models'
import type { ChatState } from '../state/chatState'

/** A model's record; a price group may offer models that the general list lacks. */
export function findModel(
  { models, groups }: Pick<ChatState, 'models' | 'groups'>,
  id: string | null | undefined,
): Model | undefined {
  const isWanted = (model: Model) => model.id === id
  return models.find(isWanted) ?? groups?.flatMap(group => group.models).find(isWanted)
}

export const findActiveModel = (state: ChatState): Model | null =>
  findModel(state, state.activeModelId) ?? null

export function isEditingImages(state: ChatState): boolean {
  const model = findActiveModel(state)
  return model !== null && isImageEditModel(model)
}

/** Said when it does not; a text key. */
export const NEEDS_VISION = '当前模型不支持识图，请切换带视觉能力的模型；想改图可选带「改图」标的模型'

export function takesImages(state: ChatState): boolean {
  const model = findActiveModel(state)
  return model !== null && (model.capabilities.includes('vision') || isImageEditModel(model))
}
