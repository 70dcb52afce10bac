import { nextPathFromHash, parseHashRoute, replaceRoute } from './route'

const DEFAULT_PATH = '/chat'
const SIGN_IN_FORMS = ['/login', '/register']

/** Leads a user who has signed in, here or in another tab, from the form to the wanted page. */
export function leaveSignIn(): void {
  const { hash } = window.location
  if (!SIGN_IN_FORMS.includes(parseHashRoute(hash).path)) return
  replaceRoute(nextPathFromHash(hash) ?? DEFAULT_PATH)
}
