import { type ReactNode, useId, useState } from 'react'
import { digestOf } from '../../shell/kit/data/actionKeys'
import { useUnfinished } from '../../shell/kit/data/drafts'
import { plainFields } from '../../shell/kit/data/mergeChanges'
import type { Editor } from '../../shell/kit/data/useEditor'
import { useLeaveGuard } from '../../shell/kit/routing/leaveGuard'
import { Form, noop } from '../../shell/kit/ui'
import { EditorDialog } from './EditorDialog'
import { type Checked, useCheckedEditor } from './useCheckedEditor'

interface CreationOptions<Form extends object, Input, Created> {
  /** In idempotency keys and drafts. */
  readonly name: string
  /** The form as it opens. */
  readonly start: Form
  readonly check: (form: Form) => Checked<Input, Form>
  readonly send: (input: Input, key: string) => Promise<Created>
  /** Puts the secret away, also for a user whose sign-in has ended meanwhile. */
  readonly onIssued: (created: Created) => void
  /** For the screen. */
  readonly onCreated: (created: Created) => void
}

const NOTHING: readonly string[] = []

/** Whether the dialog is open. It opens again after its page went away under it. */
export function useCreationOpen(name: string) {
  const [isOpen, setIsOpen] = useState(false)
  useUnfinished(name, NOTHING, String, () => setIsOpen(true))
  return [isOpen, setIsOpen] as const
}

/** Creates what is shown once: its answer is the only chance to see it. */
export function useCreation<Form extends object, Input, Created>({
  name,
  start,
  check,
  send,
  onIssued,
  onCreated,
}: CreationOptions<Form, Input, Created>): Editor<Form> {
  const creation = useCheckedEditor<string, Form, Input, Created>({
    name,
    stored: null,
    idOf: String,
    formOf: () => start,
    fields: plainFields(start),
    check,
    send: async (input, { keyFor }) => {
      // Whoever tries other words after a lost answer, and then returns to the first, still creates those once.
      const created = await send(input, keyFor(input, digestOf(JSON.stringify(input))))
      onIssued(created)
      return created
    },
    onSaved: onCreated,
  })
  useLeaveGuard(creation.busy, noop)
  return creation
}

interface CreationDialogProps {
  readonly creation: Omit<Editor<object>, 'form' | 'change'>
  /** Shown as they are. */
  readonly title: string
  readonly submitText: string
  readonly onClose: () => void
  readonly children: ReactNode
}

/** Open while it is mounted. */
export function CreationDialog({ creation, title, submitText, onClose, children }: CreationDialogProps) {
  const formId = useId()
  return (
    <EditorDialog title={title} submitText={submitText} formId={formId} editor={creation} onClose={onClose}>
      <Form id={formId} onSubmit={creation.save}>
        <fieldset className="qc-admin-set">{children}</fieldset>
      </Form>
    </EditorDialog>
  )
}
