import { Trash2 } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { BusyButton, Button } from '../../shell/kit/ui'

interface TwoStepDeleteButtonProps {
  /** The first press arms it; the page keeps one armed button at a time. */
  readonly armed: boolean
  readonly deleting: boolean
  /** Something else is being deleted. */
  readonly busy: boolean
  /** Text keys. */
  readonly label?: string
  readonly confirmLabel?: string
  readonly onArm: () => void
  readonly onConfirm: () => void
}

/** Deletes with the second press. */
export function TwoStepDeleteButton({
  armed,
  deleting,
  busy,
  label = '删除',
  confirmLabel = '确认删除',
  onArm,
  onConfirm,
}: TwoStepDeleteButtonProps) {
  const { t } = useI18n()
  if (armed) {
    return (
      <BusyButton small variant="danger" busy={deleting} disabled={busy} onClick={onConfirm}>
        {t(confirmLabel)}
      </BusyButton>
    )
  }
  return (
    <Button small variant="text-danger" title={t(label)} disabled={busy} onClick={onArm}>
      <Trash2 size={15} className="qc-icon" />
      <span>{t(label)}</span>
    </Button>
  )
}
