import type { ModelHealthStatus } from '../../../core/api/types'
import type { ChipTone } from '../../../shell/kit/ui'

/** How far back the figures reach. Labels are text keys. */
export const HEALTH_WINDOWS = [
  { minutes: 15, label: '15 分钟' },
  { minutes: 60, label: '1 小时' },
  { minutes: 360, label: '6 小时' },
  { minutes: 1440, label: '24 小时' },
] as const

export const FIRST_WINDOW = 60

export const HEALTH_POLL_MS = 30_000

/** In minutes. */
export const AUTO_CHECK_INTERVALS: readonly number[] = [3, 5, 10, 30, 60]

export interface ToneLabel {
  /** A text key. */
  readonly label: string
  readonly tone: Exclude<ChipTone, 'accent'>
}

export const HEALTH_STATUS_CHIPS = {
  healthy: { label: '正常', tone: 'ok' },
  unstable: { label: '不稳定', tone: 'warn' },
  failing: { label: '故障', tone: 'danger' },
  idle: { label: '静默', tone: 'neutral' },
} as const satisfies Record<ModelHealthStatus, ToneLabel>

/** A status that is new to the console shows as the backend calls it. */
export const healthStatusChip = (status: string): ToneLabel =>
  Object.hasOwn(HEALTH_STATUS_CHIPS, status)
    ? HEALTH_STATUS_CHIPS[status as ModelHealthStatus]
    : { label: status, tone: 'neutral' }
