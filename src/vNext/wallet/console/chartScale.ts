import type { DailyUsage } from '../../core/api/types'
import { dropTrailingZeros, fixed, MICROUNITS_PER_YUAN } from '../../shell/kit/format'

/** In pixels, like all lengths here; the stylesheet says the same. */
export const CHART_FONT_SIZE = 11

const TOP = 22
const BELOW_BASE = 40
const DIGIT_WIDTH = 0.62
const POINT_WIDTH = 0.42

export interface ChartPoint {
  readonly x: number
  readonly y: number
}

/** Where everything in the chart stands. */
export interface ChartLayout {
  /** From the top line down, each with the value that it stands for. */
  readonly grid: readonly { readonly y: number; readonly label: string }[]
  readonly top: number
  readonly base: number
  readonly labelRight: number
  readonly gridLeft: number
  readonly gridRight: number
  readonly plotLeft: number
  readonly plotRight: number
  /** One for each day. */
  readonly points: readonly ChartPoint[]
  /** The days whose dates are written below. */
  readonly datedDays: readonly number[]
}

type DailyCost = Pick<DailyUsage, 'costMicrounits'>

export function chartLayout(days: readonly DailyCost[], width: number, height: number): ChartLayout {
  const base = height - BELOW_BASE
  const axis = niceAxisMax(Math.max(...days.map(({ costMicrounits }) => costMicrounits)))
  const [topLabel, midLabel] = [formatAxisYuan(axis, axis), formatAxisYuan(axis / 2, axis)]
  const labelWidth = Math.max(estimateLabelWidth(topLabel), estimateLabelWidth(midLabel))

  const labelRight = Math.max(28, Math.ceil(labelWidth) + 2)
  const gridLeft = labelRight + 8
  const plotLeft = gridLeft + 10
  const plotRight = Math.max(plotLeft + 40, width - 28)
  const last = days.length - 1
  const xOf = (day: number) =>
    last === 0 ? (plotLeft + plotRight) / 2 : plotLeft + (day * (plotRight - plotLeft)) / last

  return {
    grid: [
      { y: TOP, label: topLabel },
      { y: Math.round((TOP + base) / 2), label: midLabel },
      { y: base, label: '0' },
    ],
    top: TOP,
    base,
    labelRight,
    gridLeft,
    gridRight: Math.max(gridLeft + 40, width - 12),
    plotLeft,
    plotRight,
    points: days.map(({ costMicrounits }, day) => ({
      x: round1(xOf(day)),
      y: round1(base - (costMicrounits / axis) * (base - TOP)),
    })),
    datedDays: [...new Set([0, 0.25, 0.5, 0.75, 1].map(part => Math.round(last * part)))],
  }
}

/** The day under a pointer at `x`. */
export function dayAt(x: number, { plotLeft, plotRight, points }: ChartLayout): number {
  const last = points.length - 1
  const day = Math.round(((x - plotLeft) / (plotRight - plotLeft)) * last)
  return Math.min(last, Math.max(0, day))
}

/** The next 1, 2 or 5 with zeros behind it. */
export function niceAxisMax(maxMicrounits: number): number {
  if (maxMicrounits <= 0) return 1
  const power = 10 ** Math.floor(Math.log10(maxMicrounits))
  const step = [1, 2, 5].find(step => maxMicrounits <= step * power) ?? 10
  return step * power
}

/** As many decimals as the height of the axis calls for. */
export function formatAxisYuan(microunits: number, axisMaxMicrounits: number): string {
  const decimals = axisMaxMicrounits >= 1_000_000 ? 2 : axisMaxMicrounits >= 100_000 ? 3 : 4
  return dropTrailingZeros(fixed(microunits / MICROUNITS_PER_YUAN, decimals))
}

export function estimateLabelWidth(text: string): number {
  const pointCount = text.split('.').length - 1
  return ((text.length - pointCount) * DIGIT_WIDTH + pointCount * POINT_WIDTH) * CHART_FONT_SIZE
}

export const round1 = (length: number): number => Math.round(length * 10) / 10
