import { useCallback } from 'react'

/** Runs an action, once the user has confirmed being an adult. */
export type Guard = (action: () => void) => void

/** `onBlocked` gets the action that it holds up. */
export function useGuardedAction(allowed: boolean, onBlocked: Guard): Guard {
  return useCallback(action => (allowed ? action() : onBlocked(action)), [allowed, onBlocked])
}
