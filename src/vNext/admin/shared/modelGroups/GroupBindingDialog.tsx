import { useId } from 'react'
import type { AdminModelGroup, NamedRef } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useEditor } from '../../../shell/kit/data/useEditor'
import { Field, Form } from '../../../shell/kit/ui'
import { EditorDialog } from '../EditorDialog'
import { bindingFields, bindingOf } from './groupBinding'
import { ModelGroupChecklist } from './ModelGroupChecklist'

interface Bound {
  readonly id: string
  readonly modelGroups: readonly NamedRef[]
}

interface GroupBindingDialogProps<Owner extends Bound> {
  /** In drafts. */
  readonly name: string
  /** Shown as it is. */
  readonly title: string
  readonly owner: Owner
  readonly candidates: readonly AdminModelGroup[]
  /** What else there is to know; shown as it is. */
  readonly hint?: string | undefined
  /** The owner as it is now. */
  readonly read: (owner: Owner) => Promise<Owner>
  /** Its failure is shown here, and the dialog stays. */
  readonly onSave: (ids: string[]) => Promise<unknown>
  readonly onClose: () => void
}

/** Limits an account, or all accounts of an invitation, to the models of some groups. Open while it is mounted. */
export function GroupBindingDialog<Owner extends Bound>({
  name,
  title,
  owner,
  candidates,
  hint,
  read,
  onSave,
  onClose,
}: GroupBindingDialogProps<Owner>) {
  const { t } = useI18n()
  const formId = useId()
  const editor = useEditor({
    name,
    stored: owner,
    idOf: ({ id }) => id,
    formOf: owner => bindingOf(owner?.modelGroups ?? [], candidates),
    fields: bindingFields(candidates),
    read,
    send: ({ form }) => onSave([...form.groupIds]),
    onSaved: onClose,
  })
  const { groupIds } = editor.form
  return (
    <EditorDialog title={title} formId={formId} editor={editor} onClose={onClose}>
      <Form id={formId} onSubmit={editor.save}>
        <fieldset className="qc-admin-set" disabled={editor.busy}>
          <Field
            label={t('可用分组（已选 {n} 个）', { n: groupIds.length })}
            hint={
              <>
                {t('不选 = 不限制，可用全部公开分组；选多个时取并集')}
                {hint && <br />}
                {hint}
              </>
            }
          >
            <ModelGroupChecklist
              groups={candidates}
              selected={groupIds}
              onChange={groupIds => editor.change({ groupIds })}
            />
          </Field>
        </fieldset>
      </Form>
    </EditorDialog>
  )
}
