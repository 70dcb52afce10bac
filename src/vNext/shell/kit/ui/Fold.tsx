import { ChevronDown } from 'lucide-react'
import { type ReactNode, useId, useState } from 'react'
import './fold.css'

interface FoldProps {
  readonly title: ReactNode
  readonly children: ReactNode
  readonly startsOpen?: boolean
  /** Given where something else opens it too, such as an error inside. */
  readonly open?: boolean
  readonly onToggle?: (open: boolean) => void
}

/** What few people need, behind a line that opens it. What was typed inside stays while it is closed. */
export function Fold({ title, children, startsOpen = false, open, onToggle }: FoldProps) {
  const id = useId()
  const [own, setOwn] = useState(startsOpen)
  const isOpen = open ?? own
  const toggle = () => {
    setOwn(!isOpen)
    onToggle?.(!isOpen)
  }
  return (
    <div className="qc-fold">
      <button
        type="button"
        className="qc-more-row"
        aria-expanded={isOpen}
        aria-controls={id}
        onClick={toggle}
      >
        {title}
        <ChevronDown size={18} className="qc-icon" />
      </button>
      <div id={id} className="qc-fold-body" hidden={!isOpen}>
        {children}
      </div>
    </div>
  )
}
