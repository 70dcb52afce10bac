import { useEffect, useState } from 'react'
import { isBusy } from '../../core/flags/busy'
import { isPageHidden } from '../../shell/inbox'

const LOOK_AGAIN_MS = 1000

/**
 * False while `isWanted` waits for a moment at which it disturbs nobody: the page in sight, no surface open, no
 * half-written text under the cursor. Once it has come it stays.
 */
export function useQuietMoment(isWanted: boolean): boolean {
  const [hasCome, setHasCome] = useState(false)
  const isWaiting = isWanted && !hasCome

  useEffect(() => {
    if (!isWaiting) return
    let field: EventTarget | null = null
    const onInput = ({ target }: Event) => {
      field = target
    }
    const look = () => {
      const isWriting = field !== null && field === document.activeElement && isFilled(field)
      if (!isPageHidden() && !isBusy() && !isWriting) setHasCome(true)
    }
    document.addEventListener('input', onInput, true)
    const timer = setInterval(look, LOOK_AGAIN_MS)
    return () => {
      document.removeEventListener('input', onInput, true)
      clearInterval(timer)
    }
  }, [isWaiting])

  return hasCome
}

const isFilled = (field: EventTarget): boolean => 'value' in field && field.value !== ''
