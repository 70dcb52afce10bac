import type { ReactNode } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, Spinner } from '../../shell/kit/ui'

interface WorkButtonProps {
  /** A text key. In small cards only its icon shows. */
  readonly label: string
  readonly icon: ReactNode
  /** Its own action runs. */
  readonly running?: boolean
  readonly disabled?: boolean
  readonly onClick: () => void
}

/** One of the things that can be done with a work. */
export function WorkButton({ label, icon, running = false, disabled = false, onClick }: WorkButtonProps) {
  const { t } = useI18n()
  return (
    <Button small variant="ghost" title={t(label)} disabled={disabled || running} onClick={onClick}>
      {running ? <Spinner size={15} /> : icon}
      <span>{t(label)}</span>
    </Button>
  )
}
