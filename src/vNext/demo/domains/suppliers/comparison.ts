/*
 * Prices one usage scenario at each price group of the sites that have a confirmed mapping to the
 * requested model, then ranks the results. `compareSupplierPrices` checks the model and the usage,
 * `findOffers` gathers the groups from active snapshots, `compareOffer` turns each into a row with
 * prices in yuan, and `ranked` places the rows against each other. An offer with an objection is
 * still returned, but as ineligible and without a rank. One `now` is passed through, so plan
 * validity and staleness are judged at the same moment for all rows.
 */
import type {
  SupplierComparison,
  SupplierComparisonInput,
  SupplierComparisonRow,
  SupplierModelMapping,
  SupplierPrice,
  SupplierPriceSnapshot,
  SupplierSite,
  SupplierUsage,
} from '../../../core/api/types'
import { HOUR_MS } from '../../engine/days'
import { notFoundError } from '../../engine/errors'
import type { DemoState } from '../../state/types'
import { landedCostMicros } from './amounts'
import { activeRows, baseTokenPrices, finalTokenPrices, mapTokenPrices } from './priceRows'
import { defaultTopupPlan, isTopupPlanActive, requireSite } from './records'
import { checkedUsage, explainGaps, scenarioTotal, unitPrices } from './usageCost'

/** One price group of a site, as the comparison looks at it. */
interface Offer {
  site: SupplierSite
  snapshot: SupplierPriceSnapshot
  mapping: SupplierModelMapping
  /**
   * The group's external id as the price rows carry it, not the `id` of a stored site group; the
   * group itself may be absent from the state.
   */
  groupId: string
  /**
   * Holds at least one row, since `findOffers` drops a group without a primary row.
   */
  rows: readonly SupplierPrice[]
  /** The row that has the token prices, if one has. */
  primary: SupplierPrice
}

/**
 * Compares with null because 0 is a price too; a truth test would treat a free model as having
 * none.
 */
const hasTokenPrice = (row: SupplierPrice) =>
  row.inputMicrounitsPerMillionTokens !== null ||
  row.outputMicrounitsPerMillionTokens !== null ||
  row.modelRatioMicros !== null

/**
 * An empty `siteIds` means every site, just like leaving it out. Mappings without `confirmedAt`,
 * such as those an import has just suggested, yield no offer.
 */
function findOffers(state: DemoState, { canonicalModelId, siteIds }: SupplierComparisonInput): Offer[] {
  return state.supplierModelMappings.flatMap(mapping => {
    const { siteId, externalModelId } = mapping
    const isWanted = !siteIds || siteIds.length === 0 || siteIds.includes(siteId)
    if (mapping.canonicalModelId !== canonicalModelId || !mapping.confirmedAt || !isWanted) return []
    const site = requireSite(state, siteId)
    // Both marks must agree: the site points at the snapshot and the snapshot is flagged active. A
    // commit sets the two together.
    const snapshot = state.supplierSnapshots.find(({ id }) => id === site.activeSnapshotId)
    if (!snapshot?.active) return []

    // One model can have several rows in a group, for instance one per billing unit. The map keeps
    // them in the order of the active rows, which the fallback to the first row relies on.
    const groups = new Map<string, SupplierPrice[]>()
    for (const row of activeRows(state, site)) {
      if (row.externalModelId !== externalModelId) continue
      groups.set(row.siteGroupExternalId, [...(groups.get(row.siteGroupExternalId) ?? []), row])
    }
    return [...groups].flatMap(([groupId, rows]) => {
      // A model sold only per unit has no token price, so its first row stands in and the offer is
      // still made.
      const primary = rows.find(hasTokenPrice) ?? rows[0]
      return primary ? { site, snapshot, mapping, groupId, rows, primary } : []
    })
  })
}

