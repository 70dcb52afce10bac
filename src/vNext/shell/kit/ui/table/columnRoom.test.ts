import { expect, it } from 'vitest'
import { makeRoom } from './columnRoom'

it.each([
  ['nothing is missing', [100, 60], [80, 60], [100, 60]],
  ['the column with the most to spare gives', [100, 90, 60], [40, 80, 75], [85, 90, 75]],
  ['the next one gives the rest', [100, 90, 60], [60, 80, 105], [60, 85, 105]],
  ['the table grows when none can give more', [100, 60], [90, 90], [90, 90]],
])('%s', (_, widths, needs, expected) => {
  expect(makeRoom(widths, needs)).toEqual(expected)
})
