import type { Conversation, RoleCard } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { type AsyncResourceState, useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import type { RoleplaySpace } from './space'
import { type OwnCardsState, useOwnCards } from './useOwnCards'
import { useRecentStories } from './useRecentStories'

export interface HallLists {
  readonly plaza: AsyncResourceState<readonly RoleCard[]>
  readonly mine: OwnCardsState
  readonly stories: AsyncResourceState<readonly Conversation[]>
}

const CARD_TYPES = { scripts: 'script', roles: 'character' } as const

/** What a hall opens with. `mayWrite` is undefined until its gate is known, which nothing here waits for. */
export function useHallLists(space: RoleplaySpace, mayWrite: boolean | undefined): HallLists {
  const api = useApi()
  const type = CARD_TYPES[space]
  const plaza = useAsyncResource<readonly RoleCard[]>(() => api.roleplay.plaza(type), [api, type])
  return { plaza, mine: useOwnCards(type, mayWrite !== false), stories: useRecentStories() }
}
