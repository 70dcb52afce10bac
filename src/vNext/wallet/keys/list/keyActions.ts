import type { ApiKey } from '../../../core/api/types'
import { routeHref } from '../../../shell/kit/routing/route'
import type { KeyDisplayStatus } from '../keyStates'

/** What can be done with a key of the list, in its row and on its card alike. */
export interface KeyActions {
  readonly reveal: (key: ApiKey) => void
  readonly copySecret: (key: ApiKey) => void
  /** Absent where no desktop tool can be reached. */
  readonly importToTool?: ((key: ApiKey) => void) | undefined
  readonly showDetail: (key: ApiKey) => void
  readonly edit: (key: ApiKey) => void
  readonly rotate: (key: ApiKey) => void
  readonly disable: (key: ApiKey) => void
  readonly enable: (key: ApiKey) => void
  readonly remove: (key: ApiKey) => void
}

/** Says what the import does, or why it cannot be done. */
export const IMPORT_HINTS = {
  active: '把这把密钥配进电脑上的 CC Switch',
  disabled: '已禁用的密钥不能导入',
  expired: '已过期的密钥不能导入，先在「编辑」里延长有效期',
  exhausted: '额度已用完的密钥不能导入，先在「编辑」里调高限额',
} as const satisfies Record<KeyDisplayStatus, string>

export const keyUsageHref = ({ id }: ApiKey): string => routeHref('/usage', { from: 'keys', apiKeyId: id })
