import { useEffect } from 'react'

/** What the two forms of the account share. */
export interface PanelProps {
  readonly isOpen: boolean
  readonly onToggle: (isOpen: boolean) => void
  /** Told when something is written that closing would lose, and when it has gone. Always the same function. */
  readonly onWritten: (isWritten: boolean) => void
  /** Told likewise of a change on its way: it cannot be given up then. */
  readonly onSending: (isSending: boolean) => void
  /** The change signs all other devices out. */
  readonly onChanged: () => void
}

/** Tells the sheet around the form that something holds, and once that it holds no longer. */
export function useTold(isSo: boolean, tell: (isSo: boolean) => void): void {
  useEffect(() => {
    if (!isSo) return
    tell(true)
    return () => tell(false)
  }, [isSo, tell])
}
