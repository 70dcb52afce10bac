import type {
  SupplierComparison,
  SupplierComparisonInput,
  SupplierComparisonRow,
  SupplierModelMapping,
  SupplierPrice,
  SupplierPriceSnapshot,
  SupplierPrices,
  SupplierSite,
  SupplierUsage,
  TokenPrices,
} from '../../../core/api/types'
import { HOUR_MS } from '../../engine/days'
import { notFoundError } from '../../engine/errors'
import { ceilDivMicros, priceOverflowError } from '../../shared/prices'
import type { DemoState } from '../../state/types'
import { landedCostMicros, requiredSafeInt, supplierInputError } from './amounts'
import { activeRows, baseTokenPrices, finalTokenPrices, mapTokenPrices, TOKEN_DIMENSIONS } from './priceRows'
import { defaultTopupPlan, isTopupPlanActive, requireSite } from './records'

const TOKEN_COUNTS = {
  input: 'inputTokens',
  output: 'outputTokens',
  cacheRead: 'cacheReadTokens',
  cacheWrite: 'cacheWriteTokens',
} as const satisfies Record<keyof TokenPrices, keyof SupplierUsage>

function checkedUsage(usage: SupplierUsage): SupplierUsage {
  const count = (field: Exclude<keyof SupplierUsage, 'units'>) => requiredSafeInt(usage[field], field)
  return {
    inputTokens: count('inputTokens'),
    outputTokens: count('outputTokens'),
    cacheReadTokens: count('cacheReadTokens'),
    cacheWriteTokens: count('cacheWriteTokens'),
    ...(usage.units && {
      units: usage.units.map(unit => {
        const unitType = unit.unitType?.trim()
        if (!unitType) throw supplierInputError('unitType 不能为空')
        return { unitType, count: requiredSafeInt(unit.count, `units.${unitType}`) }
      }),
    }),
  }
}

function unitPrices(rows: readonly SupplierPrice[], field: 'perUnitMicrounits' | 'basePerUnitMicrounits') {
  return Object.fromEntries(
    rows.flatMap(row => {
      const price = row[field]
      return row.perUnitType !== null && price !== null ? [[row.perUnitType, price] as const] : []
    }),
  )
}

const unitPriceOf = ({ perUnit }: SupplierPrices, unitType: string): number | null =>
  Object.hasOwn(perUnit, unitType) ? (perUnit[unitType] ?? null) : null

/** What the usage costs in yuan; every price that it needs is known. Each part is rounded up by itself. */
function scenarioTotal(usage: SupplierUsage, prices: SupplierPrices): number {
  const tokens = TOKEN_DIMENSIONS.map(dimension =>
    ceilDivMicros({ price: prices[dimension] ?? 0, count: usage[TOKEN_COUNTS[dimension]] }, 1_000_000n),
  )
  const units = (usage.units ?? []).map(({ unitType, count }) =>
    ceilDivMicros({ price: unitPriceOf(prices, unitType) ?? 0, count }, 1n),
  )
  const total = [...tokens, ...units].reduce((sum, part) => sum + part, 0)
  if (total > Number.MAX_SAFE_INTEGER) throw priceOverflowError()
  return total
}

/** One price group of a site, as the comparison looks at it. */
interface Offer {
  site: SupplierSite
  snapshot: SupplierPriceSnapshot
  mapping: SupplierModelMapping
  groupId: string
  rows: readonly SupplierPrice[]
  /** The row that has the token prices, if one has. */
  primary: SupplierPrice
}

const hasTokenPrice = (row: SupplierPrice) =>
  row.inputMicrounitsPerMillionTokens !== null ||
  row.outputMicrounitsPerMillionTokens !== null ||
  row.modelRatioMicros !== null

