/*
 * Reads and sets the model that each module starts with. The choices live in three places: a flag
 * on the models for chat, moduleDefaults for image and video, and the roleplay settings.
 * defaultModelIds gathers them into one record, which is also the answer to a module update. A
 * choice is checked against the rules of its module before it is stored, and null clears it
 * without a check.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { DefaultModelIds, ModelCapability, ModelModule, ModelPrices } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { refusal } from '../../engine/errors'
import { requireModel } from '../../shared/records'
import type { DemoState, StoredModel } from '../../state/types'

interface ModuleRules {
  capability: ModelCapability
  /** The refusal of a model without the capability. */
  mismatch: readonly [code: string, message: string]
  /**
   * The price that the model must have for this module; without this field no price is asked for.
   */
  price?: keyof ModelPrices
}

/**
 * Chat has no entry, so any existing model can become its default.
 */
const MODULE_RULES: Readonly<Partial<Record<ModelModule, ModuleRules>>> = {
  image: {
    capability: 'image',
    mismatch: ['MODEL_KIND_MISMATCH', '生图首选模型必须具备生图能力'],
    price: 'imagePricePerImageMicrounits',
  },
  video: {
    capability: 'video',
    mismatch: ['MODEL_KIND_MISMATCH', '生视频首选模型必须具备生成视频能力'],
    price: 'videoPricePerSecondMicrounits',
  },
  roleplay: {
    capability: 'text',
    mismatch: ['MODEL_NOT_TEXT', '酒馆首选模型必须具备文字对话能力'],
  },
}

/** The default model of every module; the chat default is a mark on the model itself. */
export const defaultModelIds = ({ models, moduleDefaults, roleplay }: DemoState): DefaultModelIds => ({
  chat: models.find(({ isDefault }) => isDefault)?.id ?? null,
  image: moduleDefaults.image,
  video: moduleDefaults.video,
  roleplay: roleplay.settings.defaultModel,
})

function checkModuleDefault({ roleplay }: DemoState, kind: ModelModule, model: StoredModel) {
  const rules = MODULE_RULES[kind]
  if (!rules) return
  if (!model.capabilities.includes(rules.capability)) throw refusal(400, ...rules.mismatch)
  // A price of 0 counts as unpriced here, just like null.
  if (rules.price && !model[rules.price]) {
    throw refusal(400, 'MODEL_NOT_PRICED', '该模型未定价，不在该页货架上')
  }
  // An empty list sets no limit. With ["a"] in the list, "b" is refused as the roleplay default;
  // with [] it passes.
  const { allowedModels } = roleplay.settings
  if (kind === 'roleplay' && allowedModels.length > 0 && !allowedModels.includes(model.id)) {
    throw refusal(
      400,
      'ROLEPLAY_DEFAULT_NOT_ALLOWED',
      '酒馆首选模型必须在酒馆模型名单内；名单在「酒馆」页维护',
    )
  }
}

export function createDefaultModelOperations({ state, read, writeOnce }: DemoContext) {
  function markChatDefault(modelId: string | null) {
    // Every model is rewritten, so the former default loses its mark in the same pass. Null equals
    // no id and leaves chat without a default.
    for (const model of state.models) model.isDefault = model.id === modelId
  }

  return {
    setDefaultModel: (modelId, key) =>
      writeOnce('default-model.update', key, { modelId }, () => {
        // Null means that no default is wanted, so there is no model to look up.
        if (modelId !== null) requireModel(state, modelId)
        markChatDefault(modelId)
        return { defaultModelId: modelId }
      }),

    defaultModels: () => read(() => defaultModelIds(state)),

    setModuleDefaultModel: (kind, modelId, key) =>
      writeOnce('default-models.update', key, { kind, modelId }, () => {
        // requireModel runs while the arguments are evaluated, so the lookup happens for chat too,
        // although chat has no rules to check.
        if (modelId !== null) checkModuleDefault(state, kind, requireModel(state, modelId))
        // Chat and roleplay keep their choice outside moduleDefaults, so they have to branch off
        // before the general assignment.
        if (kind === 'chat') markChatDefault(modelId)
        else if (kind === 'roleplay') state.roleplay.settings.defaultModel = modelId
        else state.moduleDefaults[kind] = modelId
        return defaultModelIds(state)
      }),
  } satisfies Partial<QichuanApi['admin']>
}
