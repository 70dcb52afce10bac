import { expect, it } from 'vitest'
import { tomorrowLocalDate } from './localDate'

it('offers the next day first, also where a day has 25 hours', () => {
  expect(tomorrowLocalDate(Date.parse('1991-09-15T00:30:00+09:00'))).toBe('1991-09-16')
})
