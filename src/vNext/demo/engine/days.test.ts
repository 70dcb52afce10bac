import { expect, test } from 'vitest'
import { addBusinessDays, businessDay } from './days'

test('a business day runs from 16:00 to 16:00 UTC', () => {
  expect(businessDay(Date.parse('2026-02-28T15:59:59Z'))).toBe('2026-02-28')
  expect(businessDay(Date.parse('2026-02-28T16:00:00Z'))).toBe('2026-03-01')
  expect(addBusinessDays('2026-03-01', -1)).toBe('2026-02-28')
  expect(addBusinessDays('2026-12-31', 1)).toBe('2027-01-01')
})
