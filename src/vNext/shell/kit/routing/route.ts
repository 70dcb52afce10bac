import { scenarioFromHash } from '../../../core/demo/scenarios'
import { isBefore, isSamePage, presentEntry, replaceAddress } from './historyEntry'

export { isProtectedPath } from './routeInfo'

export type RouteQuery = URLSearchParams

export interface Route {
  readonly path: string
  readonly query: RouteQuery
}

export function parseHashRoute(hash: string): Route {
  const [path, query] = hash.replace(/^#/, '').split('?')
  return { path: path || '/', query: new URLSearchParams(query) }
}

/** What an address says besides its path; what is empty is left out. */
export type RouteParams = Readonly<Record<string, string | null | undefined>>

/** The address of a page, for a link. A demo's scenario stays in it by itself. */
export function routeHref(path: string, params: RouteParams = {}): string {
  const filled = Object.entries({ scenario: presentScenario(), ...params }).filter(([, value]) => value)
  const query = new URLSearchParams(filled as [string, string][]).toString()
  return `#${path}${query && `?${query}`}`
}

/** The way to a sign-in page that leads back to `nextPath` afterwards. */
export function signInHref(authPath: string, nextPath: string, reason?: string | null): string {
  return routeHref(authPath, { next: nextPath, reason: reason === 'expired' ? reason : null })
}

/** Opens a page as a new step of the browser's history. */
export function navigateTo(path: string, params?: RouteParams): void {
  location.hash = routeHref(path, params)
}

/** Opens a page in place of the present one: the browser's back button skips it. */
export function replaceRoute(path: string, params?: RouteParams): void {
  replaceHash(routeHref(path, params))
}

// Unlike history.replaceState this tells every listener of the address about the change.
export function replaceHash(hash: string): void {
  replaceAddress(() => location.replace(hash))
}

/** Far longer than a step back takes, which the browser reports only by its arrival. */
const BACK_PATIENCE_MS = 600
let followWayUp: (() => void) | null = null

/**
 * Up to a page: back in the history where the user came from it, or from another one whose place it takes; else in
 * place of the present one.
 */
export function goUp(hash: string, before = hash): void {
  // A second press before the first has arrived would lead one page further, or out of the application.
  if (followWayUp) return
  if (!isBefore(before)) {
    replaceHash(hash)
    return
  }
  const left = presentEntry()
  const follow = () => {
    const { id, step } = presentEntry()
    if (id !== left.id || step !== left.step) arrive()
  }
  const arrive = () => {
    clearTimeout(patience)
    removeEventListener('popstate', follow)
    followWayUp = null
    const reached = presentEntry()
    const hasGoneOn = reached.id !== left.id && reached.step >= left.step
    // Another page may have taken the place of the one that the user came from.
    if (!hasGoneOn && !isSamePage(reached.hash, hash)) replaceHash(hash)
  }
  const patience = setTimeout(arrive, BACK_PATIENCE_MS)
  followWayUp = follow
  addEventListener('popstate', follow)
  history.back()
}

/** Whoever hears of a move calls it first: the page that was reached may have to make room for another. */
export const arriveUp = (): void => followWayUp?.()

const SIGN_IN_PATHS = ['/login', '/register', '/reset-password']

/** The path when it is a plain page of this application, so that no link can lead a sign-in elsewhere. */
export function sanitizeNextPath(next: string | null | undefined): string | null {
  if (!next || !/^\/[A-Za-z0-9][A-Za-z0-9/_-]*$/.test(next)) return null
  return SIGN_IN_PATHS.includes(next) ? null : next
}

export function nextPathFromHash(hash: string): string | null {
  return sanitizeNextPath(parseHashRoute(hash).query.get('next'))
}

export function expiredReasonFromHash(hash: string): 'expired' | null {
  return parseHashRoute(hash).query.get('reason') === 'expired' ? 'expired' : null
}

const MAX_INVITE_CODE_LENGTH = 64

export function inviteCodeFromHash(hash: string): string | null {
  const code = parseHashRoute(hash).query.get('invite')?.trim()
  return code && code.length <= MAX_INVITE_CODE_LENGTH && !/\s/.test(code) ? code : null
}

const presentScenario = (): string | null => {
  const scenario = scenarioFromHash(globalThis.location?.hash ?? '')
  return scenario === 'normal' ? null : scenario
}
