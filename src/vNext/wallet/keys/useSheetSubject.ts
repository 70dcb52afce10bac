import { useState } from 'react'
import { useDelayedUnmount } from '../../shell/kit/ui'

/** A little longer than a sheet takes to leave. */
const GONE_MS = 250

interface SheetSubject<T> {
  /** What the sheet is about; null once it has left the screen, as it may hold a secret. */
  readonly subject: T | null
  /** Another number each time the sheet opens: as its `key`, it keeps a visit from finding what the last one left. */
  readonly visit: number
}

export function useSheetSubject<T>(target: T | null): SheetSubject<T> {
  const { mounted } = useDelayedUnmount(target !== null, GONE_MS)
  const [held, setHeld] = useState({ target, subject: target, visit: 0 })
  const subject = target ?? (mounted ? held.subject : null)
  if (target === held.target && subject === held.subject) return held
  const next = { target, subject, visit: target === null ? held.visit : held.visit + 1 }
  setHeld(next)
  return next
}
