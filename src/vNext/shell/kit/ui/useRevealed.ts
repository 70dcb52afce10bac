import { type RefObject, useEffect, useRef } from 'react'

/**
 * Brings what has just appeared into view, as far as it fits: on a phone it may lie below the fold. Given a `tabIndex`,
 * it takes over the focus of a button whose place it has taken.
 */
export function useRevealed<Element extends HTMLElement>(): RefObject<Element | null> {
  const element = useRef<Element>(null)
  useEffect(() => {
    // In braces: newer browsers answer with a promise, which is no clean-up.
    element.current?.scrollIntoView?.({ block: 'nearest' })
    if (document.activeElement === document.body) element.current?.focus({ preventScroll: true })
  }, [])
  return element
}
