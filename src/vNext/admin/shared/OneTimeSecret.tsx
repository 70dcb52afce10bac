import type { ReactNode } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useLeaveGuard } from '../../shell/kit/routing/leaveGuard'
import { Banner, Button, CopyButton, Dialog, isRepeatedPress, noop, useToast } from '../../shell/kit/ui'
import './oneTimeSecret.css'

interface OneTimeSecretProps {
  readonly open: boolean
  /** Shown as it is, like all that is said here. */
  readonly title: string
  /** One word, or many with one on each line. */
  readonly secret: string
  /** What the secret is, for assistive technology. */
  readonly name: string
  /** What there is to know about it. */
  readonly children?: ReactNode
  /** That it is shown only now. */
  readonly warning: string
  /** What a toast says of the copied secret. */
  readonly copied: string
  /** Text keys. */
  readonly copyLabel?: string
  readonly copyFailed?: string
  readonly closeLabel?: string
  readonly onClose: () => void
}

/** What the backend keeps only as a hash: shown once, and left only by the button that says it was saved. */
export function OneTimeSecret({
  open,
  title,
  secret,
  name,
  children,
  warning,
  copied,
  copyLabel,
  copyFailed = '复制失败，请手动选中复制',
  closeLabel = '我已保存，关闭',
  onClose,
}: OneTimeSecretProps) {
  const { t } = useI18n()
  const toast = useToast()
  const isList = secret.includes('\n')
  // Neither "back" nor a stray reload takes it away unread.
  useLeaveGuard(open, noop)
  return (
    <Dialog
      open={open}
      onClose={onClose}
      title={title}
      width={520}
      dismissible={false}
      className="qc-shown-once"
      footer={
        <>
          <Button
            variant="ghost"
            small
            // The dialog may have opened right under a double click.
            onClick={event => !isRepeatedPress(event) && onClose()}
          >
            {t(closeLabel)}
          </Button>
          <CopyButton
            variant="primary"
            small
            text={secret}
            label={copyLabel}
            failed={copyFailed}
            onCopied={() => toast(copied)}
          />
        </>
      }
    >
      <textarea
        className={isList ? 'qc-secret-list' : 'qc-input qc-secret-word'}
        readOnly
        rows={isList ? 8 : 1}
        value={secret}
        aria-label={name}
        onFocus={event => !isList && event.target.select()}
      />
      {children}
      <Banner tone="warn">{warning}</Banner>
    </Dialog>
  )
}