function findOffers(state: DemoState, { canonicalModelId, siteIds }: SupplierComparisonInput): Offer[] {
  return state.supplierModelMappings.flatMap(mapping => {
    const { siteId, externalModelId } = mapping
    const isWanted = !siteIds || siteIds.length === 0 || siteIds.includes(siteId)
    if (mapping.canonicalModelId !== canonicalModelId || !mapping.confirmedAt || !isWanted) return []
    const site = requireSite(state, siteId)
    const snapshot = state.supplierSnapshots.find(({ id }) => id === site.activeSnapshotId)
    if (!snapshot?.active) return []

    const groups = new Map<string, SupplierPrice[]>()
    for (const row of activeRows(state, site)) {
      if (row.externalModelId !== externalModelId) continue
      groups.set(row.siteGroupExternalId, [...(groups.get(row.siteGroupExternalId) ?? []), row])
    }
    return [...groups].flatMap(([groupId, rows]) => {
      const primary = rows.find(hasTokenPrice) ?? rows[0]
      return primary ? { site, snapshot, mapping, groupId, rows, primary } : []
    })
  })
}

/** Why prices are missing, and whether the usage needs one of them. */
function explainGaps(
  primary: SupplierPrice,
  usage: SupplierUsage,
  raw: SupplierPrices,
  cny: SupplierPrices,
  hasPlan: boolean,
) {
  const { perUnit, ...reasons }: Record<string, string> = { ...primary.unavailableReasons }
  if (Object.keys(raw.perUnit).length === 0) reasons.perUnit = perUnit ?? '站点快照未提供按次价格'
  for (const dimension of TOKEN_DIMENSIONS) {
    if (raw[dimension] === null) reasons[dimension] ??= `站点快照未提供 ${dimension} 价格`
    else if (!hasPlan) reasons[dimension] = '站点没有可用的充值档位，无法折算人民币'
  }

  const missing = TOKEN_DIMENSIONS.filter(
    dimension => usage[TOKEN_COUNTS[dimension]] > 0 && cny[dimension] === null,
  )
  for (const dimension of missing) {
    reasons[dimension] ??= hasPlan ? `站点未提供${dimension}价格` : '站点没有可用的默认充值档位'
  }
  const missingUnits = (usage.units ?? []).filter(
    ({ unitType, count }) => count > 0 && unitPriceOf(cny, unitType) === null,
  )
  for (const { unitType } of missingUnits) reasons[`unit:${unitType}`] = `站点未提供 ${unitType} 单价`
  return { unavailableReasons: reasons, hasGap: missing.length + missingUnits.length > 0 }
}

