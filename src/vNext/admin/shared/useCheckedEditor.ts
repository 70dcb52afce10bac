import { useState } from 'react'
import { createApiError } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { type Edit, type Editor, type EditorOptions, useEditor } from '../../shell/kit/data/useEditor'

/** What a form asks for, or the first thing that is wrong with it. */
export type Checked<Input, Form> =
  | { readonly input: Input; readonly fault?: undefined; readonly field?: undefined }
  | {
      readonly input?: undefined
      /** A text key. */
      readonly fault: string
      /** Where the form marks it. */
      readonly field?: keyof Form
    }

interface CheckedEditorOptions<Stored, Form extends object, Input, Result>
  extends Omit<EditorOptions<Stored, Form, Result>, 'send'> {
  /** Judges a form over the record as it is by then; null for something new. */
  readonly check: (form: Form, now: Stored | null) => Checked<Input, Form>
  readonly send: (input: Input, edit: Edit<Stored, Form>) => Promise<Result>
}

export interface CheckedEditor<Form extends object> extends Editor<Form> {
  readonly faultyField: keyof Form | null
}

/** An editor that sends nothing wrong: neither what was typed, nor what others' changes have made of it. */
export function useCheckedEditor<Stored, Form extends object, Input, Result>({
  check,
  read,
  send,
  ...options
}: CheckedEditorOptions<Stored, Form, Input, Result>): CheckedEditor<Form> {
  const [faultyField, setFaultyField] = useState<keyof Form | null>(null)
  const inputOf = (form: Form, now: Stored | null): Input => {
    const { input, fault, field } = check(form, now)
    setFaultyField(field ?? null)
    if (fault === undefined) return input
    // The status says that nothing was done.
    throw createApiError({ code: 'INVALID_FORM', message: translate(fault), status: 422 })
  }
  const editor: Editor<Form> = useEditor<Stored, Form, Result>({
    ...options,
    ...(read && {
      read: async stored => {
        inputOf(editor.form, stored)
        return read(stored)
      },
    }),
    send: async edit => send(inputOf(edit.form, edit.now), edit),
  })
  return {
    ...editor,
    faultyField,
    change: patch => {
      setFaultyField(null)
      editor.change(patch)
    },
  }
}
