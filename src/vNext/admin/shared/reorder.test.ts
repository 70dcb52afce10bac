import { expect, it } from 'vitest'
import { applySubsetOrder, moveItem, parseStoredOrder } from './reorder'

it.each([
  ['["c","a","b"]', ['c', 'a', 'b']],
  [null, null],
  ['', null],
  ['not json', null],
  ['{"length":3}', null],
  // Written before an item was added, with one twice, with one that is gone, with one that is no text.
  ['["a","b"]', null],
  ['["a","b","b"]', null],
  ['["a","b","x"]', null],
  ['["a","b",3]', null],
])('reads the stored order %s as %o', (stored, order) => {
  expect(parseStoredOrder(stored, ['a', 'b', 'c'])).toEqual(order)
})

it.each([
  [0, 3, 'BCA'],
  [2, 0, 'CAB'],
  [0, 2, 'BAC'],
  [1, 1, 'ABC'],
  [1, 2, 'ABC'],
  [3, 0, 'ABC'],
  [-1, 0, 'ABC'],
])('moves the element at %i before place %i: %s', (from, to, moved) => {
  expect(moveItem([...'ABC'], from, to).join('')).toBe(moved)
})

it('leaves what is not shown in its place while the rest changes order', () => {
  expect(applySubsetOrder([...'ABCDE'], [...'ACE'], [...'EAC']).join('')).toBe('EBADC')
})
