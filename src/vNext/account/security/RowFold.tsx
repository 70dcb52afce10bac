import { ChevronDown } from 'lucide-react'
import { type ReactNode, useId } from 'react'
import './security.css'

interface RowFoldProps {
  /** Shown as it is, like the note. */
  readonly title: string
  readonly note: string
  readonly open: boolean
  readonly onToggle: () => void
  readonly disabled?: boolean
  readonly children: ReactNode
}

/** A row of settings that unfolds into a small form in place. */
export function RowFold({ title, note, open, onToggle, disabled, children }: RowFoldProps) {
  const id = useId()
  return (
    <div className="qc-rowfold">
      <button
        type="button"
        className="qc-row"
        aria-expanded={open}
        aria-controls={open ? id : undefined}
        disabled={disabled}
        onClick={onToggle}
      >
        <span className="qc-row-text">
          {title}
          <small>{note}</small>
        </span>
        <ChevronDown size={17} className="qc-icon" />
      </button>
      {open && (
        <div id={id} className="qc-rowfold-body">
          {children}
        </div>
      )}
    </div>
  )
}
