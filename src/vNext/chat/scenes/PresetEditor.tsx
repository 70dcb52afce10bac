import { ChevronDown } from 'lucide-react'
import { useState } from 'react'
import type { Preset, PresetKind } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { PRESET_BODY_MAX, PRESET_INTRO_MAX, PRESET_NAME_MAX } from '../../shell/kit/data/presetMerge'
import { useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import {
  BusyButton,
  Button,
  Field,
  FieldError,
  Sheet,
  TextArea,
  TextInput,
  useField,
} from '../../shell/kit/ui'
import '../../shell/kit/ui/select.css'
import { MergePanel } from './MergePanel'
import { usePresetEditor } from './usePresetEditor'

interface PresetEditorProps {
  readonly open: boolean
  readonly kind: PresetKind
  /** Null for a new one. */
  readonly preset: Preset | null
  readonly onClose: () => void
  readonly onSaved: (preset: Preset) => void
}

export function PresetEditor(props: PresetEditorProps) {
  const { open, preset } = props
  const [opening, setOpening] = useState({ open, preset, count: 0 })
  if (open !== opening.open || preset !== opening.preset) {
    setOpening({ open, preset, count: opening.count + (open ? 1 : 0) })
  }
  // Each opening begins with the preset as it is now.
  return <EditorSheet key={opening.count} {...props} />
}

/** The texts of the form, by what is written; all are text keys. */
const WORDS = {
  scene: { create: '新建场景', body: '场景指令' },
  command: { create: '新建指令', body: '指令模板' },
} as const satisfies Record<PresetKind, object>

function EditorSheet({ open, kind, preset, onClose, onSaved }: PresetEditorProps) {
  const { t } = useI18n()
  const editor = usePresetEditor({ kind, preset, onSaved })
  const { texts, stage, error, isSaving, edit } = editor
  const isLocked = isSaving || stage.name !== 'editing'
  const bodyCount = t('{n}/{max} 字', { n: texts.body.length, max: PRESET_BODY_MAX })
  return (
    <Sheet
      open={open}
      onClose={onClose}
      closeDisabled={isSaving}
      dirty={editor.isChanged}
      title={t(preset ? '编辑' : WORDS[kind].create)}
      footnote={kind === 'scene' && t('场景是一段「你希望栖川怎么回答」的说明，开新对话时生效')}
    >
      <div className="qc-preset-form">
        <Field label={t('名字')} hint={t('{n}/{max} 字', { n: texts.name.length, max: PRESET_NAME_MAX })}>
          <TextInput
            value={texts.name}
            onChange={name => edit({ name })}
            maxLength={PRESET_NAME_MAX}
            disabled={isLocked}
          />
        </Field>
        <Field label={t('一句话说明（选填）')}>
          <TextInput
            value={texts.intro}
            onChange={intro => edit({ intro })}
            maxLength={PRESET_INTRO_MAX}
            disabled={isLocked}
          />
        </Field>
        <Field
          label={t(WORDS[kind].body)}
          hint={
            kind === 'scene' ? (
              bodyCount
            ) : (
              <>
                {bodyCount} · {t('指令里可以写变量，用的时候会先让你填，写法如')}
                <code>{'{{字数}}'}</code>
              </>
            )
          }
        >
          <TextArea
            rows={6}
            value={texts.body}
            onChange={body => edit({ body })}
            maxLength={PRESET_BODY_MAX}
            disabled={isLocked}
          />
        </Field>
        {kind === 'scene' && (
          <DefaultModel
            value={texts.defaultModel}
            onChange={defaultModel => edit({ defaultModel })}
            disabled={isLocked}
          />
        )}
        {error && <FieldError>{error}</FieldError>}
        {stage.name === 'merging' && (
          <MergePanel merge={stage.merge} onApply={cloud => editor.applyMerge(stage.merge, cloud)} />
        )}
        <div className="qc-preset-actions">
          {stage.name === 'outdated' && stage.isDeleted && (
            <Button disabled={isSaving} onClick={editor.saveAsNew}>
              {t('另存为新预设')}
            </Button>
          )}
          {stage.name === 'outdated' && (
            <Button disabled={isSaving} onClick={editor.readAgain}>
              {t('重新读取云端版本')}
            </Button>
          )}
          <Button variant="ghost" disabled={isSaving} onClick={onClose}>
            {t('取消')}
          </Button>
          <BusyButton variant="primary" busy={isSaving} disabled={!editor.canSave} onClick={editor.save}>
            {t('保存')}
          </BusyButton>
        </div>
      </div>
    </Sheet>
  )
}

interface DefaultModelProps {
  readonly value: string
  readonly onChange: (modelId: string) => void
  readonly disabled: boolean
}

function DefaultModel(props: DefaultModelProps) {
  const api = useApi()
  const { t } = useI18n()
  const models = useAsyncResource(() => api.models.list(), [api]).data?.items ?? []
  if (models.length === 0) return null
  const options = models.map(({ id, displayName }) => ({ id, name: displayName }))
  const isGone = props.value !== '' && !models.some(({ id }) => id === props.value)
  return (
    <Field label={t('默认模型（选填）')}>
      <ModelSelect
        {...props}
        options={isGone ? [...options, { id: props.value, name: props.value }] : options}
      />
    </Field>
  )
}

interface ModelSelectProps extends DefaultModelProps {
  readonly options: readonly { readonly id: string; readonly name: string }[]
}

function ModelSelect({ value, onChange, disabled, options }: ModelSelectProps) {
  const { t } = useI18n()
  return (
    <span className="qc-select">
      <select
        {...useField()}
        className="qc-input"
        value={value}
        disabled={disabled}
        onChange={event => onChange(event.target.value)}
      >
        <option value="">{t('不指定，用当前模型')}</option>
        {options.map(({ id, name }) => (
          <option key={id} value={id}>
            {name}
          </option>
        ))}
      </select>
      <ChevronDown size={16} className="qc-icon" />
    </span>
  )
}
