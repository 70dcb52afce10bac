import { type FocusEvent, type RefObject, useEffect, useLayoutEffect, useRef } from 'react'

/**
 * For what stands around fields and buttons: one that is locked while they are sent loses the focus. It has it
 * again once it is free, unless the user has gone on. A key that is meant to scroll must not press it again: where each
 * press costs money, what stands around the button has the focus `instead`.
 */
export function useFocusAgain(instead?: RefObject<HTMLElement | null>) {
  const latest = useRef<HTMLElement | null>(null)
  const wasLocked = useRef(false)
  useEffect(() => {
    const goOn = () => {
      if (latest.current?.matches('button:disabled')) latest.current = null
    }
    document.addEventListener('keydown', goOn)
    return () => document.removeEventListener('keydown', goOn)
  }, [])
  useLayoutEffect(() => {
    const isLocked = latest.current?.matches(':disabled') === true
    // Only then: nothing has the focus either while it moves on, or from one part of a date to the next.
    const isLost = wasLocked.current && !isLocked && document.activeElement === document.body
    wasLocked.current = isLocked
    if (isLost) (instead ?? latest).current?.focus({ preventScroll: true })
  })
  return {
    onFocus: ({ target }: FocusEvent<HTMLElement>) => {
      // Pressed by mouse, a button would lie under the next key that scrolls.
      latest.current = target.matches(':focus-visible') ? target : null
    },
    onBlur: ({ target }: FocusEvent<HTMLElement>) => {
      if (!target.matches(':disabled')) latest.current = null
    },
  }
}
