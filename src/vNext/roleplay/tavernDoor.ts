import type { RoleCard } from '../core/api/types'
import { writeKept } from '../shell/kit/data/keptViews'
import { isBefore, presentEntry } from '../shell/kit/routing/historyEntry'
import { goUp, routeHref } from '../shell/kit/routing/route'
import { HALL_SPACE, type RoleplaySpace } from './hall/space'

export { forgetStart } from './hall/useRoleStart'

/** Back to the hall as it was left. Whoever has come another way gets to the hall of the card. */
export function leaveTavern(userId: string, card: Pick<RoleCard, 'type'> | null): void {
  const hall = routeHref('/roles')
  const isKnownHall = isBefore(hall)
  goUp(hall)
  if (isKnownHall) return
  const space: RoleplaySpace = card?.type === 'character' ? 'roles' : 'scripts'
  writeKept({ userId, entryId: presentEntry().id, name: HALL_SPACE }, space)
}
