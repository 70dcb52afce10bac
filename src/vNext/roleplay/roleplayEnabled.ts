import { useEffect, useState } from 'react'
import { useSession } from '../core/contexts'
import { acceptsLocalData } from '../core/storage/caches'
import { roleplayEnabledKey } from '../core/storage/keys'
import { deviceStorage } from '../core/storage/safe'
import { ROLEPLAY_STATUS_DEFAULTS, useRoleplayStatus } from './roleplayStatus'

/**
 * Whether role-play is open to this user. Until the backend has said so, what it said last time holds: entries
 * that come late would push the others down under the user's hand.
 */
export function useRoleplayEnabled(): boolean {
  const userId = useSession().user?.id
  const status = useRoleplayStatus()
  const [wasEnabled] = useState(
    () => userId !== undefined && deviceStorage.get(roleplayEnabledKey(userId)) === '1',
  )
  const isKnown = status !== ROLEPLAY_STATUS_DEFAULTS
  const { enabled } = status
  useEffect(() => {
    if (!isKnown || userId === undefined || !acceptsLocalData(userId)) return
    deviceStorage.set(roleplayEnabledKey(userId), enabled ? '1' : '0')
  }, [isKnown, userId, enabled])
  return isKnown ? enabled : wasEnabled
}
