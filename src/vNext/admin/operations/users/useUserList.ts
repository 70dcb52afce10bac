import { useCallback } from 'react'
import type { AdminUser } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useKept } from '../../../shell/kit/data/useKept'
import { useLatest } from '../../../shell/kit/data/useLatest'
import { usePages } from '../../../shell/kit/data/usePagedList'
import type { UserStatusFilter } from './userTexts'

export const idOf = ({ id }: AdminUser) => id

/** The users that the filters let through, page by page. */
export function useUserList() {
  const api = useApi()
  const [query, setQuery] = useKept('query', '')
  const [status, setStatus] = useKept<UserStatusFilter>('status', '')
  const list = usePages(
    cursor => api.admin.users({ query: query || undefined, status: status || undefined, cursor }),
    [api, query, status],
    idOf,
    { resetOn: 'arrival', keep: 'users' },
  )

  const { items, replace } = list
  const latest = useLatest(items)
  /** Lays what the backend has just changed over a row as it is by then. */
  const changeUser = useCallback(
    (userId: string, changed: Partial<AdminUser>) => {
      const user = latest.current.find(({ id }) => id === userId)
      if (user) replace({ ...user, ...changed })
    },
    [latest, replace],
  )
  return { list, status, setStatus, setQuery, changeUser }
}
