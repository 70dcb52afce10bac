import { useEffect } from 'react'

/** What the two forms of the account share. */
export interface PanelProps {
  readonly isOpen: boolean
  readonly onToggle: (isOpen: boolean) => void
  /** Told whether something is written that closing would lose; the same function at every drawing. */
  readonly onWritten: (isWritten: boolean) => void
  /** Told whether the change is on its way: it cannot be given up then. The same function at every drawing. */
  readonly onSending: (isSending: boolean) => void
  /** The change signs all other devices out. */
  readonly onChanged: () => void
}

/** Tells the sheet around the form what holds at present, and that it holds no longer once the form has gone. */
export function useTold(isSo: boolean, tell: (isSo: boolean) => void): void {
  useEffect(() => {
    tell(isSo)
    return () => tell(false)
  }, [isSo, tell])
}
