import { useEffect } from 'react'

/** What the two forms of the account share. */
export interface PanelProps {
  readonly isOpen: boolean
  readonly onToggle: (isOpen: boolean) => void
  /** Told whether something is written that closing would lose; the same function at every drawing. */
  readonly onWritten: (isWritten: boolean) => void
  /** The change signs all other devices out. */
  readonly onChanged: () => void
}

export function useWritten(isWritten: boolean, onWritten: PanelProps['onWritten']): void {
  useEffect(() => {
    onWritten(isWritten)
    return () => onWritten(false)
  }, [isWritten, onWritten])
}
