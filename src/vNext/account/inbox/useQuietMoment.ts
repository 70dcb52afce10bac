import { useEffect, useRef, useState } from 'react'
import { isBusy } from '../../core/flags/busy'
import { isPageHidden } from '../../shell/kit/inbox'

const LOOK_AGAIN_MS = 1000

/**
 * False while `isWanted` waits for a moment at which it disturbs nobody: the page in sight, no surface open, no
 * half-written text under the cursor. Once it has come it stays.
 */
export function useQuietMoment(isWanted: boolean): boolean {
  const [hasCome, setHasCome] = useState(false)
  const isWaiting = isWanted && !hasCome
  const written = useRef<EventTarget | null>(null)

  // From the start: the user may have begun to write before there was anything to wait with.
  useEffect(() => {
    if (hasCome) return
    const onInput = ({ target }: Event) => {
      written.current = target
    }
    document.addEventListener('input', onInput, true)
    return () => document.removeEventListener('input', onInput, true)
  }, [hasCome])

  useEffect(() => {
    if (!isWaiting) return
    const look = () => {
      const field = written.current
      const isWriting = field !== null && field === document.activeElement && isFilled(field)
      if (!isPageHidden() && !isBusy() && !isWriting) setHasCome(true)
    }
    const timer = setInterval(look, LOOK_AGAIN_MS)
    return () => clearInterval(timer)
  }, [isWaiting])

  return hasCome
}

const isFilled = (field: EventTarget): boolean => 'value' in field && field.value !== ''
