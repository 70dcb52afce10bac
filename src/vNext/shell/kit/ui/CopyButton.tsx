import { Check, Copy } from 'lucide-react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useBriefly } from '../data/useBriefly'
import { copyToClipboard } from '../device/clipboard'
import { Button, type ButtonProps, IconButton } from './buttons'
import { useToast } from './toast'

const COPIED_MS = 2000

interface CopyButtonProps
  extends Pick<ButtonProps, 'variant' | 'small' | 'block' | 'disabled' | 'className'> {
  readonly text: string | (() => string)
  /** A text key; "复制" where nothing else is said. */
  readonly label?: string
  readonly copiedLabel?: string
  /** What the toast says when the browser refuses. A text key. */
  readonly failed?: string
  readonly iconOnly?: boolean
  readonly onCopied?: () => void
}

/** Copies, and says in its own place that it did. */
export function CopyButton({
  text,
  label = '复制',
  copiedLabel = '已复制',
  failed = '复制失败，请长按选择文本',
  iconOnly,
  onCopied,
  ...look
}: CopyButtonProps) {
  const { t } = useI18n()
  const toast = useToast()
  const [isCopied, showCopied] = useBriefly(COPIED_MS)

  const copy = async () => {
    if (!(await copyToClipboard(typeof text === 'string' ? text : text()))) return toast(t(failed))
    showCopied()
    onCopied?.()
  }
  const Icon = isCopied ? Check : Copy
  const name = t(isCopied ? copiedLabel : label)
  if (iconOnly) {
    return (
      <IconButton small label={name} disabled={look.disabled} className={look.className} onClick={copy}>
        <Icon size={16} className="qc-icon" />
      </IconButton>
    )
  }
  return (
    <Button {...look} onClick={copy}>
      <Icon size={15} className="qc-icon" />
      <span aria-live="polite">{name}</span>
    </Button>
  )
}
