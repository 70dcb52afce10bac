import type { AdminPreset, AdminPresetInput, PresetKind, PresetStatus } from '../../../core/api/types'

/** A preset as the editor holds it. */
export interface PresetDraft {
  readonly kind: PresetKind
  readonly name: string
  readonly intro: string
  readonly body: string
  readonly defaultModel: string
  readonly sortOrder: string
  readonly status: PresetStatus
}

export const NEW_PRESET_DRAFT: PresetDraft = {
  kind: 'scene',
  name: '',
  intro: '',
  body: '',
  defaultModel: '',
  sortOrder: '0',
  status: 'published',
}

export const presetDraftOf = (preset: AdminPreset): PresetDraft => ({
  kind: preset.kind,
  name: preset.name,
  intro: preset.intro ?? '',
  body: preset.body,
  defaultModel: preset.defaultModelId ?? preset.defaultModel ?? '',
  sortOrder: String(preset.sortOrder),
  status: preset.status,
})

/** What is sent for a draft. Only scenes have a model of their own. */
export const presetInputOf = (draft: PresetDraft): Required<AdminPresetInput> => ({
  kind: draft.kind,
  name: draft.name.trim(),
  intro: draft.intro.trim() || null,
  body: draft.body.trim(),
  defaultModel: (draft.kind === 'scene' && draft.defaultModel.trim()) || null,
  // The number that the text begins with: "3abc" is 3.
  sortOrder: Number.parseInt(draft.sortOrder, 10) || 0,
  status: draft.status,
})

export const isPresetComplete = ({ name, body }: PresetDraft): boolean =>
  name.trim() !== '' && body.trim() !== ''
