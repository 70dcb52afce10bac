import { useCallback, useMemo, useState } from 'react'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { Page } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { type LoadedPages, usePages } from '../../shell/kit/data/usePagedList'

interface Identified {
  readonly id: string
}

export interface OwnFirst<T> extends LoadedPages<T> {
  /** Puts something that was made here in front, in place of an older version of it. */
  readonly add: (item: T) => void
}

const NOTHING: readonly never[] = []
const idOf = ({ id }: Identified): string => id

/** What the backend lists page by page, behind what this page has made or seen finish; everything once. */
export function useOwnFirst<T extends Identified>(
  loadPage: (api: QichuanApi, cursor?: string) => Promise<Page<T>>,
  /** What to list until the first page has come. */
  known: readonly T[] = NOTHING,
): OwnFirst<T> {
  const api = useApi()
  const pages = usePages<T>(cursor => loadPage(api, cursor), [api], idOf)
  // Another backend knows nothing of what was made before.
  const [held, setHeld] = useState<{ api: QichuanApi; own: readonly T[] }>({ api, own: NOTHING })
  const own = held.api === api ? held.own : NOTHING

  const changeOwn = useCallback(
    (next: (own: readonly T[]) => readonly T[]) =>
      setHeld(now => ({ api, own: next(now.api === api ? now.own : NOTHING) })),
    [api],
  )
  const add = useCallback(
    (item: T) => changeOwn(own => [item, ...own.filter(({ id }) => id !== item.id)]),
    [changeOwn],
  )
  const replace = useCallback(
    (item: T) => {
      changeOwn(own => own.map(other => (other.id === item.id ? item : other)))
      pages.replace(item)
    },
    [changeOwn, pages.replace],
  )
  const remove = useCallback(
    (id: string) => {
      changeOwn(own => own.filter(item => item.id !== id))
      pages.remove(id)
    },
    [changeOwn, pages.remove],
  )
  const listed = pages.first.data ? pages.items : known
  const items = useMemo(() => {
    const ownIds = new Set(own.map(idOf))
    return [...own, ...listed.filter(({ id }) => !ownIds.has(id))]
  }, [own, listed])

  return { ...pages, items, add, replace, remove }
}
