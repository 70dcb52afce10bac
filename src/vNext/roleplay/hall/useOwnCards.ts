import type { OwnerRoleCard, RoleCardType } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { type AsyncResourceState, useAsyncResource } from '../../shell/kit/data/useAsyncResource'

export type OwnCardsState = AsyncResourceState<readonly OwnerRoleCard[]>

/** The user's own characters or scripts; none, and no request, where nobody may write any. */
export function useOwnCards(type: RoleCardType, isOpen: boolean): OwnCardsState {
  const api = useApi()
  return useAsyncResource<readonly OwnerRoleCard[]>(
    async () => (isOpen ? api.roleplay.mine(type) : []),
    [api, type, isOpen],
    { keepDataOnError: true },
  )
}
