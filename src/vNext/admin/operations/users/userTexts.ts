import type { AdminUser, UserStatus, Wallet } from '../../../core/api/types'
import { formatMoney } from '../../../shell/kit/format'

export const userName = ({ displayName, email }: Pick<AdminUser, 'displayName' | 'email'>): string =>
  displayName || email

/** As the backend writes it, where it does. */
export const balanceText = ({ displayAvailable, availableMicrounits }: Wallet): string =>
  displayAvailable ?? formatMoney(availableMicrounits)

/** Empty for all. */
export type UserStatusFilter = UserStatus | ''

export const USER_STATUS_FILTERS = [
  { value: '', label: '全部' },
  { value: 'active', label: '正常' },
  { value: 'suspended', label: '已停用' },
] as const satisfies readonly { value: UserStatusFilter; label: string }[]
