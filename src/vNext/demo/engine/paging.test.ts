import { expect, test } from 'vitest'
import type { Page, PageQuery } from '../../core/api/types'
import {
  cardCursor,
  compareCardsForPaging,
  pageByCreatedAt,
  pageById,
  pageByOffset,
  parseCardCursor,
} from './paging'

function readAll<T>(page: (query: PageQuery) => Page<T>, limit?: number): T[][] {
  const pages: T[][] = []
  let cursor: string | undefined
  do {
    const { items, nextCursor } = page({ cursor, limit })
    pages.push(items)
    cursor = nextCursor ?? undefined
  } while (cursor && pages.length < 20)
  return pages
}

test.each([
  ['the last, short page', { cursor: '12', limit: 5 }, [12, 13, 14], null],
  ['a cursor without digits', { cursor: 'x', limit: 2 }, [0, 1], '2'],
  ['a negative cursor', { cursor: '-3', limit: 2 }, [0, 1], '2'],
  ['the default size', undefined, [0, 1, 2, 3], '4'],
])('pages by offset: %s', (_name, query, items, nextCursor) => {
  const list = Array.from({ length: 15 }, (_, index) => index)
  expect(pageByOffset(list, query, 4)).toEqual({ items, nextCursor })
})

test('pages by time run through records of the same moment without skipping or repeating any', () => {
  const list = ['b', 'd', 'a|x', 'c', 'e'].map(id => ({ id, createdAt: id === 'e' ? '2026-02' : '2026-01' }))
  const pages = readAll(query => pageByCreatedAt(list, query), 2)
  expect(pages.map(page => page.map(({ id }) => id))).toEqual([['e', 'd'], ['c', 'b'], ['a|x']])
})

test('pages by id start after the id, from the front for an unknown one, and hold at least one record', () => {
  const list = ['a', 'b', 'c'].map(id => ({ id }))
  expect(readAll(query => pageById(list, query), 0).flat()).toEqual(list)
  expect(pageById(list, { cursor: 'gone', limit: 2 })).toEqual({ items: list.slice(0, 2), nextCursor: 'b' })
})

test('a card cursor keeps the position, whatever the id holds', () => {
  const card = { sortOrder: -5, createdAt: '2026-01', id: 'a|b|c' }
  expect(parseCardCursor(cardCursor(card))).toEqual(card)
  expect(compareCardsForPaging(card, { ...card, id: 'a|b|d' })).toBeGreaterThan(0)
  expect(['1.5|2026|a', '1||a', '1|2026|', '', 'x|2026|a'].map(parseCardCursor)).toEqual(Array(5).fill(null))
})
