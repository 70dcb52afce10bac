import { useState } from 'react'
import type { AdminModelGroup } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { useLeaveGuard } from '../../../shell/kit/routing/leaveGuard'
import { BusyButton, Button, Dialog, Field, noop } from '../../../shell/kit/ui'
import { ModelGroupChecklist } from './ModelGroupChecklist'

interface GroupBindingDialogProps {
  /** Shown as it is. */
  readonly title: string
  /** The ids of the present binding; archived groups among them drop out. */
  readonly current: readonly string[]
  readonly candidates: readonly AdminModelGroup[]
  /** What else there is to know; shown as it is. */
  readonly hint?: string | undefined
  /** Its failure is shown here, and the dialog stays. */
  readonly onSave: (ids: string[]) => Promise<unknown>
  readonly onClose: () => void
}

/** Limits an account, or all accounts of an invitation, to the models of some groups. Open while it is mounted. */
export function GroupBindingDialog({
  title,
  current,
  candidates,
  hint,
  onSave,
  onClose,
}: GroupBindingDialogProps) {
  const { t } = useI18n()
  const [initial] = useState(() => current.filter(id => candidates.some(group => group.id === id)))
  const [selected, setSelected] = useState(initial)
  const save = useAction({ send: onSave, onDone: onClose, inline: true })
  // What is being saved cannot be discarded any more.
  useLeaveGuard(save.busy, noop)
  const isChanged = selected.length !== initial.length || selected.some(id => !initial.includes(id))

  return (
    <Dialog
      open
      onClose={onClose}
      title={title}
      dirty={isChanged}
      closeDisabled={save.busy}
      error={save.error?.message}
      footer={
        <>
          <Button variant="ghost" small disabled={save.busy} onClick={onClose}>
            {t('取消')}
          </Button>
          <BusyButton variant="primary" small busy={save.busy} onClick={() => save.run(selected)}>
            {t('保存')}
          </BusyButton>
        </>
      }
    >
      <Field
        label={t('可用分组（已选 {n} 个）', { n: selected.length })}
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
          selected={selected}
          onChange={ids => {
            // What is being saved is what the dialog closes with.
            if (save.busy) return
            save.clearError()
            setSelected(ids)
          }}
        />
      </Field>
    </Dialog>
  )
}
