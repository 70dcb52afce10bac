import { useState } from 'react'
import type { AdminPreset, AdminPresetInput } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { translate } from '../../../core/i18n/translate'
import { useAction } from '../../../shell/kit/data/useAction'
import { useToast } from '../../../shell/kit/ui'
import {
  isPresetComplete,
  NEW_PRESET_DRAFT,
  type PresetDraft,
  presetDraftOf,
  presetInputOf,
} from './presetDraft'

interface OpenPreset {
  /** Null for a new one. */
  readonly id: string | null
  readonly initial: PresetDraft
  readonly draft: PresetDraft
}

interface PresetToSave {
  readonly id: string | null
  readonly input: Required<AdminPresetInput>
}

export type PresetEditorState = ReturnType<typeof usePresetEditor>

/** Lives as long as the page: a new preset whose answer was lost is known again when it is sent again. */
export function usePresetEditor(onSaved: (preset: AdminPreset) => void, onUnanswered: () => void) {
  const api = useApi()
  const toast = useToast()
  const [opened, setOpened] = useState<OpenPreset | null>(null)
  const close = () => setOpened(null)

  const save = useAction({
    send: ({ id, input }: PresetToSave, key) => {
      if (id === null) return api.admin.createPreset(input, key)
      // A preset stays what it is.
      const { kind: _, ...patch } = input
      return api.admin.updatePreset(id, patch)
    },
    key: { name: 'admin-preset-create', life: 'unchanged' },
    targetOf: ({ id }) => id ?? 'new',
    inline: true,
    onUnanswered,
    onDone: preset => {
      toast(translate('已保存'))
      close()
      onSaved(preset)
    },
  })

  const open = (id: string | null, draft: PresetDraft) => {
    save.clearError()
    setOpened({ id, initial: draft, draft })
  }

  return {
    opened,
    error: save.error,
    isSaving: save.busy,
    isChanged: opened !== null && JSON.stringify(opened.draft) !== JSON.stringify(opened.initial),
    canSave: opened !== null && isPresetComplete(opened.draft),
    create: () => open(null, NEW_PRESET_DRAFT),
    edit: (preset: AdminPreset) => open(preset.id, presetDraftOf(preset)),
    change: (change: Partial<PresetDraft>) => {
      setOpened(now => now && { ...now, draft: { ...now.draft, ...change } })
      if ('name' in change || 'body' in change) save.clearError()
    },
    save: () => {
      if (opened && isPresetComplete(opened.draft)) {
        save.run({ id: opened.id, input: presetInputOf(opened.draft) })
      }
    },
    close,
  }
}
