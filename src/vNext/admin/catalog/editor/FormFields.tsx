import type { ReactNode } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Field, MODEL_STATUS_LABELS, Select, TextInput } from '../../../shell/kit/ui'
import { QuietLabel } from '../../shared/QuietLabel'
import { MODEL_STATUS_ORDER } from '../rules/sideShelves'
import { MODEL_FIELDS } from './modelFields'
import type { ModelFormTexts } from './modelForm'
import type { ModelEditorState } from './useModelEditor'

/**
 * The form of the editor. Its fields name it instead of lying in it, because the aliases between them have a
 * form of their own, and forms do not nest.
 */
export const MODEL_FORM = 'model-editor'

interface FormTextProps {
  readonly editor: ModelEditorState
  readonly name: keyof ModelFormTexts
  /** A text key. */
  readonly placeholder?: string | undefined
  readonly hint?: ReactNode
  readonly title?: string
  readonly inputMode?: 'decimal' | 'numeric' | 'text'
  readonly disabled?: boolean
  /** The id of the list of suggestions. */
  readonly list?: string
}

export function FormText({ editor, name, placeholder, hint, ...input }: FormTextProps) {
  const { t } = useI18n()
  return (
    <Field className="qc-admin-field" label={<QuietLabel text={t(MODEL_FIELDS[name].label)} />} hint={hint}>
      <TextInput
        small
        form={MODEL_FORM}
        data-field={name}
        autoComplete="off"
        {...input}
        value={editor.form[name]}
        placeholder={placeholder && t(placeholder)}
        invalid={editor.invalidField === name}
        onChange={text => editor.edit({ [name]: text })}
      />
    </Field>
  )
}

export function StatusField({ editor }: { readonly editor: ModelEditorState }) {
  const { t } = useI18n()
  const options = MODEL_STATUS_ORDER.map(value => ({ value, label: t(MODEL_STATUS_LABELS[value]) }))
  return (
    <Field className="qc-admin-field" label={t(MODEL_FIELDS.status.label)}>
      <Select
        small
        value={editor.form.status}
        options={options}
        onChange={status => editor.edit({ status })}
      />
    </Field>
  )
}
