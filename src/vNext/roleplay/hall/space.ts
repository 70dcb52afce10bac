import type { RoleplayStatus } from '../../core/api/types'

/** The halls behind one door: the shelf of scripts and the company of characters. */
export type RoleplaySpace = 'scripts' | 'roles'

export interface SpaceProps {
  readonly gate: RoleplayStatus
  /** The user has confirmed being an adult. */
  readonly attested: boolean
  readonly onNeedAttest: () => void
  readonly space: RoleplaySpace
  readonly onSpace: (space: RoleplaySpace) => void
}