function compareOffer(
  state: DemoState,
  { site, snapshot, mapping, groupId, rows, primary }: Offer,
  usage: SupplierUsage,
  planId: string | undefined,
  now: number,
): SupplierComparisonRow {
  const group =
    state.supplierSiteGroups.find(({ siteId, externalId }) => siteId === site.id && externalId === groupId) ??
    null
  const topupPlan =
    planId === undefined
      ? defaultTopupPlan(state, site.id)
      : (state.supplierTopupPlans.find(({ id, siteId }) => id === planId && siteId === site.id) ?? null)

  const rawPrices = { ...finalTokenPrices(primary), perUnit: unitPrices(rows, 'perUnitMicrounits') }
  const effectiveCnyPrices = {
    ...mapTokenPrices(rawPrices, price => landedCostMicros(price, topupPlan)),
    perUnit: Object.fromEntries(
      Object.entries(rawPrices.perUnit).map(([unit, price]) => [unit, landedCostMicros(price, topupPlan)]),
    ),
  }
  const { unavailableReasons, hasGap } = explainGaps(
    primary,
    usage,
    rawPrices,
    effectiveCnyPrices,
    topupPlan !== null,
  )

  const lastCheckedAt = site.lastCheckedAt ?? snapshot.capturedAt
  const isStale = now - Date.parse(lastCheckedAt) > site.staleAfterHours * HOUR_MS
  const hasFailed = site.lastImportFailedAt !== null
  const isEstimated = rows.some(({ precision }) => precision === 'estimated')
  const noPlan = planId === undefined ? 'default_topup_plan_missing' : 'topup_plan_not_found'
  const objections: readonly (readonly [applies: boolean, reason: string, warning?: string])[] = [
    [!site.enabled, 'site_disabled'],
    [group === null, 'site_group_missing'],
    [group?.eligible === false, 'site_group_ineligible'],
    [Boolean(group?.archivedAt), 'site_group_archived'],
    topupPlan ? [!isTopupPlanActive(topupPlan, now), 'topup_plan_inactive'] : [true, noPlan],
    [mapping.dynamicAlias, 'dynamic_model_alias'],
    [isStale, 'stale_snapshot', `价格超过 ${site.staleAfterHours} 小时未更新`],
    [
      hasFailed,
      'import_failed',
      `最近一次导入失败（${site.lastImportFailureCode ?? 'UNKNOWN'}，${site.lastImportFailedAt}），当前仅展示最后有效快照且不参与最低价`,
    ],
    [isEstimated, 'estimated_price', '估算价格不参与最低价'],
    [
      group !== null && group.multiplierMicros !== primary.groupMultiplierMicros,
      'group_multiplier_changed',
      '当前分组倍率与快照采集时不同；本次按快照倍率计算',
    ],
    [hasGap, 'scenario_price_missing'],
  ]
  const raised = objections.filter(([applies]) => applies)

  return {
    site,
    group,
    topupPlan,
    externalModelId: mapping.externalModelId,
    source: {
      snapshotId: snapshot.id,
      sourceType: snapshot.sourceType,
      sourceUrl: snapshot.sourceUrl,
      capturedAt: snapshot.capturedAt,
      lastCheckedAt,
    },
    precision: isEstimated ? 'estimated' : 'exact',
    stale: isStale || hasFailed,
    eligible: raised.length === 0,
    eligibilityReasons: raised.map(([, reason]) => reason),
    warnings: raised.flatMap(([, , warning]) => warning ?? []),
    unavailableReasons,
    rawPrices,
    effectiveCnyPrices,
    scenarioTotalMicrounits: hasGap || !topupPlan ? null : scenarioTotal(usage, effectiveCnyPrices),
    rank: null,
    cheapest: false,
    breakdown: {
      pricingMode: primary.pricingMode,
      basePrices: { ...baseTokenPrices(primary), perUnit: unitPrices(rows, 'basePerUnitMicrounits') },
      modelRatioMicros: primary.modelRatioMicros,
      completionRatioMicros: primary.completionRatioMicros,
      groupMultiplierMicros: primary.groupMultiplierMicros,
      configuredGroupMultiplierMicros: group?.multiplierMicros ?? null,
      ratioBaseMicrounitsPerMillionTokens: site.ratioBaseMicrounitsPerMillionTokens,
      landedCnyMicrounits: topupPlan?.landedCnyMicrounits ?? null,
      creditedStationMicrounits: topupPlan?.creditedStationMicrounits ?? null,
      rounding: 'ceil_to_cny_microunit',
    },
  }
}

/** Eligible rows first, the cheapest at the front; equal totals share a rank. */
function ranked(rows: readonly SupplierComparisonRow[]): SupplierComparisonRow[] {
  const totals = rows.flatMap(row => (row.eligible ? (row.scenarioTotalMicrounits ?? []) : []))
  const steps = [...new Set(totals)].sort((a, b) => a - b)
  const place = ({ rank, scenarioTotalMicrounits }: SupplierComparisonRow) =>
    [rank ?? Number.POSITIVE_INFINITY, scenarioTotalMicrounits ?? Number.POSITIVE_INFINITY] as const
  return rows
    .map(row => {
      const total = row.scenarioTotalMicrounits
      const rank = row.eligible && total !== null ? steps.indexOf(total) + 1 : null
      return { ...row, rank, cheapest: rank === 1 }
    })
    .sort((a, b) => {
      const [[rankA, totalA], [rankB, totalB]] = [place(a), place(b)]
      if (rankA !== rankB) return rankA < rankB ? -1 : 1
      return totalA === totalB ? 0 : totalA - totalB
    })
}

/** What the usage would cost at every site that sells the model. */
export function compareSupplierPrices(
  state: DemoState,
  input: SupplierComparisonInput,
  now: number,
): SupplierComparison {
  const { canonicalModelId, topupPlanOverrides = {} } = input
  if (!state.models.some(({ id }) => id === canonicalModelId)) throw notFoundError('统一模型')
  const usage = checkedUsage(input.usage)
  const rows = findOffers(state, input).map(offer =>
    compareOffer(state, offer, usage, topupPlanOverrides[offer.site.id], now),
  )
  return { canonicalModelId, calculatedAt: new Date(now).toISOString(), usage, rows: ranked(rows) }
}
