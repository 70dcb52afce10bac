import { Info } from 'lucide-react'
import { type MouseEvent, useId, useRef, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import './termHint.css'
import { usePopover } from './usePopover'

interface TermHintProps {
  /** Shown as it is. */
  readonly text: string
  /** A text key. */
  readonly label?: string
}

/** A small button beside a word that explains it. */
export function TermHint({ text, label = '什么意思？' }: TermHintProps) {
  const { t } = useI18n()
  const id = useId()
  const [isOpen, setIsOpen] = useState(false)
  const anchor = useRef<HTMLButtonElement>(null)
  const popup = useRef<HTMLSpanElement>(null)
  usePopover({ open: isOpen, onClose: () => setIsOpen(false), anchor, popup })

  const onClick = (event: MouseEvent) => {
    // The word may stand in a label or a row that is pressed as a whole.
    event.preventDefault()
    event.stopPropagation()
    setIsOpen(!isOpen)
  }

  return (
    <>
      <button
        ref={anchor}
        type="button"
        className="qc-termhint-btn"
        aria-label={t(label)}
        aria-expanded={isOpen}
        aria-controls={isOpen ? id : undefined}
        onClick={onClick}
      >
        <Info size={13} className="qc-icon" />
      </button>
      {isOpen && (
        <span ref={popup} id={id} className="qc-termhint-pop" role="note">
          {text}
        </span>
      )}
    </>
  )
}