function compareOffer(
  state: DemoState,
  { site, snapshot, mapping, groupId, rows, primary }: Offer,
  usage: SupplierUsage,
  planId: string | undefined,
  now: number,
): SupplierComparisonRow {
  // A missing group does not drop the offer; it becomes the objection `site_group_missing`.
  const group =
    state.supplierSiteGroups.find(({ siteId, externalId }) => siteId === site.id && externalId === groupId) ??
    null
  // A given plan id must belong to this site. If it does not, the result is null and not the
  // default plan, so a wrong override shows up as `topup_plan_not_found`.
  const topupPlan =
    planId === undefined
      ? defaultTopupPlan(state, site.id)
      : (state.supplierTopupPlans.find(({ id, siteId }) => id === planId && siteId === site.id) ?? null)

  // Token prices come from the primary row alone, unit prices from all rows of the group.
  const rawPrices = { ...finalTokenPrices(primary), perUnit: unitPrices(rows, 'perUnitMicrounits') }
  // Each price is converted on its own, before the usage is applied. With a plan that lands at
  // 7,000,000 for 10,000,000 of credit, a price of 2,000,000 becomes 1,400,000. Without a plan
  // each price becomes null.
  const effectiveCnyPrices = {
    ...mapTokenPrices(rawPrices, price => landedCostMicros(price, topupPlan)),
    perUnit: Object.fromEntries(
      Object.entries(rawPrices.perUnit).map(([unit, price]) => [unit, landedCostMicros(price, topupPlan)]),
    ),
  }
  const { unavailableReasons, hasGap } = explainGaps(
    primary.unavailableReasons,
    usage,
    rawPrices,
    effectiveCnyPrices,
  )

  const lastCheckedAt = site.lastCheckedAt ?? snapshot.capturedAt
  // The limit itself still counts as fresh: with 24 hours allowed, a check exactly 24 hours ago is
  // not stale.
  const isStale = now - Date.parse(lastCheckedAt) > site.staleAfterHours * HOUR_MS
  const hasFailed = site.lastImportFailedAt !== null
  const isEstimated = rows.some(({ precision }) => precision === 'estimated')
  const noPlan = planId === undefined ? 'default_topup_plan_missing' : 'topup_plan_not_found'
  // Each entry holds whether it applies, its reason code and, for some, a warning to show. One
  // that applies is enough to make the row ineligible, and several can apply at once; reasons come
  // out in the order of this list.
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

  // `stale` is also true after a failed import, although the reason `stale_snapshot` stands for
  // age alone. `rank` and `cheapest` are filled in by `ranked`, as they depend on the other rows.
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

const nullsLast = (a: number | null, b: number | null) => {
  // With (null, 5) this gives 1 and puts the null behind; two nulls give 0, which lets the next
  // comparison decide.
  if (a === null || b === null) return Number(a === null) - Number(b === null)
  return a - b
}

/** Eligible rows first, the cheapest at the front; equal totals share a rank. */
function ranked(rows: readonly SupplierComparisonRow[]): SupplierComparisonRow[] {
  const totals = rows.flatMap(row => (row.eligible ? (row.scenarioTotalMicrounits ?? []) : []))
  // Distinct totals make the ranks dense: 300, 300 and 500 give the steps 300 and 500, so the
  // ranks are 1, 1 and 2, and both rows at 300 are marked cheapest.
  const steps = [...new Set(totals)].sort((a, b) => a - b)
  return rows
    .map(row => {
      const total = row.scenarioTotalMicrounits
      const rank = row.eligible && total !== null ? steps.indexOf(total) + 1 : null
      return { ...row, rank, cheapest: rank === 1 }
    })
    .sort(
      (a, b) => nullsLast(a.rank, b.rank) || nullsLast(a.scenarioTotalMicrounits, b.scenarioTotalMicrounits),
    )
}

/** What the usage would cost at every site that sells the model. */
export function compareSupplierPrices(
  state: DemoState,
  input: SupplierComparisonInput,
  now: number,
): SupplierComparison {
  const { canonicalModelId, topupPlanOverrides = {} } = input
  // Without this check an unknown model would look like one that no site sells, with an empty list
  // as the answer.
  if (!state.models.some(({ id }) => id === canonicalModelId)) throw notFoundError('统一模型')
  const usage = checkedUsage(input.usage)
  const rows = findOffers(state, input).map(offer =>
    compareOffer(state, offer, usage, topupPlanOverrides[offer.site.id], now),
  )
  return { canonicalModelId, calculatedAt: new Date(now).toISOString(), usage, rows: ranked(rows) }
}
