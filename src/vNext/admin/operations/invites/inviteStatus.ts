import type { Invite } from '../../../core/api/types'
import type { ChipTone } from '../../../shell/kit/ui'

interface InviteStatus {
  /** A text key. */
  readonly label: string
  readonly tone: ChipTone
}

/** Whether a code still opens a registration, and if not, for which reason first of all. */
export function inviteStatusChip(
  { disabledAt, expiresAt, uses, maxUses }: Pick<Invite, 'disabledAt' | 'expiresAt' | 'uses' | 'maxUses'>,
  now: number,
): InviteStatus {
  if (disabledAt) return { label: '已停用', tone: 'danger' }
  if (expiresAt && Date.parse(expiresAt) <= now) return { label: '已过期', tone: 'warn' }
  if (uses >= maxUses) return { label: '已用完', tone: 'warn' }
  return { label: '生效中', tone: 'ok' }
}
