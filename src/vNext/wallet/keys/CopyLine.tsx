import { Check, Copy } from 'lucide-react'
import type { ReactNode } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, IconButton } from '../../shell/kit/ui'
import '../styles/facts.css'
import './copyLine.css'
import type { CopyDesk } from './useCopyDesk'

interface CopyProps {
  readonly text: string
  /** How the desk knows this from everything else that it copies. */
  readonly field: string
  readonly desk: CopyDesk
}

const iconOf = (isCopied: boolean) => (isCopied ? Check : Copy)

interface CopyLineProps extends CopyProps {
  /** Names the button; a text key. */
  readonly label: string
  /** Says the label beside the icon where there is room. */
  readonly wordy?: boolean
}

/** Something to carry over into another program, with the button that copies it. */
export function CopyLine({ text, label, field, desk, wordy = false }: CopyLineProps) {
  const { t } = useI18n()
  const isCopied = desk.copiedField === field
  const name = t(isCopied ? '已复制' : label)
  const copy = () => void desk.copy(text, field)
  const Icon = iconOf(isCopied)
  return (
    <div className="qc-copy">
      <code>{text}</code>
      {wordy ? (
        <Button variant="text" small aria-label={name} onClick={copy}>
          <Icon size={15} className="qc-icon" />
          <span className="qc-hide-mobile">{name}</span>
        </Button>
      ) : (
        <IconButton label={name} onClick={copy}>
          <Icon size={16} className="qc-icon" />
        </IconButton>
      )}
    </div>
  )
}

/** One of many such things: the whole row copies. */
export function CopyRow({ text, field, desk, children }: CopyProps & { readonly children: ReactNode }) {
  const { t } = useI18n()
  const isCopied = desk.copiedField === field
  const Icon = iconOf(isCopied)
  return (
    <button type="button" className="qc-copyrow" onClick={() => void desk.copy(text, field)}>
      <span>{children}</span>
      <small className={isCopied ? 'is-copied' : undefined}>
        <Icon size={14} className="qc-icon" />
        {t(isCopied ? '已复制' : '复制')}
      </small>
    </button>
  )
}

interface CopyActionProps extends CopyProps {
  /** A text key. */
  readonly label: string
  /** What the toast says afterwards, translated. */
  readonly done?: string | undefined
  readonly onCopied?: () => void
  readonly primary?: boolean
}

/** A button for something that stands elsewhere, or nowhere. */
export function CopyAction({ text, label, field, desk, done, onCopied, primary }: CopyActionProps) {
  const { t } = useI18n()
  const isCopied = desk.copiedField === field
  const Icon = iconOf(isCopied)
  const copy = async () => {
    if (await desk.copy(text, field, done)) onCopied?.()
  }
  return (
    <Button variant={primary ? 'primary' : 'ghost'} onClick={copy}>
      <Icon size={15} className="qc-icon" />
      {t(isCopied ? '已复制' : label)}
    </Button>
  )
}
