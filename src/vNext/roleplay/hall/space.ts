import type { RoleplayStatus } from '../../core/api/types'
import type { Guard } from './useGuardedAction'
import type { HallLists } from './useHallLists'

/** The halls behind one door: the shelf of scripts and the company of characters. */
export type RoleplaySpace = 'scripts' | 'roles'

/** Under this name the page keeps which of them is open. */
export const HALL_SPACE = 'space'

export interface SpaceProps {
  readonly gate: RoleplayStatus
  readonly lists: HallLists
  /** The user has confirmed being an adult. */
  readonly attested: boolean
  /** Asks for that, and goes on with the action afterwards. */
  readonly onNeedAttest: Guard
  /** The user has just confirmed it in place, without the dialog. */
  readonly onAttested: () => void
  readonly space: RoleplaySpace
  readonly onSpace: (space: RoleplaySpace) => void
}
