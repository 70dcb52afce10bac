import { type DependencyList, useCallback, useMemo, useRef, useState } from 'react'
import type { Page } from '../../../core/api/types'
import { type ApiError, toApiError } from '../../../core/errors'
import { type AsyncResourceState, useAsyncResource } from './useAsyncResource'
import { useDependencies } from './useDependencies'
import { useKeptPages } from './useKeptPages'
import { useLatest } from './useLatest'

/** Several pages in one. */
interface LongPage<T> extends Page<T> {
  readonly pageCount?: number
}

/** The first page as either loading hook gives it. */
interface FirstPage<T> {
  readonly status: 'loading' | 'ready' | 'error'
  readonly data?: LongPage<T> | undefined
  readonly stale?: boolean
  readonly refreshing?: boolean
}

/** What stands below the rows. */
export type ListFoot =
  /** The first page is not there, or belongs to an older filter. */
  | { readonly phase: 'unknown' }
  /** There is more. `isWaiting`: not before the old copy of the first page has been renewed. */
  | { readonly phase: 'more'; readonly isWaiting: boolean }
  | { readonly phase: 'loading' }
  | { readonly phase: 'failed'; readonly error: ApiError }
  | { readonly phase: 'end' }

export interface PagedList<T> {
  readonly items: readonly T[]
  /** The same list until one of them changes. */
  readonly filters: DependencyList
  readonly foot: ListFoot
  /** How many rows the further pages brought. */
  readonly furtherCount: number
  /** Of all that is shown, the first one included. */
  readonly pageCount: number
  /** Loads the next page, or tries it again. */
  readonly loadMore: () => void
  /** Back to the first page alone; a further page on its way is dropped. */
  readonly reset: () => void
  /** Shows another version of a row until the next first page brings the backend's own. */
  readonly replace: (item: T) => void
  /** Takes a row out of sight. */
  readonly remove: (id: string) => void
}

export interface PagedListOptions<T> {
  readonly first: FirstPage<T>
  /** Asks for the page behind a cursor, with the filters of the first one. */
  readonly loadPage: (cursor: string) => Promise<Page<T>>
  readonly idOf: (item: T) => string
  /** A change of any of them drops the further pages, also those on their way. */
  readonly filters?: DependencyList
  /** When they are dropped besides: never, with each new first page, or as soon as one is being loaded. */
  readonly resetOn?: 'filters' | 'arrival' | 'load' | undefined
  /**
   * The list's own name on its page. With it, as many further pages are loaded again when the user comes "back"
   * or loads the page again.
   */
  readonly keep?: string | undefined
}

interface Further<T> {
  readonly items: readonly T[]
  readonly pageCount: number
  /** Undefined until a further page has been loaded: the first page's cursor counts. */
  readonly cursor?: string | null
  readonly isLoading: boolean
  readonly error: ApiError | null
  /** Rows changed here; null for removed ones. `over` is the first page that a change was made on. */
  readonly changes: ReadonlyMap<string, { readonly item: T | null; readonly over: unknown }>
}

const NOTHING: Further<never> = { items: [], pageCount: 0, isLoading: false, error: null, changes: new Map() }

