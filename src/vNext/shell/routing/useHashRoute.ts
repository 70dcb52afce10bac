import { useMemo, useSyncExternalStore } from 'react'
import { isPageHeld, leavePage } from './leaveGuard'
import { parseHashRoute, type Route, replaceHash } from './route'

// The page on screen. It differs from the address while a held page asks whether to leave.
let shown = ''
const watchers = new Set<() => void>()

// Browsers tell of a move twice: by `popstate` at once, by `hashchange` only after the next frame.
const MOVE_EVENTS = ['popstate', 'hashchange'] as const

const addressHash = () => globalThis.location?.hash ?? ''
const shownHash = () => (watchers.size > 0 ? shown : addressHash())

export function useHashRoute(): Route {
  const hash = useSyncExternalStore(watchRoute, shownHash, shownHash)
  return useMemo(() => parseHashRoute(hash), [hash])
}

function watchRoute(watcher: () => void): () => void {
  if (watchers.size === 0) {
    shown = addressHash()
    for (const type of MOVE_EVENTS) addEventListener(type, followAddress)
  }
  watchers.add(watcher)
  return () => {
    watchers.delete(watcher)
    if (watchers.size > 0) return
    for (const type of MOVE_EVENTS) removeEventListener(type, followAddress)
  }
}

// Every way to another page ends here: links, the back button, the address bar, and the code's own moves.
function followAddress(): void {
  const wanted = addressHash()
  if (wanted === shown) return
  if (isPageHeld() && parseHashRoute(wanted).path !== parseHashRoute(shown).path) {
    // The entry that the move made or reached gets the present address back, and the wanted one on leaving.
    history.replaceState(history.state, '', shown || '#')
    leavePage(() => replaceHash(wanted || '#'))
    return
  }
  shown = wanted
  for (const watcher of [...watchers]) watcher()
}
