import type { CSSProperties, ReactNode } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { BusyButton, Field, FieldError, Form, Sheet, TextArea, TextInput } from '../../shell/kit/ui'
import './ownForm.css'
import type { OwnForm } from './useOwnForm'

interface OwnFormSheetProps<Values extends object> {
  readonly open: boolean
  readonly title: string
  readonly form: OwnForm<Values>
  /** What must be filled in is. */
  readonly isComplete: boolean
  /** Input that the form does not know of. */
  readonly isOtherwiseDirty?: boolean
  /** A text key. */
  readonly busyText?: string
  readonly onClose: () => void
  readonly children: ReactNode
}

/** The sheet around such a form. What the machine refuses is told right above the button, the text stays. */
export function OwnFormSheet<Values extends object>({
  open,
  title,
  form,
  isComplete,
  isOtherwiseDirty = false,
  busyText = '保存中…',
  onClose,
  children,
}: OwnFormSheetProps<Values>) {
  const { t } = useI18n()
  const { values, isDirty, save } = form
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={title}
      dirty={isDirty || isOtherwiseDirty}
      closeDisabled={save.busy}
    >
      <Form className="own-form" onSubmit={() => isComplete && save.run(values)}>
        {/* What is typed while the text is on its way would be lost. */}
        <fieldset disabled={save.busy}>{children}</fieldset>
        <div className="qc-sheet-do">
          {save.error && <FieldError>{save.error.message}</FieldError>}
          <BusyButton
            type="submit"
            variant="primary"
            busy={save.busy}
            busyText={t(busyText)}
            disabled={!isComplete}
          >
            {t('保存（先过机审）')}
          </BusyButton>
        </div>
      </Form>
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
