import type { Page, PageQuery } from '../../core/api/types'

interface Dated {
  readonly id: string
  readonly createdAt: string
}

export const EMPTY_PAGE: Page<never> = { items: [], nextCursor: null }

/** Order of two texts by their code units. */
export const compareText = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

export function newestFirst<T extends { readonly createdAt: string }>(list: readonly T[]): T[] {
  return [...list].sort((a, b) => compareText(b.createdAt, a.createdAt))
}

/** Newest first; records of the same moment by id, so that the order is fixed. */
export const compareNewestFirst = (a: Dated, b: Dated) =>
  compareText(b.createdAt, a.createdAt) || compareText(b.id, a.id)

export function pageByOffset<T>(list: readonly T[], query: PageQuery | undefined, defaultSize = 6): Page<T> {
  const start = Math.max(0, Number.parseInt(query?.cursor ?? '', 10) || 0)
  const end = start + (query?.limit ?? defaultSize)
  return { items: list.slice(start, end), nextCursor: end < list.length ? String(end) : null }
}

/** Pages that stay true while new records arrive: the cursor holds the time and id of the last one shown. */
export function pageByCreatedAt<T extends Dated>(
  list: readonly T[],
  query: PageQuery | undefined,
  defaultSize = 20,
): Page<T> {
  const sorted = [...list].sort(compareNewestFirst)
  const rest = query?.cursor ? sorted.filter(isAfter(query.cursor)) : sorted
  const items = rest.slice(0, query?.limit ?? defaultSize)
  const last = items.at(-1)
  return { items, nextCursor: last && rest.length > items.length ? `${last.createdAt}|${last.id}` : null }
}

function isAfter(cursor: string): (item: Dated) => boolean {
  const [createdAt = ''] = cursor.split('|', 1)
  const position = { createdAt, id: cursor.slice(createdAt.length + 1) }
  return item => compareNewestFirst(item, position) > 0
}

/** Pages whose cursor is the id of the last record shown; an unknown id starts from the front. */
export function pageById<T extends { readonly id: string }>(
  list: readonly T[],
  query: PageQuery | undefined,
): Page<T> {
  const start = query?.cursor ? list.findIndex(item => item.id === query.cursor) + 1 : 0
  const end = start + Math.min(100, Math.max(1, query?.limit ?? 30))
  const items = list.slice(start, end)
  return { items, nextCursor: end < list.length ? (items.at(-1)?.id ?? null) : null }
}

export interface CardPosition extends Dated {
  readonly sortOrder: number
}

export const compareCardsForPaging = (a: CardPosition, b: CardPosition) =>
  a.sortOrder - b.sortOrder || compareNewestFirst(a, b)

export const cardCursor = (card: CardPosition) => `${card.sortOrder}|${card.createdAt}|${card.id}`

/** The position that a card cursor names; null when it is malformed. An id may hold "|" itself. */
export function parseCardCursor(text: string): CardPosition | null {
  const [sortOrder = '', createdAt, ...idParts] = text.split('|')
  const id = idParts.join('|')
  return /^-?\d+$/.test(sortOrder) && createdAt && id ? { sortOrder: Number(sortOrder), createdAt, id } : null
}
