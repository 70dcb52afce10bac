import type { AdminPreset, AdminPresetInput, PresetKind, PresetStatus } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import type { SharedFields } from '../../../shell/kit/data/mergeChanges'
import { KIND_LABELS, STATUS_LABELS } from './presetWords'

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

const NEW_PRESET_DRAFT: PresetDraft = {
  kind: 'scene',
  name: '',
  intro: '',
  body: '',
  defaultModel: '',
  sortOrder: '0',
  status: 'published',
}

export const presetDraftOf = (preset: AdminPreset | null): PresetDraft =>
  preset
    ? {
        kind: preset.kind,
        name: preset.name,
        intro: preset.intro ?? '',
        body: preset.body,
        defaultModel: preset.defaultModelId ?? preset.defaultModel ?? '',
        sortOrder: String(preset.sortOrder),
        status: preset.status,
      }
    : NEW_PRESET_DRAFT

export const PRESET_FIELDS: SharedFields<PresetDraft> = {
  kind: { label: '类型', show: kind => translate(KIND_LABELS[kind]) },
  name: { label: '名字', meaning: name => name.trim() },
  intro: { label: '一句话说明（选填）', meaning: intro => intro.trim() },
  body: { label: '正文', meaning: body => body.trim() },
  defaultModel: { label: '默认模型 id（选填，须在售）', meaning: id => id.trim() },
  sortOrder: { label: '排序（小的在前）', meaning: sortOrderOf },
  status: { label: '状态', show: status => translate(STATUS_LABELS[status]) },
}

/** What is sent for a draft. Only scenes have a model of their own. */
export const presetInputOf = (draft: PresetDraft): Required<AdminPresetInput> => ({
  kind: draft.kind,
  name: draft.name.trim(),
  intro: draft.intro.trim() || null,
  body: draft.body.trim(),
  defaultModel: (draft.kind === 'scene' && draft.defaultModel.trim()) || null,
  sortOrder: sortOrderOf(draft.sortOrder),
  status: draft.status,
})

/** The number that the text begins with: "3abc" is 3. */
function sortOrderOf(text: string): number {
  return Number.parseInt(text, 10) || 0
}

export const isPresetComplete = ({ name, body }: PresetDraft): boolean =>
  name.trim() !== '' && body.trim() !== ''
