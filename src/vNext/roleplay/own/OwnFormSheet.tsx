import type { CSSProperties, ReactNode } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import type { Editor } from '../../shell/kit/data/useEditor'
import {
  BusyButton,
  ConflictDialog,
  Field,
  FieldError,
  Form,
  Sheet,
  TextArea,
  TextInput,
} from '../../shell/kit/ui'
import './ownForm.css'

interface OwnFormSheetProps {
  readonly open: boolean
  readonly title: string
  /** Closing the sheet gives it up. */
  readonly editor: Pick<Editor<object>, 'save' | 'busy' | 'error' | 'conflict' | 'giveUp'>
  /** There is something to lose. */
  readonly dirty: boolean
  /** What must be filled in is. */
  readonly isComplete: boolean
  /** A text key. */
  readonly busyText?: string
  readonly onClose: () => void
  readonly children: ReactNode
}

/** The sheet around what users write themselves. What the machine refuses is told right above the button. */
export function OwnFormSheet({
  open,
  title,
  editor,
  dirty,
  isComplete,
  busyText = '保存中…',
  onClose,
  children,
}: OwnFormSheetProps) {
  const { t } = useI18n()
  const { busy, error } = editor
  const close = () => {
    editor.giveUp()
    onClose()
  }
  return (
    <Sheet open={open} onClose={close} title={title} dirty={dirty} closeDisabled={busy}>
      <Form className="own-form" onSubmit={() => isComplete && editor.save()}>
        {/* What is typed while the text is on its way would be lost. */}
        <fieldset disabled={busy}>{children}</fieldset>
        <div className="qc-sheet-do">
          {error && <FieldError>{error.message}</FieldError>}
          <BusyButton
            type="submit"
            variant="primary"
            busy={busy}
            busyText={t(busyText)}
            disabled={!isComplete}
          >
            {t('保存（先过机审）')}
          </BusyButton>
        </div>
      </Form>
      <ConflictDialog conflict={editor.conflict} />
    </Sheet>
  )
}

interface OwnFieldProps {
  /** The label, the note and the placeholder are shown as they are. */
  readonly label: string
  readonly note?: string | undefined
  readonly placeholder?: string | undefined
  readonly max?: number | undefined
  /** Several make a field that grows with its text. */
  readonly rows?: number | undefined
  readonly hint?: ReactNode
  /** Where the length is told elsewhere. */
  readonly uncounted?: boolean
  readonly value: string
  readonly onChange: (value: string) => void
}

export function OwnField({ label, note, max, rows, hint, uncounted = false, ...input }: OwnFieldProps) {
  const { t } = useI18n()
  const { value } = input
  const name = (
    <>
      {label}
      {note && <small>{t('（{note}）', { note })}</small>}
    </>
  )
  if (!rows) {
    return (
      <Field label={name} hint={hint}>
        <TextInput {...input} maxLength={max} />
      </Field>
    )
  }
  return (
    <Field label={name} hint={hint} {...(max && !uncounted && { count: [value.length, max] })}>
      <TextArea {...input} maxLength={max} rows={rows} style={{ '--rows': rows } as CSSProperties} />
    </Field>
  )
}
