/*
 * Pins down the numbers behind the cost chart: where the axis ends, how its labels read, how much
 * room they take, which days are dated and which day a pointer hits. The helpers turn bare costs
 * in microunits into days. At a height of 190 the base line is at 150 and the top at 22.
 */
import { expect, it } from 'vitest'
import { chartLayout, dayAt, formatAxisYuan, niceAxisMax } from './chartScale'

const days = (...costs: number[]) => costs.map(costMicrounits => ({ costMicrounits }))
const labels = (...costs: number[]) => chartLayout(days(...costs), 600, 190).grid.map(({ label }) => label)

it.each([
  [0, 1],
  [1_234_567, 2_000_000],
  [5_000_000, 5_000_000],
  [5_000_001, 10_000_000],
])('an axis for %d ends at %d', (most, axis) => expect(niceAxisMax(most)).toBe(axis))

it('writes as many decimals as the axis needs, and never cuts zeros before the point', () => {
  // 1_900_000 gets an axis of 2_000_000 and two decimals. 15_000 gets one of 20_000 and four
  // decimals, so 0.0200 is cut to 0.02.
  expect(labels(1_900_000)).toEqual(['2', '1', '0'])
  expect(labels(450_000)).toEqual(['0.5', '0.25', '0'])
  expect(labels(15_000)).toEqual(['0.02', '0.01', '0'])
  expect(labels(99_000_000)).toEqual(['100', '50', '0'])
  expect(labels(0, 0)).toEqual(['0', '0', '0'])
  expect(formatAxisYuan(100_000_000, 100_000_000)).toBe('100')
})

it('makes room for the wider label, and keeps a plot where there is hardly any room', () => {
  // The axis ends at 50_000, so the middle label is 0.025: four digits and a point make (4 × 0.62
  // + 0.42) × 11 = 31.9, rounded up to 32, plus 2.
  expect(chartLayout(days(45_000), 600, 190).labelRight).toBe(34)
  const { plotLeft, plotRight } = chartLayout(days(1, 2), 40, 190)
  expect(plotRight - plotLeft).toBe(40)
})

it('puts a single day in the middle and dates each day at most once', () => {
  const { points, plotLeft, plotRight, datedDays } = chartLayout(days(1_000_000), 600, 190)
  expect(points).toEqual([{ x: (plotLeft + plotRight) / 2, y: 22 }])
  expect(datedDays).toEqual([0])
  expect(chartLayout(days(1, 2), 600, 190).datedDays).toEqual([0, 1])
  // The last index is 29, whose quarters 7.25, 14.5 and 21.75 round to 7, 15 and 22.
  expect(chartLayout(days(...Array(30).keys()), 600, 190).datedDays).toEqual([0, 7, 15, 22, 29])
})

it('finds the day under a pointer, also beside the plot', () => {
  const layout = chartLayout(days(1, 2, 3), 600, 190)
  const middle = (layout.plotLeft + layout.plotRight) / 2
  expect([0, middle + 40, 599].map(x => dayAt(x, layout))).toEqual([0, 1, 2])
})
