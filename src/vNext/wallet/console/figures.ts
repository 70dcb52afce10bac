import type { ModelUsage } from '../../core/api/types'

export const DASHBOARD_DAY_RANGES = [7, 30, 90] as const
export type DashboardDays = (typeof DASHBOARD_DAY_RANGES)[number]

export const sumOf = <Name extends string>(rows: readonly Record<Name, number>[], name: Name): number =>
  rows.reduce((sum, row) => sum + row[name], 0)

export const averageCost = (totalMicrounits: number, dayCount: number): number =>
  Math.round(totalMicrounits / Math.max(1, dayCount))

/** Each model counts as often as it was asked; null where none says how long it took. */
export function averageDurationMs(models: readonly ModelUsage[] | undefined): number | null {
  const timed = (models ?? []).flatMap(({ requests, avgDurationMs }) =>
    avgDurationMs !== null && requests > 0 ? [{ requests, totalMs: avgDurationMs * requests }] : [],
  )
  return timed.length > 0 ? sumOf(timed, 'totalMs') / sumOf(timed, 'requests') : null
}
