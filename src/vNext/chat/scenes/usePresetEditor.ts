import { useRef, useState } from 'react'
import type { Preset, PresetInput, PresetKind } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { toApiError } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { type IdempotentSubmission, reuseIdempotentAction } from '../../core/idempotency'
import {
  mergePresetChanges,
  type PresetField,
  type PresetFields,
  presetChanges,
} from '../../shell/kit/data/presetMerge'
import { useToast } from '../../shell/kit/ui'

export type MergeSide = 'local' | 'cloud'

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

const textsOf = (preset: PresetFields | null) => ({
  name: preset?.name ?? '',
  intro: preset?.intro ?? '',
  body: preset?.body ?? '',
  defaultModel: preset?.defaultModel ?? '',
})

export type PresetTexts = ReturnType<typeof textsOf>

/** Creates or changes one preset; changes made meanwhile on another device are merged, never overwritten. */
export function usePresetEditor({ kind, preset, onSaved }: PresetEditorOptions) {
  const api = useApi()
  const { t } = useI18n()
  const toast = useToast()
  const [texts, setTexts] = useState(() => textsOf(preset))
  const [base, setBase] = useState(preset)
  const [stage, setStage] = useState<Stage>(EDITING)
  const [error, setError] = useState<string | null>(null)
  const [isSaving, setIsSaving] = useState(false)
  const isInFlight = useRef(false)
  const creation = useRef<IdempotentSubmission<PresetInput>>(null)

  const fields: PresetFields = {
    name: texts.name.trim(),
    intro: texts.intro.trim() || null,
    body: texts.body.trim(),
    defaultModel: (kind === 'scene' && texts.defaultModel) || null,
  }

  async function update(edited: Preset): Promise<Preset> {
    const changes = presetChanges(edited, fields)
    if (Object.keys(changes).length === 0) return edited
    return api.presets.update(edited.id, { ...changes, expectedUpdatedAt: edited.updatedAt })
  }

  async function create(): Promise<Preset> {
    const input = { kind, ...fields }
    creation.current = reuseIdempotentAction(
      creation.current,
      'preset-create',
      JSON.stringify(input),
      () => input,
    )
    const created = await api.presets.create(creation.current.input, creation.current.action.key)
    creation.current = null
    return created
  }

  async function readCloudVersion() {
    if (!base) return
    const { items } = await api.presets.list()
    const latest = items.find(({ id }) => id === base.id)
    if (!latest) {
      setStage({ name: 'outdated', isDeleted: true })
      setError(t('这条预设已在其他设备删除，请保留草稿后另存为新预设'))
      return
    }
    const merge = mergePresetChanges(base, fields, latest)
    setStage({ name: 'merging', merge: { latest, local: fields, ...merge } })
    setError(t('云端预设已更新。草稿已保留，请核对并合并后保存。'))
  }

  /** One request at a time; what goes wrong is said in the form. */
  async function run(work: () => Promise<void>) {
    if (isInFlight.current) return
    isInFlight.current = true
    setIsSaving(true)
    try {
      await work()
    } catch (failure) {
      setError(toApiError(failure).message)
    } finally {
      isInFlight.current = false
      setIsSaving(false)
    }
  }

  async function saveFields() {
    try {
      const saved = await (base ? update(base) : create())
      toast(t('已保存'))
      onSaved(saved)
    } catch (failure) {
      if (toApiError(failure).code !== PRESET_CONFLICT) throw failure
      setError(toApiError(failure).message)
      setStage({ name: 'outdated', isDeleted: false })
      await readCloudVersion()
    }
  }

  const saved = textsOf(base)
  return {
    /** Something was written that is not saved yet. */
    isChanged: Object.entries(texts).some(([name, text]) => text !== saved[name as keyof PresetTexts]),
    texts,
    stage,
    error,
    isSaving,
    canSave: !isSaving && stage.name === 'editing' && fields.name !== '' && fields.body !== '',
    edit: (change: Partial<PresetTexts>) => setTexts(now => ({ ...now, ...change })),
    save() {
      if (stage.name !== 'editing') return
      if (!fields.name) return setError(t('名字不能为空'))
      if (!fields.body) return setError(t(kind === 'scene' ? '场景指令不能为空' : '指令模板不能为空'))
      void run(saveFields)
    },
    readAgain: () => void run(readCloudVersion),
    /** The next save makes a preset of its own. */
    saveAsNew() {
      setBase(null)
      setStage(EDITING)
      setError(null)
    },
    /** Goes on with both sides' changes; the user looks once more and saves. */
    applyMerge({ merged, latest }: PendingMerge, choices: Readonly<Partial<Record<PresetField, MergeSide>>>) {
      const fromCloud = Object.entries(choices).filter(([, side]) => side === 'cloud')
      const cloud = Object.fromEntries(fromCloud.map(([field]) => [field, latest[field as PresetField]]))
      setTexts(textsOf({ ...merged, ...cloud }))
      setBase(latest)
      setStage(EDITING)
      setError(null)
    },
  }
}

const PRESET_CONFLICT = 'PRESET_CONFLICT'
