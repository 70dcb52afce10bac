import { useI18n } from '../../../core/i18n/LanguageProvider'
import { PRESET_BODY_MAX, PRESET_INTRO_MAX, PRESET_NAME_MAX } from '../../../shell/kit/data/presetMerge'
import { Field, Form, TextArea, TextInput } from '../../../shell/kit/ui'
import { ChoiceField } from '../../shared/ChoiceField'
import { EditorDialog } from '../../shared/EditorDialog'
import { QuietLabel } from '../../shared/QuietLabel'
import { NEW_PRESET_DRAFT } from './presetDraft'
import { BODY_LABELS, KIND_LABELS } from './presetWords'
import type { PresetEditorState } from './usePresetEditor'

const FORM_ID = 'official-preset'

export function PresetEditor({ editor }: { readonly editor: PresetEditorState }) {
  const { t } = useI18n()
  const { opened, change, isSaving } = editor
  const draft = opened?.draft ?? NEW_PRESET_DRAFT
  const countOf = (text: string, max: number) => t('{n}/{max} 字', { n: text.length, max })
  return (
    <EditorDialog
      open={opened !== null}
      title={t(opened?.id === null ? '新建官方条目' : '编辑官方条目')}
      width={520}
      formId={FORM_ID}
      dirty={editor.isChanged}
      busy={isSaving}
      canSubmit={editor.canSave}
      error={editor.error?.message}
      onClose={editor.close}
    >
      <Form id={FORM_ID} className="qc-preset-editor" onSubmit={editor.save}>
        <fieldset disabled={isSaving}>
          {opened?.id === null && (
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
