import type { Preset } from '../../../core/api/types'
import { changedNames, type Merge, mergeChanges, type SharedFields } from './mergeChanges'

export const PRESET_NAME_MAX = 16
export const PRESET_INTRO_MAX = 40
export const PRESET_BODY_MAX = 2000

export type PresetFields = Readonly<Pick<Preset, 'name' | 'intro' | 'body' | 'defaultModel'>>
export type PresetField = keyof PresetFields

/** What users write of a preset, in their order. */
export const PRESET_FIELDS: SharedFields<PresetFields> = {
  name: { label: '名字' },
  intro: { label: '一句话说明' },
  body: { label: '正文' },
  defaultModel: { label: '默认模型（选填）' },
}

/** What an edit changed. */
export const presetChanges = (base: PresetFields, input: PresetFields): Partial<PresetFields> =>
  Object.fromEntries(changedNames(PRESET_FIELDS, base, input).map(field => [field, input[field]]))

/** The latest version with the changes made here, and where both sides wrote something different. */
export function mergePresetChanges<Latest extends PresetFields>(
  base: PresetFields,
  local: PresetFields,
  latest: Latest,
): Merge<PresetFields> & { readonly merged: Latest } {
  const { merged, conflicts } = mergeChanges(PRESET_FIELDS, base, local, latest)
  return { merged: { ...latest, ...merged }, conflicts }
}
