import type { RoleCard } from '../core/api/types'
import { readKept, writeKept } from '../shell/kit/data/keptViews'
import { presentEntry } from '../shell/kit/routing/historyEntry'
import { navigateTo, replaceRoute } from '../shell/kit/routing/route'
import { HALL_SPACE, type RoleplaySpace } from './hall/space'

/** Kept with the tavern's step of the history: the one before it is the hall that the user came from. */
const CAME_FROM_HALL = 'cameFromHall'

const placeHere = (userId: string, name: string) => ({ userId, entryId: presentEntry().id, name })

/** From a hall into the tavern. */
export function enterTavern(userId: string): void {
  navigateTo('/tavern')
  writeKept(placeHere(userId, CAME_FROM_HALL), true)
}

/** Back to the hall as it was left. Whoever has come another way gets to the hall of the card. */
export function leaveTavern(userId: string, card: Pick<RoleCard, 'type'> | null): void {
  if (readKept(placeHere(userId, CAME_FROM_HALL)) === true) {
    history.back()
    return
  }
  replaceRoute('/roles')
  const space: RoleplaySpace = card?.type === 'character' ? 'roles' : 'scripts'
  writeKept(placeHere(userId, HALL_SPACE), space)
}
