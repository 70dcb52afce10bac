import { type KeyboardEvent, memo, type PointerEvent, useId, useState } from 'react'
import type { DailyUsage } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatMoney } from '../../shell/kit/format'
import { classes } from '../../shell/kit/ui'
import {
  type ChartLayout,
  type ChartPoint,
  chartLayout,
  dayAt,
  estimateLabelWidth,
  round1,
} from './chartScale'
import './dailyCostChart.css'
import { useElementSize } from './useElementSize'

const FIRST_WIDTH = 660
/** This near to an edge the tip no longer stands over the middle of its day, in pixels. */
const CHART_TIP_EDGE = 56

const STEPS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 }

interface DailyCostChartProps {
  /** Oldest first. */
  readonly points: readonly Pick<DailyUsage, 'date' | 'costMicrounits'>[]
  /** In pixels; the chart grows with its place. */
  readonly height?: number
}

/** What each day cost. A pointer or the arrow keys single out a day. */
export function DailyCostChart({ points: days, height: minHeight = 190 }: DailyCostChartProps) {
  const { t } = useI18n()
  const id = useId()
  const [measure, width, height] = useElementSize(FIRST_WIDTH, minHeight)
  const [inspected, setInspected] = useState<number | null>(null)

  const last = days.length - 1
  const latest = days[last]
  if (!latest) return null
  const layout = chartLayout(days, width, height)
  const shown = inspected === null ? null : Math.min(inspected, last)
  const day = shown === null ? undefined : days[shown]
  const point = shown === null ? undefined : layout.points[shown]

  const inspectAt = (event: PointerEvent<SVGElement>) => {
    const { left } = event.currentTarget.getBoundingClientRect()
    setInspected(dayAt(event.clientX - left, layout))
  }
  const onPointerDown = (event: PointerEvent<SVGElement>) => {
    // A finger hides its day and then leaves: what it chose stays until something else is touched.
    if (event.pointerType === 'touch') event.currentTarget.focus({ preventScroll: true })
    inspectAt(event)
  }
  const onPointerLeave = ({ pointerType }: PointerEvent) => {
    if (pointerType !== 'touch') setInspected(null)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    const step = STEPS[event.key]
    // With Alt or Command they go through the browser's history.
    if (step === undefined || event.altKey || event.metaKey || event.ctrlKey) return
    event.preventDefault()
    setInspected(Math.min(last, Math.max(0, (shown ?? last) + step)))
  }

  return (
    <div ref={measure} className="qc-chart" style={{ minHeight }}>
      <svg
        width={width}
        height={height}
        viewBox={`0 0 ${width} ${height}`}
        role="img"
        aria-label={t('近 {n} 日每日消耗趋势，最新一日 {amount}', {
          n: days.length,
          amount: formatMoney(latest.costMicrounits),
        })}
        aria-describedby={`${id}help`}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys go from day to day
        tabIndex={0}
        onPointerDown={onPointerDown}
        onPointerMove={inspectAt}
        onPointerLeave={onPointerLeave}
        onPointerCancel={() => setInspected(null)}
        onBlur={() => setInspected(null)}
        onKeyDown={onKeyDown}
      >
        <defs>
          <linearGradient id={`${id}fall`} x2="0" y2="1">
            <stop stopColor="var(--brand)" stopOpacity={0.16} />
            <stop offset="1" stopColor="var(--brand)" stopOpacity={0.02} />
          </linearGradient>
        </defs>
        <ChartGrid layout={layout} />
        <ChartDates layout={layout} days={days} />
        {point && <path className="qc-chart-cursor" d={`M${point.x} ${layout.top}V${layout.base}`} />}
        <CostLine layout={layout} fill={`url(#${id}fall)`} />
        {!point && <LatestCost layout={layout}>{formatMoney(latest.costMicrounits)}</LatestCost>}
        {point && <circle className="qc-chart-dot" cx={point.x} cy={point.y} r={4} />}
      </svg>
      {day && point && (
        <div className={tipClass(point, width)} style={{ left: point.x, top: point.y }} aria-hidden="true">
          <span className="date">{monthDay(day.date)}</span> <b>{formatMoney(day.costMicrounits)}</b>
        </div>
      )}
      <p id={`${id}help`} className="qc-sr">
        {t('用左右方向键逐日查看消耗')}
      </p>
      <p className="qc-sr" aria-live="polite">
        {day && t('{date} 消耗 {amount}', { date: day.date, amount: formatMoney(day.costMicrounits) })}
      </p>
      <SpokenDays days={days} />
    </div>
  )
}

/** The single days for screen readers on phones, which have no arrow keys. */
const SpokenDays = memo(function SpokenDays({ days }: Pick<ChartDatesProps, 'days'>) {
  const { t } = useI18n()
  return (
    <div className="qc-sr">
      <table aria-label={t('消耗趋势')}>
        <tbody>
          {days.map(({ date, costMicrounits }) => (
            <tr key={date}>
              <th scope="row">{date}</th>
              <td>{formatMoney(costMicrounits)}</td>
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
})

const monthDay = (date: string): string => date.slice('YYYY-'.length)

const tipClass = ({ x }: ChartPoint, width: number): string =>
  classes('qc-chart-tip', x < CHART_TIP_EDGE ? 'is-start' : x > width - CHART_TIP_EDGE && 'is-end')

function ChartGrid({ layout: { grid, gridLeft, gridRight, labelRight } }: { layout: ChartLayout }) {
  return (
    <>
      {grid.map(({ y }) => (
        <path key={y} className="qc-chart-grid" d={`M${gridLeft} ${y}H${gridRight}`} />
      ))}
      {grid.map(({ y, label }) => (
        <text key={y} x={labelRight} y={y + 3} textAnchor="end">
          {label}
        </text>
      ))}
    </>
  )
}

interface ChartDatesProps {
  readonly layout: ChartLayout
  readonly days: DailyCostChartProps['points']
}

function ChartDates({ layout: { datedDays, points, base }, days }: ChartDatesProps) {
  return datedDays.map(day => (
    <text key={day} x={points[day]?.x} y={base + 26} textAnchor="middle">
      {monthDay(days[day]?.date ?? '')}
    </text>
  ))
}

function CostLine({ layout: { points, base }, fill }: { layout: ChartLayout; fill: string }) {
  const line = `M${points.map(({ x, y }) => `${x} ${y}`).join('L')}`
  const [first, last] = [points[0], points.at(-1)]
  return (
    <>
      <path d={`${line}L${last?.x} ${base}L${first?.x} ${base}Z`} fill={fill} />
      <path className="qc-chart-line" d={line} />
      <circle className="qc-chart-now" cx={last?.x} cy={last?.y} r={4.5} />
    </>
  )
}

function LatestCost({ layout: { points, plotRight }, children }: { layout: ChartLayout; children: string }) {
  const last = points.at(-1)
  if (!last) return null
  const right = Math.min(last.x, plotRight - 4)
  // Above every day that it covers, so that the line never runs through it.
  const left = right - estimateLabelWidth(children) - 6
  const highest = Math.min(...points.filter(({ x }) => x >= left).map(({ y }) => y))
  const y = Math.max(12, round1(Math.min(last.y - 14, highest - 8)))
  return (
    <>
      {/* Over a peak it would be taken for the cost of that day. */}
      {last.y - y > 20 && <path className="qc-chart-cursor" d={`M${last.x} ${y + 5}V${last.y}`} />}
      <text className="is-latest" x={last.x} y={y} textAnchor="end">
        {children}
      </text>
    </>
  )
}
