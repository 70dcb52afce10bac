import { type FocusEvent, useLayoutEffect, useRef } from 'react'

/**
 * For what stands around fields and buttons: one that is locked while they are sent loses the focus. It has it
 * again once it is free, unless the user has gone on.
 */
export function useFocusAgain() {
  const latest = useRef<HTMLElement | null>(null)
  const wasLocked = useRef(false)
  useLayoutEffect(() => {
    const isLocked = latest.current?.matches(':disabled') === true
    // Only then: nothing has the focus either while it moves on, or from one part of a date to the next.
    const isLost = wasLocked.current && !isLocked && document.activeElement === document.body
    wasLocked.current = isLocked
    if (isLost) latest.current?.focus({ preventScroll: true })
  })
  return {
    onFocus: ({ target }: FocusEvent<HTMLElement>) => {
      latest.current = target
    },
    onBlur: ({ target }: FocusEvent<HTMLElement>) => {
      if (!target.matches(':disabled')) latest.current = null
    },
  }
}
