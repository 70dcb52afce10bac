import { presentEntry } from './historyEntry'
import { nextPathFromHash, parseHashRoute, replaceHash, replaceRoute } from './route'

const DEFAULT_PATH = '/chat'
const SIGN_IN_FORMS = ['/login', '/register']

/**
 * Leads a user who has signed in, here or in another tab, from the form to the wanted page. One whose sign-in had run
 * out finds the very page again, with its filters.
 */
export function leaveSignIn(): void {
  const { hash } = window.location
  if (!SIGN_IN_FORMS.includes(parseHashRoute(hash).path)) return
  const wanted = nextPathFromHash(hash)
  const { behind = '' } = presentEntry()
  if (wanted && parseHashRoute(behind).path === wanted) replaceHash(behind)
  else replaceRoute(wanted ?? DEFAULT_PATH)
}
