import type { Preset } from '../../../core/api/types'

export const PRESET_NAME_MAX = 16
export const PRESET_INTRO_MAX = 40
export const PRESET_BODY_MAX = 2000

export type PresetField = 'name' | 'intro' | 'body' | 'defaultModel'
export type PresetFields = Readonly<Pick<Preset, PresetField>>

const PRESET_FIELDS = ['name', 'intro', 'body', 'defaultModel'] as const satisfies readonly PresetField[]

/** What an edit changed. */
export function presetChanges(base: PresetFields, input: PresetFields): Partial<PresetFields> {
  const changed = PRESET_FIELDS.filter(field => input[field] !== base[field])
  return Object.fromEntries(changed.map(field => [field, input[field]]))
}

export interface PresetMerge<Latest extends PresetFields = PresetFields> {
  /** The latest version with the changes made here. */
  readonly merged: Latest
  /** Where both sides wrote something different: someone has to choose. */
  readonly conflicts: readonly PresetField[]
}

export function mergePresetChanges<Latest extends PresetFields>(
  base: PresetFields,
  local: PresetFields,
  latest: Latest,
): PresetMerge<Latest> {
  const changes = presetChanges(base, local)
  const isConflict = (field: PresetField) =>
    Object.hasOwn(changes, field) && latest[field] !== base[field] && latest[field] !== local[field]
  return { merged: { ...latest, ...changes }, conflicts: PRESET_FIELDS.filter(isConflict) }
}
