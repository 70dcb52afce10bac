import { useCallback, useState } from 'react'

interface SheetAbout<T> {
  readonly isOpen: boolean
  readonly subject: T | null
  /** Another with every opening: as a key, it gives a form that starts anew. */
  readonly visit: number
}

/** A sheet about something, which it still shows while it leaves the screen. */
export function useSheetAbout<T>() {
  const [sheet, setSheet] = useState<SheetAbout<T>>({ isOpen: false, subject: null, visit: 0 })
  const show = useCallback(
    (subject: T) => setSheet(({ visit }) => ({ isOpen: true, subject, visit: visit + 1 })),
    [],
  )
  const close = useCallback(() => setSheet(sheet => ({ ...sheet, isOpen: false })), [])
  return { ...sheet, show, close }
}
