import { type ReactNode, useId, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/kit/data/useAction'
import { useLeaveGuard } from '../../shell/kit/routing/leaveGuard'
import { Form, noop } from '../../shell/kit/ui'
import { EditorDialog } from './EditorDialog'

interface CreationOptions<Typed, Input, Created> {
  /** The form as it opens. */
  readonly start: () => Typed
  /** What is to be sent, or the first thing that is wrong with the form, as a text key. */
  readonly read: (form: Typed) => { readonly input?: Input; readonly fault?: string }
  readonly send: (input: Input, key: string) => Promise<Created>
  /** In the idempotency key. */
  readonly name: string
  readonly onCreated: (created: Created, input: Input) => void
  /** No answer came: what was asked for may exist all the same. */
  readonly onUnanswered: () => void
}

/** Creates what is shown once. Lives for one opening of its dialog: the idempotency key must not outlive it. */
export function useCreation<Typed, Input, Created>({
  start,
  read,
  send,
  name,
  onCreated,
  onUnanswered,
}: CreationOptions<Typed, Input, Created>) {
  const { t } = useI18n()
  const [initial] = useState(start)
  const [form, setForm] = useState(initial)
  const [fault, setFault] = useState<string | null>(null)
  const create = useAction({
    send,
    onDone: onCreated,
    onUnanswered,
    key: { name, life: 'unchanged' },
    inline: true,
  })
  // The answer is the only chance to see it.
  useLeaveGuard(create.busy, noop)

  return {
    form,
    edit(change: Partial<Typed>) {
      setForm(now => ({ ...now, ...change }))
      setFault(null)
      create.clearError()
    },
    submit() {
      const { input, fault } = read(form)
      setFault(fault ?? null)
      if (input) create.run(input)
    },
    busy: create.busy,
    dirty: form !== initial,
    error: fault ? t(fault) : create.error?.message,
  }
}

interface CreationDialogProps {
  readonly creation: Pick<
    ReturnType<typeof useCreation<object, object, unknown>>,
    'submit' | 'busy' | 'dirty' | 'error'
  >
  /** Shown as they are. */
  readonly title: string
  readonly submitText: string
  readonly onClose: () => void
  readonly children: ReactNode
}

/** Open while it is mounted. */
export function CreationDialog({ creation, title, submitText, onClose, children }: CreationDialogProps) {
  const formId = useId()
  const { submit, busy, dirty, error } = creation
  return (
    <EditorDialog
      title={title}
      submitText={submitText}
      formId={formId}
      dirty={dirty}
      busy={busy}
      error={error}
      onClose={onClose}
    >
      <Form id={formId} onSubmit={submit}>
        <fieldset className="qc-admin-set">{children}</fieldset>
      </Form>
    </EditorDialog>
  )
}
