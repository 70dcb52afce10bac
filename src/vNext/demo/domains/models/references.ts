/*
 * Keeps the rest of the state in step when a model is renamed or deleted. Both entry points first
 * handle the records that need their own treatment and then call replaceChoices, which swaps the
 * id in the lists and preferences, or removes it when the new id is null. That helper also deletes
 * the entries keyed by the old id, so a rename has to copy them first.
 */
import type { DemoState } from '../../state/types'

/** Everything that refers to a model takes its new id. */
export function renameReferences(state: DemoState, from: string, to: string): void {
  // Past conversations and usage follow a rename, so they still point to an existing model.
  for (const record of [...state.conversations, ...state.usage]) {
    if (record.model === from) record.model = to
  }
  for (const alias of state.modelAliases) {
    if (alias.modelId === from) alias.modelId = to
  }
  for (const mapping of state.supplierModelMappings) {
    if (mapping.canonicalModelId === from) mapping.canonicalModelId = to
  }
  const { settings } = state.roleplay
  if (settings.ttsModel === from) settings.ttsModel = to
  // The blurb and the status change are keyed by model id. They are copied to the new key here,
  // before replaceChoices deletes the old one. With equal ids that deletion would remove the
  // copies too, so callers must pass two different ids.
  const blurb = settings.modelBlurbs[from]
  if (blurb !== undefined) settings.modelBlurbs[to] = blurb

  const change = state.modelStatusChanges.get(from)
  if (change) state.modelStatusChanges.set(to, change)
  replaceChoices(state, from, to)
}

/** Takes a deleted model out of everything that offers or prefers it. Conversations and bills keep its id. */
export function dropReferences(state: DemoState, modelId: string): void {
  state.modelAliases = state.modelAliases.filter(alias => alias.modelId !== modelId)
  for (const mapping of state.supplierModelMappings) {
    if (mapping.canonicalModelId !== modelId) continue
    // The mapping itself stays and only loses its match, together with the details of that match.
    Object.assign(mapping, {
      canonicalModelId: null,
      canonicalModelDisplayName: null,
      matchMethod: null,
      confidenceMicros: null,
      confirmedAt: null,
    })
  }
  replaceChoices(state, modelId, null)
}

function replaceChoices(state: DemoState, from: string, to: string | null): void {
  const replace = (id: string | null) => (id === from ? to : id)
  // Null becomes an empty array, which flatMap drops: removing "a" from ["a", "b"] gives ["b"].
  const replaceIn = (ids: readonly string[]) => ids.flatMap(id => replace(id) ?? [])
  // An empty limit allows every model, so its last entry stays even when the model is gone.
  const replaceInLimit = (ids: readonly string[]) => {
    // Removing "a" from ["a"] would give [], so the old list is copied instead. A rename keeps the
    // length, and an empty list stays empty.
    const rest = replaceIn(ids)
    return rest.length > 0 ? rest : [...ids]
  }

  // A group's members are no limit, so this list may become empty.
  for (const group of state.modelGroups) group.modelIds = replaceIn(group.modelIds)
  for (const apiKey of state.apiKeys) apiKey.allowedModels = replaceInLimit(apiKey.allowedModels)
  for (const preset of state.presets) {
    preset.defaultModel = replace(preset.defaultModel)
    // The two fields hold the same id and have to change together.
    preset.defaultModelId = preset.defaultModel
  }
  const { moduleDefaults, roleplay, modelStatusChanges } = state
  moduleDefaults.image = replace(moduleDefaults.image)
  moduleDefaults.video = replace(moduleDefaults.video)
  roleplay.settings.defaultModel = replace(roleplay.settings.defaultModel)
  roleplay.settings.allowedModels = replaceInLimit(roleplay.settings.allowedModels)
  roleplay.modelPreference = replace(roleplay.modelPreference)
  for (const card of roleplay.cards) {
    // A card without a list of its own is left without one.
    if (card.allowedModels) card.allowedModels = replaceInLimit(card.allowedModels)
  }
  delete roleplay.settings.modelBlurbs[from]
  modelStatusChanges.delete(from)
}
