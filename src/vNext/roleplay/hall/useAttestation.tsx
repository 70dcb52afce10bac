import { useCallback, useRef, useState } from 'react'
import { AdultAttestationDialog } from './AdultAttestationDialog'

/** Whether the user has confirmed being an adult, and the dialog that asks. `known` is what the backend says. */
export function useAttestation(known: boolean | undefined) {
  const [isConfirmed, setIsConfirmed] = useState(false)
  const [isAsking, setIsAsking] = useState(false)
  /** What the user was about to do. It waits as long as the dialog is open, and no longer. */
  const held = useRef<(() => void) | null>(null)
  const ask = useCallback((action: () => void) => {
    held.current = action
    setIsAsking(true)
  }, [])
  const close = () => {
    held.current = null
    setIsAsking(false)
  }
  const confirm = () => {
    const action = held.current
    setIsConfirmed(true)
    close()
    action?.()
  }
  return {
    attested: isConfirmed || known === true,
    ask,
    /** Where the user has confirmed it without the dialog. */
    markConfirmed: () => setIsConfirmed(true),
    dialog: <AdultAttestationDialog open={isAsking} onClose={close} onDone={confirm} />,
  }
}
