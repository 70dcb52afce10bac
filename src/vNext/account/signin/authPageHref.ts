import { nextPathFromHash, routeHref, signInHref } from '../../shell/kit/routing/route'

/** A link between the sign-in pages that keeps the page the user wanted. */
export function authPageHref(path: string): string {
  const next = nextPathFromHash(window.location.hash)
  return next ? signInHref(path, next) : routeHref(path)
}
