import { useState } from 'react'
import { useDelayedUnmount } from '../../shell/ui'

/** A little longer than a sheet takes to leave. */
const GONE_MS = 250

/** What a sheet is about, kept until the sheet has left the screen and no longer: it may hold a secret. */
export function useSheetSubject<T>(target: T | null): T | null {
  const { mounted } = useDelayedUnmount(target !== null, GONE_MS)
  const [held, setHeld] = useState(target)
  const subject = target ?? (mounted ? held : null)
  if (subject !== held) setHeld(() => subject)
  return subject
}
