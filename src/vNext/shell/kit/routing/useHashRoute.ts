import { useMemo, useSyncExternalStore } from 'react'
import { backHandlerStack, closeSurface } from './backStack'
import { type HistoryEntry, presentEntry, restoreEntry } from './historyEntry'
import { isPageHeld, leavePage } from './leaveGuard'
import { arriveUp, parseHashRoute, type Route, replaceHash } from './route'

// The page on screen. It differs from the address while a held page asks whether to leave.
let shown: HistoryEntry | null = null
const watchers = new Set<() => void>()
/** The browser is on its way back to a held page, from where the user wanted to go. */
let homeward: { readonly wanted: HistoryEntry; readonly patience: ReturnType<typeof setTimeout> } | null =
  null
/** Where the user has been let go to: nothing over the page is asked about it a second time. */
let allowedId: string | null = null

// Browsers tell of a move twice: by `popstate` at once, by `hashchange` only after the next frame.
const MOVE_EVENTS = ['popstate', 'hashchange'] as const

const shownEntry = () => shown ?? presentEntry()
const shownHash = () => shownEntry().hash
const shownId = () => shownEntry().id

export function useHashRoute(): Route {
  const hash = useSyncExternalStore(watchRoute, shownHash, shownHash)
  return useMemo(() => parseHashRoute(hash), [hash])
}

/** Which step of the browser's history the page belongs to: "back" and reloads find the same one again. */
export function useHistoryEntryId(): string {
  return useSyncExternalStore(watchRoute, shownId, shownId)
}

function watchRoute(watcher: () => void): () => void {
  if (watchers.size === 0) {
    shown = presentEntry()
    for (const type of MOVE_EVENTS) addEventListener(type, followAddress)
  }
  watchers.add(watcher)
  return () => {
    watchers.delete(watcher)
    if (watchers.size > 0) return
    for (const type of MOVE_EVENTS) removeEventListener(type, followAddress)
    endReturn()
    shown = null
  }
}

// Every way to another page ends here: links, the back button, the address bar, and the code's own moves.
function followAddress(): void {
  arriveUp()
  const reached = presentEntry()
  const present = shownEntry()
  if (reached.id === present.id && reached.step === present.step && reached.hash === present.hash) {
    shown = reached
    const wanted = endReturn()
    if (!wanted || (wanted.step < present.step && closeSurface())) return
    leavePage(() => {
      allowedId = wanted.id
      history.go(wanted.step - shownEntry().step)
    })
    return
  }
  // The move that is being taken back tells of itself once more.
  if (homeward) return
  // "Back" closes what lies over the page first, as the phone shell's button does.
  const isMeantForSurface =
    reached.step < present.step && reached.id !== allowedId && backHandlerStack.length > 0
  const isWayOut = present.leadsOut && reached.step === present.step - 1
  const isOtherPage = parseHashRoute(reached.hash).path !== parseHashRoute(present.hash).path
  if (isMeantForSurface || (isPageHeld() && isOtherPage && !isWayOut)) {
    returnToHeld(present, reached)
    return
  }
  allowedId = null
  if (isWayOut) {
    // The page stays on screen until the browser has left it, and for good where nothing lies before it.
    shown = { ...present, step: reached.step, leadsOut: false }
    restoreEntry(shown)
    history.back()
    return
  }
  shown = reached
  for (const watcher of [...watchers]) watcher()
}

// Far longer than a way back takes, which the browser reports only by its arrival.
const RETURN_PATIENCE_MS = 600

/** Takes a move off a held page back, and only then asks: so each answer starts from the page's own entry. */
function returnToHeld(held: HistoryEntry, wanted: HistoryEntry, attempts = 2): void {
  const distance = held.step - presentEntry().step
  if (distance === 0 || attempts === 0) {
    // Another address has taken the place of the held page's.
    restoreEntry(held)
    leavePage(() => replaceHash(wanted.hash || '#'))
    return
  }
  const patience = setTimeout(() => {
    homeward = null
    returnToHeld(held, wanted, attempts - 1)
  }, RETURN_PATIENCE_MS)
  homeward = { wanted, patience }
  history.go(distance)
}

function endReturn(): HistoryEntry | null {
  const wanted = homeward?.wanted ?? null
  clearTimeout(homeward?.patience)
  homeward = null
  return wanted
}
