import {
  type Dispatch,
  type RefObject,
  type SetStateAction,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react'
import { SessionContext } from '../../../core/contexts'
import { useHistoryEntryId } from '../routing/useHashRoute'
import { keepScroll } from './keepScroll'
import { isAlike, type KeptPlace, readKept, writeKept } from './keptViews'

/**
 * Like `useState`, for what should be there again after the browser's "back" and "forward" and after a reload:
 * filters, tabs, a search text, which record is open. A page that is opened anew starts with `initial`; a part
 * that is taken off its page and put back does not. The name is the value's own on its page, and the value one
 * that JSON can hold. `isValid` judges what was stored; without it the value must be of the kind of `initial`.
 */
export function useKept<T>(
  name: string,
  initial: T | (() => T),
  isValid: (stored: unknown, initial: T) => boolean = isAlike,
): [T, Dispatch<SetStateAction<T>>] {
  const place = useKeptPlace(name)
  const open = (): Held<T> => {
    const first = initial instanceof Function ? initial() : initial
    const stored = place ? readKept(place) : undefined
    const isKept = stored !== undefined && isValid(stored, first)
    return { place, value: isKept ? (stored as T) : first, isChanged: false }
  }
  const [latest, setHeld] = useState(open)
  let held = latest
  if (held.place !== place) {
    // The same page, at another step of the history.
    held = open()
    setHeld(held)
  }

  useEffect(() => {
    if (held.place && held.isChanged) writeKept(held.place, held.value)
  }, [held])

  const set = useCallback((next: SetStateAction<T>) => {
    setHeld(held => {
      const value = next instanceof Function ? next(held.value) : next
      return Object.is(value, held.value) ? held : { ...held, value, isChanged: true }
    })
  }, [])
  return [held.value, set]
}

interface Held<T> {
  readonly place: KeptPlace | null
  readonly value: T
  readonly isChanged: boolean
}

/** Brings a scrolling box back to where it stood when the user left the page or loaded it again. */
export function useKeptScroll(name: string | undefined, box: RefObject<HTMLElement | null>): void {
  const place = useKeptPlace(name && `scroll:${name}`)
  // The box may come later than its page, or another one in its stead.
  const [element, setElement] = useState<HTMLElement | null>(null)
  useLayoutEffect(() => setElement(place && box.current))
  useLayoutEffect(() => (element && place ? keepScroll(element, place) : undefined), [element, place])
}

/** Null where nothing is kept: without a name, or a user. */
export function useKeptPlace(name: string | undefined): KeptPlace | null {
  const userId = useContext(SessionContext)?.user?.id
  const entryId = useHistoryEntryId()
  return useMemo(() => (userId && name ? { userId, entryId, name } : null), [userId, entryId, name])
}
