import { useMemo } from 'react'
import type {
  AdminRoleCard,
  AdminRoleCardPage,
  RoleCardQuery,
  RoleCardType,
} from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { type AsyncResourceState, useAsyncResource } from '../../../../shell/kit/data/useAsyncResource'
import { useLocalChanges } from '../../../../shell/kit/data/useLocalChanges'
import { loadTogether, type PagedList, usePagedList } from '../../../../shell/kit/data/usePagedList'
import { type CardFilter, cardQueryOf, matchesQuery } from './cardFilter'

const ROLEPLAY_LIBRARY_PAGE_SIZE = 50

export const idOf = ({ id }: AdminRoleCard) => id

interface CardPage extends AdminRoleCardPage {
  readonly query: RoleCardQuery
}

interface CardListOptions {
  readonly type: RoleCardType
  readonly filter: CardFilter
  /** A change reads the list again. */
  readonly refresh: number
  readonly keep: string
}

/** The cards of one type as far as they are loaded, and how many there are. */
export function useCardList({ type, filter: { search, status }, refresh, keep }: CardListOptions) {
  const api = useApi()
  const query = useMemo(() => cardQueryOf({ search, status }), [search, status])

  const loadPage = (cursor?: string) =>
    api.admin.roleplayCards(type, {
      ...query,
      limit: ROLEPLAY_LIBRARY_PAGE_SIZE,
      ...(cursor !== undefined && { cursor }),
    })
  const first: AsyncResourceState<CardPage> = useAsyncResource(
    async () => ({ ...(await loadPage()), query }),
    [api, type, query, refresh],
    {
      keepDataOnError: true,
      readAgain: async () => ({ ...(await loadTogether(loadPage, list.pageCount)), query }),
    },
  )
  const list: PagedList<AdminRoleCard> = usePagedList({
    first,
    loadPage,
    idOf,
    filters: [api, type, query],
    resetOn: 'arrival',
    keep,
  })

  // A card that was changed here stays in its place, also where the filter would not find it any more.
  const isOfQuery = first.data?.query === query
  const items = useMemo(
    () => (isOfQuery ? list.items : list.items.filter(matchesQuery(query))),
    [isOfQuery, list.items, query],
  )
  const [page, changePage] = useLocalChanges(first.data)
  const remove = (id: string) => {
    list.remove(id)
    changePage(({ total, ...page }) =>
      total === undefined ? page : { ...page, total: Math.max(0, total - 1) },
    )
  }
  return {
    ...list,
    items,
    first: isOfQuery || items.length > 0 ? first : withoutData(first),
    remove,
    query,
    total: page?.total,
  }
}

/** Where no old row matches a new query, nobody knows yet whether there are any. */
function withoutData<T>(state: AsyncResourceState<T>): AsyncResourceState<T> {
  if (state.status === 'ready') return state
  const { data, ...rest } = state
  return rest
}
