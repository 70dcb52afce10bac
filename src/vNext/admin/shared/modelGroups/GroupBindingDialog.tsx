import { useId, useState } from 'react'
import type { AdminModelGroup, NamedRef } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useEditor } from '../../../shell/kit/data/useEditor'
import { Field, Form } from '../../../shell/kit/ui'
import { EditorDialog } from '../EditorDialog'
import { bindableGroups, bindingFields, withoutArchived } from './groupBinding'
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
  /** The owner as it is now; undefined where it is gone. */
  readonly read: (owner: Owner) => Promise<Owner | undefined>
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
  const { admin } = useApi()
  const formId = useId()
  const [groups, setGroups] = useState(candidates)
  const [opened] = useState(() => withoutArchived(owner, candidates))
  const editor = useEditor({
    name,
    stored: opened,
    idOf: ({ id }) => id,
    formOf: owner => ({ groupIds: owner?.modelGroups.map(({ id }) => id) ?? [] }),
    fields: bindingFields(groups),
    read: async () => {
      // What a colleague has bound may be newer than the candidates: unknown, it would pass for archived.
      const [now, groups] = await Promise.all([read(owner), bindableGroups(admin)])
      setGroups(groups)
      return now && withoutArchived(now, groups)
    },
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
              groups={groups}
              selected={groupIds}
              onChange={groupIds => editor.change({ groupIds })}
            />
          </Field>
        </fieldset>
      </Form>
    </EditorDialog>
  )
}
