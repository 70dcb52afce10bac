import { isBusy } from '../../../core/flags/busy'
import { parseHashRoute } from '../routing/route'
import { isOnboardingDone } from './marks'

const LOOK_AGAIN_MS = 1_500
/** Where the tour opens by itself, as soon as it is known who has come. */
const TOUR_PAGES = ['/chat', '/tavern']

/** Whether what nobody has asked for may lie over the page: nothing else does, and no tour is about to. */
export function isPageFree(userId: string | undefined): boolean {
  const { path } = parseHashRoute(location.hash)
  const isTourDue = userId !== undefined && TOUR_PAGES.includes(path) && !isOnboardingDone(userId)
  return !isBusy() && !isTourDue
}

/** Acts at once on a free page. Else dialogs and tours have the word first, also the next one of a row. */
export function whenPageIsFree(userId: string, act: () => void, wasFree = true): void {
  const isFree = isPageFree(userId)
  if (isFree && wasFree) act()
  else setTimeout(whenPageIsFree, LOOK_AGAIN_MS, userId, act, isFree)
}
