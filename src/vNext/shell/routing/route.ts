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

export function routeHref(path: string, scenario?: string | null, from?: string | null): string {
  return hashOf(path, { ...scenarioParam(scenario), ...(from && { from }) })
}

/** The way to a sign-in page that leads back to `nextPath` afterwards. */
export function signInHref(
  authPath: string,
  nextPath: string,
  scenario?: string | null,
  reason?: string | null,
): string {
  return hashOf(authPath, {
    ...scenarioParam(scenario),
    next: nextPath,
    ...(reason === 'expired' && { reason }),
  })
}

/** Opens a page as a new step of the browser's history. */
export function navigateTo(path: string, scenario?: string | null): void {
  location.hash = routeHref(path, scenario)
}

/** Opens a page in place of the present one: the browser's back button skips it. */
export function replaceRoute(path: string, scenario?: string | null): void {
  replaceHash(routeHref(path, scenario))
}

// Unlike history.replaceState this tells every listener of the address about the change.
export function replaceHash(hash: string): void {
  location.replace(hash)
}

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

function hashOf(path: string, params: Readonly<Record<string, string>>): string {
  const query = new URLSearchParams(params).toString()
  return `#${path}${query && `?${query}`}`
}

function scenarioParam(scenario?: string | null): { scenario?: string } {
  return scenario && scenario !== 'normal' ? { scenario } : {}
}
