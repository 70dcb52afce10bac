import { useCallback, useState } from 'react'
import { useDelayedUnmount } from './useDelayedUnmount'

/** A little longer than a sheet takes to leave. */
const GONE_MS = 250

interface SheetSubject<T> {
  readonly isOpen: boolean
  /** Still shown while the sheet leaves the screen; null once it is gone, as it may hold a secret. */
  readonly subject: T | null
  /** Another number with every opening: as a `key`, it keeps a visit from finding what the last one left. */
  readonly visit: number
}

/** For a sheet that is open while there is something that it is about. */
export function useSheetSubject<T>(target: T | null): SheetSubject<T> {
  const { mounted } = useDelayedUnmount(target !== null, GONE_MS)
  const [held, setHeld] = useState({ target, subject: target, visit: 0 })
  const subject = target ?? (mounted ? held.subject : null)
  let shown = held
  if (target !== held.target || subject !== held.subject) {
    shown = { target, subject, visit: target === null ? held.visit : held.visit + 1 }
    setHeld(shown)
  }
  return { isOpen: target !== null, subject: shown.subject, visit: shown.visit }
}

/** The same for whoever opens and closes the sheet. */
export function useSheetAbout<T>() {
  const [target, setTarget] = useState<T | null>(null)
  const show = useCallback((subject: T) => setTarget(() => subject), [])
  const close = useCallback(() => setTarget(null), [])
  return { ...useSheetSubject(target), show, close }
}
