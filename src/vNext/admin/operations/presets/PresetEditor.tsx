import type { AdminPreset } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { ActionKeys } from '../../../shell/kit/data/actionKeys'
import { changedFields } from '../../../shell/kit/data/mergeChanges'
import { PRESET_BODY_MAX, PRESET_INTRO_MAX, PRESET_NAME_MAX } from '../../../shell/kit/data/presetMerge'
import { useEditor } from '../../../shell/kit/data/useEditor'
import { Field, Form, TextArea, TextInput } from '../../../shell/kit/ui'
import { ChoiceField } from '../../shared/ChoiceField'
import { EditorDialog } from '../../shared/EditorDialog'
import { QuietLabel } from '../../shared/QuietLabel'
import { isPresetComplete, PRESET_FIELDS, presetDraftOf, presetInputOf } from './presetDraft'
import { BODY_LABELS, KIND_LABELS } from './presetWords'

const FORM_ID = 'official-preset'

/** In idempotency keys and drafts. */
export const PRESET_EDITOR = 'admin-preset-create'

interface PresetEditorProps {
  /** Null for a new one. */
  readonly preset: AdminPreset | null
  readonly keys: ActionKeys
  readonly onClose: () => void
  readonly onSaved: (preset: AdminPreset) => void
}

/** Open while it is mounted. */
export function PresetEditor({ preset, keys, onClose, onSaved }: PresetEditorProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const editor = useEditor({
    name: PRESET_EDITOR,
    keys,
    stored: preset,
    idOf: ({ id }) => id,
    formOf: presetDraftOf,
    fields: PRESET_FIELDS,
    read: async ({ id }) => (await admin.presets()).find(preset => preset.id === id),
    findMade: async form => {
      const { kind, name, body } = presetInputOf(form)
      return (await admin.presets()).find(
        made => made.kind === kind && made.name === name && made.body === body,
      )
    },
    send: ({ form, now, keyFor }) => {
      const input = presetInputOf(form)
      if (!now) return admin.createPreset(input, keyFor(input))
      // A preset stays what it is.
      const { kind: _, ...patch } = changedFields(presetInputOf(presetDraftOf(now)), input)
      return admin.updatePreset(now.id, patch)
    },
    onSaved,
  })
  const { form: draft, change } = editor
  const countOf = (text: string, max: number) => t('{n}/{max} 字', { n: text.length, max })
  return (
    <EditorDialog
      title={t(preset ? '编辑官方条目' : '新建官方条目')}
      width={520}
      formId={FORM_ID}
      editor={editor}
      canSubmit={isPresetComplete(draft)}
      onClose={onClose}
    >
      <Form
        id={FORM_ID}
        className="qc-preset-editor"
        onSubmit={() => isPresetComplete(draft) && editor.save()}
      >
        <fieldset disabled={editor.busy}>
          {!preset && (
            <ChoiceField
              label={t('类型')}
              options={[
                { value: 'scene', label: t(KIND_LABELS.scene) },
                { value: 'command', label: t(KIND_LABELS.command) },
              ]}
              value={draft.kind}
              onChange={kind => change({ kind })}
            />
          )}
          <Field className="qc-admin-field" label={t('名字')} hint={countOf(draft.name, PRESET_NAME_MAX)}>
            <TextInput
              small
              value={draft.name}
              maxLength={PRESET_NAME_MAX}
              autoComplete="off"
              onChange={name => change({ name })}
            />
          </Field>
          <Field className="qc-admin-field" label={<QuietLabel text={t('一句话说明（选填）')} />}>
            <TextInput
              small
              value={draft.intro}
              maxLength={PRESET_INTRO_MAX}
              autoComplete="off"
              onChange={intro => change({ intro })}
            />
          </Field>
          <Field
            className="qc-admin-field"
            label={t(BODY_LABELS[draft.kind])}
            hint={countOf(draft.body, PRESET_BODY_MAX)}
          >
            <TextArea
              rows={8}
              className="is-sm"
              value={draft.body}
              maxLength={PRESET_BODY_MAX}
              onChange={body => change({ body })}
            />
          </Field>
          <div className="qc-admin-pair">
            {draft.kind === 'scene' && (
              <Field
                className="qc-admin-field"
                label={<QuietLabel text={t('默认模型 id（选填，须在售）')} />}
              >
                <TextInput
                  small
                  value={draft.defaultModel}
                  placeholder="deepseek-v4-flash"
                  autoComplete="off"
                  autoCapitalize="none"
                  spellCheck={false}
                  onChange={defaultModel => change({ defaultModel })}
                />
              </Field>
            )}
            <Field className="qc-admin-field" label={<QuietLabel text={t('排序（小的在前）')} />}>
              <TextInput
                small
                inputMode="numeric"
                value={draft.sortOrder}
                autoComplete="off"
                onChange={sortOrder => change({ sortOrder })}
              />
            </Field>
          </div>
          <ChoiceField
            label={t('状态')}
            options={[
              { value: 'published', label: t('保存后立即上架') },
              { value: 'hidden', label: t('先隐藏，稍后上架') },
            ]}
            value={draft.status}
            onChange={status => change({ status })}
          />
        </fieldset>
      </Form>
    </EditorDialog>
  )
}
