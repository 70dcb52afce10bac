import { useCallback } from 'react'

/** Runs an action, or asks for the adult confirmation instead. Nothing waits for it: the user taps again. */
export type Guard = (action: () => void) => void

export function useGuardedAction(allowed: boolean, onBlocked: () => void): Guard {
  return useCallback(action => (allowed ? action() : onBlocked()), [allowed, onBlocked])
}
