import type { ModelSupply } from '../../../core/api/types'

/** The kit's chip in one of its tones, as a class: these chips carry a tooltip. */
export type ChipClass = `qc-chip qc-chip-${'danger' | 'warn' | 'neutral'}`

/** How near a model is to nobody serving it. `label` and `title` are text keys. */
export interface SupplyRisk {
  readonly kind: 'none' | 'single' | 'unknown'
  readonly label: string
  readonly chip: ChipClass
  readonly title: string
}

const SUPPLIER_RISKS = {
  none: {
    kind: 'none',
    label: '无可用供应商',
    chip: 'qc-chip qc-chip-danger',
    title: '没有启用的供应商来源，需处理供货配置',
  },
  single: {
    kind: 'single',
    label: '单供应商',
    chip: 'qc-chip qc-chip-warn',
    title: '只有一家供应商；同站多条渠道不能抵御整站故障',
  },
  unknown: {
    kind: 'unknown',
    label: '供应商数未知',
    chip: 'qc-chip qc-chip-neutral',
    title: '供应商归属尚未核实，不能把多条渠道当成独立备用',
  },
} as const satisfies Record<SupplyRisk['kind'], SupplyRisk>

const ROUTE_RISKS = {
  none: {
    kind: 'none',
    label: '无启用路由',
    chip: 'qc-chip qc-chip-danger',
    title: '网关上没有启用中的归属渠道，用户调用会失败',
  },
  single: {
    kind: 'single',
    label: '单路由',
    chip: 'qc-chip qc-chip-warn',
    title: '只剩 1 条启用路由，这条渠道一断该模型即不可用',
  },
  unknown: {
    kind: 'unknown',
    label: '路由数未知',
    chip: 'qc-chip qc-chip-neutral',
    title: '网关不可达或未同步，暂时数不出路由',
  },
} as const satisfies Record<SupplyRisk['kind'], SupplyRisk>

/** Suppliers tell more than routes, several of which may lead to the same one: routes count only without them. */
export function modelSupplyRisk(item: ModelSupply): SupplyRisk | null {
  const { enabledSupplierCount: suppliers, singleSupplier = false } = item
  const { enabledRouteCount: routes, singleRoute = false } = item
  return suppliers !== undefined || singleSupplier
    ? riskOf(SUPPLIER_RISKS, suppliers, singleSupplier || suppliers === 1)
    : riskOf(ROUTE_RISKS, routes, singleRoute)
}

function riskOf(
  risks: Readonly<Record<SupplyRisk['kind'], SupplyRisk>>,
  count: number | null | undefined,
  isSingle: boolean,
): SupplyRisk | null {
  if (count === 0) return risks.none
  if (isSingle) return risks.single
  return count === null ? risks.unknown : null
}
