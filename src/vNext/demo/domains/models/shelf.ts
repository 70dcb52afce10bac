/*
 * Runs the model shelf: listing, saving, renaming and deleting models, and listing upstream names
 * with their channels. A save goes through savedModel, checkCosts and the price guards before
 * anything is stored, so a refusal leaves the state unchanged. Renaming and deleting change the
 * model first and then pass its old id to the reference helpers, which update the rest of the
 * state.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { DemoContext } from '../../engine/context'
import { refusal } from '../../engine/errors'
import { compareText } from '../../engine/paging'
import { requireModel } from '../../shared/records'
import type { DemoState } from '../../state/types'
import { checkGroupPriceFloor, checkModelPriceFloor } from './priceGuards'
import { adminModelView, checkCosts, MAX_MODEL_ID, savedModel } from './records'
import { dropReferences, renameReferences } from './references'

/** What the gateway offers beyond the models on the shelf, with its channels. */
const GATEWAY_CHANNELS: Readonly<Record<string, readonly string[]>> = {
  'deepseek-v4-flash': ['DeepSeek'],
  'deepseek-v4-pro': ['DeepSeek'],
  'kimi-k2.7-code': ['kimi（已停用）'],
}

function upstreamModels({ models }: DemoState) {
  // A model with an empty upstream name adds nothing, as flatMap flattens the empty array.
  const onShelf = models.flatMap(({ upstreamModel }) => upstreamModel || [])
  const names = [...new Set([...onShelf, ...Object.keys(GATEWAY_CHANNELS)])].sort(compareText)
  // A name outside the table gets its channels by its place in the sorted list: places 0, 3 and 6
  // get the pair, the others the single one. A newly added name can therefore shift the channels
  // of those after it. The spread copies the list, so callers do not receive the shared constant.
  const channelsOf = (name: string, index: number) => [
    ...(GATEWAY_CHANNELS[name] ?? (index % 3 === 0 ? ['kkai满血ccmax', 'free-claude'] : ['bob稳定gpt'])),
  ]
  return { names, channels: Object.fromEntries(names.map((name, index) => [name, channelsOf(name, index)])) }
}

/** The models that operators put on sale. */
export function createShelfOperations({ state, nowText, adminRead, write, writeOnce }: DemoContext) {
  return {
    models: () => adminRead(() => state.models.map(model => adminModelView(state, model))),

    saveModel: (modelId, input, key) =>
      writeOnce('admin.model.save', key, { modelId, input }, () => {
        const stored = state.models.find(({ id }) => id === modelId)
        const saved = savedModel(modelId, input, stored)
        // Has to run before the price guards: they skip costs of 0 or less, so a negative cost
        // would pass them unnoticed.
        checkCosts(saved)
        // What nobody can buy may be below cost, so that a model can always be taken off the shelf.
        const isOnSale = input.status === 'available' || input.status === 'degraded'
        if (isOnSale && input.allowBelowCost !== true) {
          checkModelPriceFloor(state, saved)
          // A new price can break a group's multiplier even when the model's own price is fine.
          // Archived groups are left out, as a restore checks them itself.
          for (const group of state.modelGroups) {
            if (group.archivedAt === null && group.modelIds.includes(modelId)) {
              checkGroupPriceFloor(state, [saved], group.multiplierMicros)
            }
          }
        }

        if (!stored) {
          state.models.push(saved)
          return adminModelView(state, saved)
        }
        // The statuses are compared before the assignment below overwrites the old one. A new
        // model has no earlier status, so it records no change.
        if (stored.status !== saved.status) {
          state.modelStatusChanges.set(modelId, {
            action: 'model.upsert',
            at: nowText(),
            source: 'admin',
            note: null,
            from: stored.status,
            to: saved.status,
          })
        }
        // Assigning into the stored object keeps fields that saved lacks, such as the isDefault
        // mark of the chat default.
        return adminModelView(state, Object.assign(stored, saved))
      }),

    renameModel: (modelId, text, key) =>
      writeOnce('admin.model.rename', key, { modelId, newId: text }, () => {
        const model = requireModel(state, modelId)
        const newId = text.trim()
        if (newId === '' || newId.length > MAX_MODEL_ID || /\s/.test(newId)) {
          throw refusal(400, 'INVALID_MODEL_ID', `模型 ID 需为 1–${MAX_MODEL_ID} 个字符且不含空白`)
        }
        // Text that trims to the current id changes nothing. This also keeps renameReferences from
        // being called with two equal ids, which would delete the model's blurb and status change.
        if (newId !== modelId) {
          if (state.models.some(({ id }) => id === newId)) {
            throw refusal(409, 'MODEL_ID_TAKEN', '该模型 ID 已被其他模型占用')
          }
          model.id = newId
          // Takes the old id from the parameter, because model.id already holds the new one.
          renameReferences(state, modelId, newId)
        }
        return adminModelView(state, model)
      }),

    deleteModel: modelId =>
      write(() => {
        const model = requireModel(state, modelId)
        // Puts a new array in place, so code must read state.models afresh after a deletion.
        state.models = state.models.filter(other => other !== model)
        dropReferences(state, modelId)
      }),

    upstreamModels: () => adminRead(() => upstreamModels(state)),
  } satisfies Partial<QichuanApi['admin']>
}
