import type { AdminUsageQuery, BillingAudit } from '../../../core/api/types'
import type { ChipTone } from '../../../shell/kit/ui'

export type UsageStatusFilter = NonNullable<AdminUsageQuery['status']>
export type UsageSourceFilter = NonNullable<AdminUsageQuery['source']>

export const ADMIN_USAGE_STATUS_FILTERS = [
  { value: '', label: '全部状态' },
  { value: 'succeeded', label: '成功' },
  { value: 'failed', label: '失败' },
  { value: 'cancelled', label: '已取消' },
] as const satisfies readonly { value: UsageStatusFilter; label: string }[]

export const ADMIN_USAGE_SOURCE_FILTERS = [
  { value: '', label: '全部来源' },
  { value: 'app', label: 'App' },
  { value: 'api', label: 'API' },
  { value: 'internal', label: '内部' },
] as const satisfies readonly { value: UsageSourceFilter; label: string }[]

/** Others show as the backend calls them, here and in the last table. */
export const ADMIN_USAGE_STATUS_CHIPS: Lookup<{ readonly label: string; readonly tone: ChipTone }> = {
  succeeded: { label: '成功', tone: 'neutral' },
  failed: { label: '失败', tone: 'danger' },
  cancelled: { label: '已取消', tone: 'warn' },
}

/** How the numbers came about that a supplier is paid by. */
export const AUDIT_USAGE_SOURCE_LABELS = {
  reported: '上游已报告',
  partial: '仅部分上报',
  estimated: '估算',
  unknown: '未知',
} as const satisfies Record<NonNullable<BillingAudit['usage']['source']>, string>

export const USAGE_AUDIT_WARNINGS: Lookup<string> = {
  ACTUAL_COST_UNKNOWN: '供应商实际扣费尚未核实',
  CACHE_WRITE_1H_UNPRICED: '1小时缓存采购价未登记，采购成本未知',
  USAGE_NOT_FULLY_REPORTED: '供应商未完整报告用量，存在估算',
  AUDIO_COST_UNIT_UNVERIFIED: '音频采购计费单位尚未核实',
  CONFIGURED_COST_ESTIMATE: '采购成本按配置价格估算',
  UPSTREAM_REQUEST_ID_MISSING: '缺少上游请求编号',
  MULTIPLE_UPSTREAM_ATTEMPTS: '本单发生多次上游请求',
  SETTLEMENT_USAGE_DIFFERS_FROM_UPSTREAM: '结算用量与上游报告不同，请核对分桶',
  CACHE_WRITE_1H_NOT_REQUESTED: '请求未选择1小时，却收到1小时缓存用量；用户按默认档计费',
  CACHE_WRITE_DURATION_UNKNOWN: '存在缓存写入，但上游未说明保存5分钟还是1小时',
  UPSTREAM_ATTEMPT_COST_INCOMPLETE: '前次尝试费用待核，总采购成本未知',
  ROUTE_COST_NOT_CONFIGURED: '当前实际线路尚未配置采购价，成本保持未知，不沿用主线估价',
}

type Lookup<T> = Readonly<Partial<Record<string, T>>>
