import { useI18n } from '../../../core/i18n/LanguageProvider'
import { ConfirmDialog } from './ConfirmDialog'

interface DiscardDialogProps {
  readonly open: boolean
  readonly onStay: () => void
  readonly onDiscard: () => void
}

/** Asked before a surface closes over something that was written in it. */
export function DiscardDialog({ open, onStay, onDiscard }: DiscardDialogProps) {
  const { t } = useI18n()
  return (
    <ConfirmDialog
      open={open}
      title={t('放弃未保存的修改？')}
      message={t('现在关掉的话，刚写的内容会丢掉。')}
      confirmText="放弃"
      danger
      onCancel={onStay}
      onConfirm={onDiscard}
    />
  )
}
