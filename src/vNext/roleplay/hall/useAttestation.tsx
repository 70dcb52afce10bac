import { useCallback, useState } from 'react'
import { AdultAttestationDialog } from './AdultAttestationDialog'

/** Whether the user has confirmed being an adult, and the dialog that asks. `known` is what the backend says. */
export function useAttestation(known: boolean | undefined) {
  const [isConfirmed, setIsConfirmed] = useState(false)
  const [isAsking, setIsAsking] = useState(false)
  const ask = useCallback(() => setIsAsking(true), [])
  const close = () => setIsAsking(false)
  const confirm = () => {
    setIsConfirmed(true)
    close()
  }
  return {
    attested: isConfirmed || known === true,
    ask,
    dialog: <AdultAttestationDialog open={isAsking} onClose={close} onDone={confirm} />,
  }
}
