import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { Button } from '../buttons'
import { isRepeatedPress } from '../repeatedPress'
import { Spinner } from '../Spinner'
import { DialogPanel } from './DialogPanel'
import { FocusAfter } from './FocusAfter'

export interface ConfirmDialogProps {
  readonly open: boolean
  /** Shown as it is, like the message. */
  readonly title: string
  readonly message: string
  /** A text key. */
  readonly confirmText?: string
  readonly danger?: boolean
  readonly pending?: boolean
  readonly onConfirm: () => void
  readonly onCancel: () => void
}

export function ConfirmDialog({
  open,
  title,
  message,
  confirmText = '确认',
  danger = false,
  pending = false,
  onConfirm,
  onCancel,
}: ConfirmDialogProps) {
  const { t } = useI18n()
  return (
    <>
      <FocusAfter open={open} />
      <DialogPanel
        open={open}
        onClose={onCancel}
        title={title}
        width={400}
        closeDisabled={pending}
        footer={
          <>
            <Button variant="ghost" small disabled={pending} onClick={onCancel}>
              {t('取消')}
            </Button>
            <Button
              variant={danger ? 'danger' : 'primary'}
              small
              disabled={pending}
              aria-label={pending ? t(confirmText) : undefined}
              // The dialog may have opened right under a double click.
              onClick={event => !isRepeatedPress(event) && onConfirm()}
            >
              {pending ? <Spinner size={14} /> : t(confirmText)}
            </Button>
          </>
        }
      >
        <p>{message}</p>
      </DialogPanel>
    </>
  )
}
