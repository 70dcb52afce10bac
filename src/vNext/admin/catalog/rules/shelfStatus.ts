import type { AdminModel, ModelStatus } from '../../../core/api/types'
import { serverNow } from '../../../core/serverClock'
import type { ChipClass } from './supplyRisk'

/** Who changes the status of a model by itself, after checks that fail or succeed in a row. */
export const SENTINEL_SOURCE = 'model-watch'

export interface RelativeTimeKey {
  readonly key: string
  readonly vars?: { readonly n: number }
}

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/** How long ago something was, as a text key with its number. */
export function relativeTimeKey(iso: string, now = serverNow()): RelativeTimeKey {
  const elapsed = now - Date.parse(iso)
  if (Number.isNaN(elapsed)) return { key: '时间未知' }
  if (elapsed < MINUTE) return { key: '刚刚' }
  if (elapsed < HOUR) return { key: '{n} 分钟前', vars: { n: Math.floor(elapsed / MINUTE) } }
  if (elapsed < DAY) return { key: '{n} 小时前', vars: { n: Math.floor(elapsed / HOUR) } }
  return { key: '{n} 天前', vars: { n: Math.floor(elapsed / DAY) } }
}

/** Who took a model off for maintenance. `label` is a text key. */
export interface MaintenanceSource {
  readonly kind: 'sentinel' | 'manual'
  readonly label: string
  readonly ago: RelativeTimeKey
  readonly chip: ChipClass
  readonly title: string
  /** The title is what somebody wrote, not a text key. */
  readonly titleIsNote: boolean
}

const MAINTENANCE_SOURCES = {
  sentinel: {
    kind: 'sentinel',
    label: '哨兵自动',
    chip: 'qc-chip qc-chip-warn',
    title: '模型级哨兵按连红/连绿自动转维护与恢复；手点上线后下一轮仍连红会再转维护',
  },
  manual: {
    kind: 'manual',
    label: '人工',
    chip: 'qc-chip qc-chip-neutral',
    title: '由管理员在管理台改为维护中，哨兵不会自动恢复',
  },
} as const satisfies Record<MaintenanceSource['kind'], Partial<MaintenanceSource>>

type Maintained = Pick<AdminModel, 'status' | 'lastStatusChange'>

export function maintenanceSource(
  { status, lastStatusChange: change }: Maintained,
  now?: number,
): MaintenanceSource | null {
  if (status !== 'maintenance' || !change) return null
  const source = MAINTENANCE_SOURCES[change.source === SENTINEL_SOURCE ? 'sentinel' : 'manual']
  return {
    ...source,
    ago: relativeTimeKey(change.at, now),
    title: change.note || source.title,
    titleIsNote: Boolean(change.note),
  }
}

export interface ShelfStatusChip {
  readonly label: string
  readonly chip: ChipClass
}

const SHELF_STATUS_CHIPS = {
  available: null,
  degraded: { label: '波动', chip: 'qc-chip qc-chip-warn' },
  maintenance: { label: '维护中', chip: 'qc-chip qc-chip-warn' },
  offline: { label: '已下线', chip: 'qc-chip qc-chip-neutral' },
} as const satisfies Record<ModelStatus, ShelfStatusChip | null>

/** What to say of a model's place on the shelf where it is not simply there; null is a model no longer sold. */
export function shelfStatusChip(status: ModelStatus | null): ShelfStatusChip | null {
  return status === null
    ? { label: '已下架', chip: 'qc-chip qc-chip-neutral' }
    : (SHELF_STATUS_CHIPS[status] ?? null)
}
