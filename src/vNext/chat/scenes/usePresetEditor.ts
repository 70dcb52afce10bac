import { useRef, useState } from 'react'
import type { ErrorCode } from '../../core/api/errorCodes'
import type { Preset, PresetKind } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { API_ERROR_CODES, endsAttempts, wasAnswered } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { onlyReading } from '../../shell/kit/data/doubt'
import {
  mergePresetChanges,
  type PresetField,
  type PresetFields,
  presetChanges,
} from '../../shell/kit/data/presetMerge'
import { useAction } from '../../shell/kit/data/useAction'
import { useToast } from '../../shell/kit/ui'

export interface PendingMerge {
  readonly latest: Preset
  readonly local: PresetFields
  readonly merged: Preset
  readonly conflicts: readonly PresetField[]
}

type Stage =
  | { readonly name: 'editing' }
  /** The preset was changed elsewhere, or removed; nothing can be saved over it. */
  | { readonly name: 'outdated'; readonly isDeleted: boolean }
  | { readonly name: 'merging'; readonly merge: PendingMerge }

const EDITING: Stage = { name: 'editing' }

interface PresetEditorOptions {
  readonly kind: PresetKind
  readonly preset: Preset | null
  readonly onSaved: (preset: Preset) => void
}

/** What is written, and the version that it changes: null for a new preset. */
interface Submission<Base = Preset | null> {
  readonly base: Base
  readonly fields: PresetFields
}

/** Answers to a save that tell of another device. */
const OUTDATED: readonly ErrorCode[] = ['PRESET_CONFLICT', API_ERROR_CODES.NOT_FOUND]

const textsOf = (preset: PresetFields | null) => ({
  name: preset?.name ?? '',
  intro: preset?.intro ?? '',
  body: preset?.body ?? '',
  defaultModel: preset?.defaultModel ?? '',
})

const isSame = (base: PresetFields, input: PresetFields) =>
  Object.keys(presetChanges(base, input)).length === 0

/**
 * Creates or changes one preset. What another device has saved meanwhile is shown and merged before the user saves
 * again, never overwritten.
 */
export function usePresetEditor({ kind, preset, onSaved }: PresetEditorOptions) {
  const { presets } = useApi()
  const { t } = useI18n()
  const toast = useToast()
  const [texts, setTexts] = useState(() => textsOf(preset))
  const [base, setBase] = useState(preset)
  const [stage, setStage] = useState<Stage>(EDITING)
  const [error, setError] = useState<string | null>(null)
  /** What was saved without an answer, and may have arrived. */
  const unanswered = useRef<PresetFields>(null)

  const fields: PresetFields = {
    name: texts.name.trim(),
    intro: texts.intro.trim() || null,
    body: texts.body.trim(),
    defaultModel: (kind === 'scene' && texts.defaultModel) || null,
  }

  const findLatest = async ({ id }: Preset) => {
    const { items } = await onlyReading(presets.list())
    return items.find(preset => preset.id === id)
  }

  async function update(edited: Preset, fields: PresetFields): Promise<Preset> {
    const lost = unanswered.current
    const latest = lost && (await findLatest(edited))
    // One's own words that have arrived are no change of another device.
    const known = lost && latest && isSame(latest, lost) ? latest : edited
    if (isSame(known, fields)) return known
    return presets.update(known.id, { ...presetChanges(known, fields), expectedUpdatedAt: known.updatedAt })
  }

  const save = useAction({
    key: { name: 'preset-create', life: 'unchanged' },
    send: ({ base, fields }: Submission, key) =>
      base ? update(base, fields) : presets.create({ kind, ...fields }, key),
    onDone: saved => {
      toast(t('已保存'))
      onSaved(saved)
    },
    onFail: (error, { base, fields }) => {
      if (endsAttempts(error)) unanswered.current = null
      else if (!wasAnswered(error)) unanswered.current = fields
      setError(error.message)
      if (base && OUTDATED.includes(error.code)) {
        setStage({ name: 'outdated', isDeleted: false })
        readCloud.run({ base, fields })
      }
      return true
    },
  })

  const readCloud = useAction({
    send: ({ base }: Submission<Preset>) => findLatest(base),
    onDone: (latest, { base, fields }) => {
      if (!latest) {
        setStage({ name: 'outdated', isDeleted: true })
        setError(t('这条预设已在其他设备删除，请保留草稿后另存为新预设'))
        return
      }
      const merge = mergePresetChanges(base, fields, latest)
      setStage({ name: 'merging', merge: { latest, local: fields, ...merge } })
      setError(t('云端预设已更新。草稿已保留，请核对并合并后保存。'))
    },
    onFail: error => {
      setError(error.message)
      return true
    },
  })

  const isSaving = save.busy || readCloud.busy
  const editOn = (base: Preset | null) => {
    setBase(base)
    setStage(EDITING)
    setError(null)
  }
  return {
    /** Something was written that is not saved yet. */
    isChanged: !isSame(textsOf(base), texts),
    texts,
    stage,
    error,
    isSaving,
    canSave: !isSaving && stage.name === 'editing' && fields.name !== '' && fields.body !== '',
    edit: (change: Partial<typeof texts>) => setTexts(now => ({ ...now, ...change })),
    save() {
      if (stage.name !== 'editing') return
      if (!fields.name) return setError(t('名字不能为空'))
      if (!fields.body) return setError(t(kind === 'scene' ? '场景指令不能为空' : '指令模板不能为空'))
      save.run({ base, fields })
    },
    readAgain: () => base && readCloud.run({ base, fields }),
    /** The next save makes a preset of its own. */
    saveAsNew: () => editOn(null),
    /** Goes on with both sides' changes; the user looks once more and saves. */
    applyMerge({ merged, latest }: PendingMerge, cloud: readonly PresetField[]) {
      const chosen = Object.fromEntries(cloud.map(field => [field, latest[field]]))
      setTexts(textsOf({ ...merged, ...chosen }))
      editOn(latest)
    },
  }
}
