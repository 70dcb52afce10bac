import { nextPathFromHash, replaceRoute, routeHref, signInHref } from '../../shell/routing/route'

const DEFAULT_PATH = '/chat'

/** A link between the sign-in pages that keeps the page the user wanted. */
export function authPageHref(path: string): string {
  const next = nextPathFromHash(window.location.hash)
  return next ? signInHref(path, next) : routeHref(path)
}

/** Where a user goes who has just signed in. */
export function leaveSignIn(): void {
  replaceRoute(nextPathFromHash(window.location.hash) ?? DEFAULT_PATH)
}
