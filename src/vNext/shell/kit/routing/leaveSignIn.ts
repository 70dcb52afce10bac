import { presentEntry } from './historyEntry'
import { goUp, nextPathFromHash, parseHashRoute, routeHref } from './route'

const DEFAULT_PATH = '/chat'
const SIGN_IN_FORMS = ['/login', '/register']

/**
 * Leads a user who has signed in, here or in another tab, from the form to the wanted page. One whose sign-in had run
 * out finds the very page again, with its filters.
 */
export function leaveSignIn(): void {
  const { hash } = window.location
  if (!isSignInForm(hash)) return
  const wanted = nextPathFromHash(hash)
  const { behind = '', before = '' } = presentEntry()
  const page = wanted && parseHashRoute(behind).path === wanted ? behind : routeHref(wanted ?? DEFAULT_PATH)
  // Whoever came from one form to the other would find the first on the way back.
  goUp(page, isSignInForm(before) ? before : page)
}

const isSignInForm = (hash: string) => SIGN_IN_FORMS.includes(parseHashRoute(hash).path)
