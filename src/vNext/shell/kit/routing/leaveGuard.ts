import { useEffect, useEffectEvent } from 'react'

/** Asks the user whether to leave; calls `leave` when they agree, and does nothing when they stay. */
export type AskToLeave = (leave: () => void) => void

const guards: AskToLeave[] = []

/** Holds every way off the present page until the returned function is called. */
export function holdPage(ask: AskToLeave): () => void {
  if (guards.length === 0) addEventListener('beforeunload', askBrowser)
  guards.push(ask)
  return () => release(ask)
}

/** Runs `leave` now, or once the page that is held has let the user go. */
export function leavePage(leave: () => void): void {
  const ask = guards.at(-1)
  if (!ask) leave()
  else
    ask(() => {
      release(ask)
      leavePage(leave)
    })
}

export const isPageHeld = (): boolean => guards.length > 0

/** Holds the page while `held` is true: for what would be lost by leaving. */
export function useLeaveGuard(held: boolean, ask: AskToLeave): void {
  const askNow = useEffectEvent(ask)
  useEffect(() => (held ? holdPage(leave => askNow(leave)) : undefined), [held])
}

function release(ask: AskToLeave): void {
  const index = guards.indexOf(ask)
  if (index < 0) return
  guards.splice(index, 1)
  // A page with this listener is kept out of the browser's back-forward cache: only while it is needed.
  if (guards.length === 0) removeEventListener('beforeunload', askBrowser)
}

function askBrowser(event: BeforeUnloadEvent): void {
  event.preventDefault()
  // Older browsers ask only when this is set.
  event.returnValue = true
}
