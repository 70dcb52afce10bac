import { expect, it } from 'vitest'
import { currentLuckCycle, elementShares } from './fourPillars'

const luckCycles = [6, 16, 26, 36].map(startAge => ({ ganZhi: '甲子', startAge }))

it.each([
  ['1998-05-04 08:30', 2026, 2],
  ['2000-01-01 00:00', 2026, 2],
  ['2001-01-01 00:00', 2026, 2],
  ['2002-01-01 00:00', 2026, 1],
  ['2024-01-01 00:00', 2026, -1],
  ['生于春天', 2026, -1],
  ['', 2026, -1],
])('finds the luck cycle of %j in %d', (solarText, year, index) => {
  expect(currentLuckCycle({ solarText, luckCycles, currentYear: { year, ganZhi: '丙午' } })).toBe(index)
})

it('measures the elements against the strongest one', () => {
  expect(elementShares({ 木: 2, 火: 4, 气: 0 })).toMatchObject([
    { styleKey: 'wood', percent: 50 },
    { styleKey: 'fire', percent: 100 },
    { styleKey: 'earth', percent: 0 },
  ])
  expect(elementShares({ 木: 0 })).toMatchObject([{ percent: 0 }])
})