/** A list that the backend hands out page by page: the first page's rows, and those of the pages after it. */
export function usePagedList<T>({
  first,
  loadPage,
  idOf,
  filters = [],
  resetOn = 'filters',
  keep,
}: PagedListOptions<T>): PagedList<T> {
  const filter = useDependencies(filters)
  const run = useDependencies([
    filter,
    // A long one brings the further pages with it.
    (resetOn !== 'filters' || first.data?.pageCount) && first.data,
    resetOn === 'load' && first.status,
  ])
  // What belongs to an older run does not count any more, without an effect that would have to clear it.
  const [held, setHeld] = useState<{ run: unknown; further: Further<T> }>({ run, further: NOTHING })
  const further: Further<T> = held.run === run ? held.further : NOTHING
  const cursor = further.cursor ?? (first.status === 'ready' ? first.data?.nextCursor : undefined)
  const nextCursor = further.cursor === null ? null : cursor

  const latest = useLatest({ run, nextCursor, loadPage, idOf, firstPage: first.data })
  // One answer is awaited at a time; it counts only while this is its token.
  const awaited = useRef<{ readonly run: unknown } | null>(null)

  const change = useCallback(
    (next: (further: Further<T>) => Further<T>) => {
      setHeld(now => {
        const { run } = latest.current
        return { run, further: next(now.run === run ? now.further : NOTHING) }
      })
    },
    [latest],
  )

  const loadMore = useCallback(async () => {
    const { run, nextCursor, loadPage } = latest.current
    if (!nextCursor || awaited.current?.run === run) return
    const token = { run }
    awaited.current = token
    const settle = (next: (further: Further<T>) => Further<T>) => {
      if (awaited.current !== token) return
      awaited.current = null
      if (latest.current.run === run) change(next)
    }
    change(now => ({ ...now, isLoading: true, error: null }))
    try {
      const page = await loadPage(nextCursor)
      settle(now => ({
        ...now,
        items: [...now.items, ...page.items],
        pageCount: now.pageCount + 1,
        cursor: page.nextCursor,
        isLoading: false,
      }))
    } catch (error) {
      settle(now => ({ ...now, isLoading: false, error: toApiError(error) }))
    }
  }, [latest, change])

  const foot = footOf(first, further, nextCursor)
  const pageCount = (first.data?.pageCount ?? 1) + further.pageCount
  const forgetPages = useKeptPages(keep, { filter, foot, pageCount: pageCount - 1, loadMore })

  const reset = useCallback(() => {
    awaited.current = null
    forgetPages()
    change(() => NOTHING)
  }, [change, forgetPages])

  const setRow = useCallback(
    (id: string, item: T | null) => {
      const over = latest.current.firstPage
      change(now => ({ ...now, changes: new Map(now.changes).set(id, { item, over }) }))
    },
    [latest, change],
  )
  const replace = useCallback((item: T) => setRow(latest.current.idOf(item), item), [latest, setRow])
  const remove = useCallback((id: string) => setRow(id, null), [setRow])

  const firstPage = first.data
  const items = useMemo(
    () => joinPages(firstPage, further, latest.current.idOf),
    [firstPage, further, latest],
  )
  return {
    items,
    filters: filter,
    foot,
    furtherCount: further.items.length,
    pageCount,
    loadMore,
    reset,
    replace,
    remove,
  }
}

export interface LoadedPages<T> extends PagedList<T> {
  readonly first: AsyncResourceState<Page<T>>
}

/** The usual paged list: one loader for all pages, anew with every change of a filter. */
export function usePages<T>(
  load: (cursor?: string) => Promise<Page<T>>,
  filters: DependencyList,
  idOf: (item: T) => string,
  options: PagedListOptions<T>['resetOn'] | Pick<PagedListOptions<T>, 'resetOn' | 'keep'> = {},
): LoadedPages<T> {
  const { resetOn, keep } = typeof options === 'string' ? { resetOn: options } : options
  const first: AsyncResourceState<Page<T>> = useAsyncResource(() => load(), filters, {
    keepDataOnError: true,
    readAgain: () => loadTogether(load, list.pageCount),
  })
  const list: PagedList<T> = usePagedList({ first, loadPage: load, idOf, filters, resetOn, keep })
  return { ...list, first }
}

/** As many pages as are shown, in one: nobody's place in the list is lost, and no row falls between two pages. */
export async function loadTogether<Loaded extends Page<unknown>>(
  load: (cursor?: string) => Promise<Loaded>,
  pageCount: number,
): Promise<Loaded & { readonly pageCount?: number }> {
  let page = await load()
  let count = 1
  for (; count < pageCount && page.nextCursor; count += 1) {
    const { items, nextCursor } = await load(page.nextCursor)
    page = { ...page, items: [...page.items, ...items], nextCursor }
  }
  return count > 1 ? { ...page, pageCount: count } : page
}

function joinPages<T>(
  firstPage: Page<T> | undefined,
  { items, changes }: Further<T>,
  idOf: (item: T) => string,
): readonly T[] {
  if (!firstPage) return []
  const isPlain = items.length === 0 && changes.size === 0
  // A row that comes twice would stay in sight when the list changes.
  if (isPlain && new Set(firstPage.items.map(idOf)).size === firstPage.items.length) return firstPage.items
  const seen = new Set<string>()
  const shown = (item: T, isFirstPage: boolean): readonly T[] => {
    const id = idOf(item)
    // A row that moved on while the pages were loaded stands on two of them.
    if (seen.has(id)) return []
    seen.add(id)
    const change = changes.get(id)
    if (!change || (isFirstPage && change.over !== firstPage)) return [item]
    return change.item === null ? [] : [change.item]
  }
  return [...firstPage.items.flatMap(item => shown(item, true)), ...items.flatMap(item => shown(item, false))]
}

function footOf<T>(
  first: FirstPage<T>,
  { isLoading, error }: Further<T>,
  nextCursor: string | null | undefined,
): ListFoot {
  if (first.status !== 'ready') return { phase: 'unknown' }
  if (isLoading) return { phase: 'loading' }
  if (error) return { phase: 'failed', error }
  if (!nextCursor) return { phase: 'end' }
  return { phase: 'more', isWaiting: first.stale === true && first.refreshing === true }
}
