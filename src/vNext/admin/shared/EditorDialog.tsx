import type { ReactNode } from 'react'
import { API_ERROR_CODES } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { readAgainInDoubt } from '../../shell/kit/data/doubt'
import type { Editor } from '../../shell/kit/data/useEditor'
import { BusyButton, Button, ConflictDialog, Dialog } from '../../shell/kit/ui'

interface EditorDialogProps {
  readonly open?: boolean
  /** Shown as it is, like the text of the button. */
  readonly title: string
  readonly submitText?: string
  readonly width?: number
  /** Of the form that the button submits; it stands among the children. */
  readonly formId: string
  /** What the form holds. Closing the dialog gives it up. */
  readonly editor?: Pick<Editor<object>, 'isChanged' | 'busy' | 'error' | 'conflict' | 'giveUp'>
  readonly dirty?: boolean
  readonly busy?: boolean
  /** Neither saved nor closed for now; without it, while it is busy. */
  readonly isLocked?: boolean
  readonly canSubmit?: boolean
  readonly error?: string | undefined
  readonly onClose: () => void
  readonly children: ReactNode
}

/** A form in a dialog that is saved or given up. */
export function EditorDialog({
  open = true,
  title,
  submitText,
  width,
  formId,
  editor,
  dirty = editor?.isChanged ?? false,
  busy = editor?.busy ?? false,
  isLocked = busy,
  canSubmit = true,
  error = editor?.error?.message,
  onClose,
  children,
}: EditorDialogProps) {
  const { t } = useI18n()
  const close = () => {
    // What somebody else has deleted still stands in the list behind.
    if (editor?.error?.code === API_ERROR_CODES.NOT_FOUND) readAgainInDoubt()
    editor?.giveUp()
    onClose()
  }
  return (
    <Dialog
      open={open}
      onClose={close}
      title={title}
      {...(width && { width })}
      className="is-editor"
      dirty={dirty}
      closeDisabled={isLocked}
      error={error}
      footer={
        <>
          <Button variant="ghost" small disabled={isLocked} onClick={close}>
            {t('取消')}
          </Button>
          <BusyButton
            variant="primary"
            small
            type="submit"
            form={formId}
            busy={busy}
            disabled={isLocked || !canSubmit}
          >
            {submitText ?? t('保存')}
          </BusyButton>
        </>
      }
    >
      {children}
      <ConflictDialog conflict={editor?.conflict ?? null} />
    </Dialog>
  )
}
