/*
 * Works out, without writing anything to the state, what catalogue prices would become if a site's
 * prices were passed on. buildPriceSyncPreview checks that the site has a sync group, an active
 * snapshot and a valid default top-up plan, then pairs each mapping with its model and its station
 * row. For each pair, syncRow turns the station's final prices into yuan cost through the plan,
 * and proposePrices adds the markup. Rows that cannot be synced stay in the result with their
 * reasons.
 */
import type {
  PriceSyncPreview,
  PriceSyncRow,
  SupplierModelMapping,
  SupplierPriceRow,
  SupplierSite,
  SupplierTopupPlan,
  TokenPrices,
} from '../../../core/api/types'
import { refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import { applyMultiplierMicros, PLAIN_MULTIPLIER } from '../../shared/prices'
import type { DemoState, StoredModel } from '../../state/types'
import { landedCostMicros } from './amounts'
import { activeRows, finalTokenPrices, isAbnormalStep, mapTokenPrices, TOKEN_DIMENSIONS } from './priceRows'
import { defaultTopupPlan, isTopupPlanActive, ofSite, PREVIEW_MS } from './records'

const NO_PRICES: TokenPrices = { input: null, output: null, cacheRead: null, cacheWrite: null }

/**
 * The cache prices may be undefined in the model. They become null because hasSamePrices compares
 * strictly and would otherwise see a difference between the two.
 */
export const cataloguePrices = (model: StoredModel): TokenPrices => ({
  input: model.inputPricePerMillionMicrounits,
  output: model.outputPricePerMillionMicrounits,
  cacheRead: model.cachedInputPricePerMillionMicrounits ?? null,
  cacheWrite: model.cacheWritePricePerMillionMicrounits ?? null,
})

export const hasSamePrices = (a: TokenPrices, b: TokenPrices): boolean =>
  TOKEN_DIMENSIONS.every(dimension => a[dimension] === b[dimension])

/** What a site's prices are worked out with. */
interface SyncTerms {
  site: SupplierSite
  plan: SupplierTopupPlan
  defaultMarkupMicros: number
  /**
   * Only reported, and only where the station row is missing; it enters no calculation, as the
   * station's final prices are used as they stand.
   */
  groupMultiplierMicros: number
}

function proposePrices(current: TokenPrices, cost: TokenPrices, markupMicros: number) {
  // A cache price that the station lacks does not erase the catalogue's: the current one is
  // proposed again and its dimension is listed as kept. Input and output have no such fallback, so
  // syncRow calls this only when the station has both.
  const keptDimensions = (['cacheRead', 'cacheWrite'] as const).filter(dimension => cost[dimension] === null)
  const proposed = mapTokenPrices(cost, (price, dimension) => {
    if (price !== null) return applyMultiplierMicros(price, markupMicros)
    return dimension === 'cacheRead' || dimension === 'cacheWrite' ? current[dimension] : null
  })
  return { keptDimensions, proposed }
}

function syncRow(
  { site, plan, defaultMarkupMicros, groupMultiplierMicros }: SyncTerms,
  mapping: SupplierModelMapping,
  model: StoredModel,
  station: SupplierPriceRow | undefined,
  isDuplicate: boolean,
): PriceSyncRow {
  const stationPrices = finalTokenPrices(station)
  const costCny = mapTokenPrices(stationPrices, price => landedCostMicros(price, plan))
  const hasTokenPrices = stationPrices.input !== null && stationPrices.output !== null
  // A missing station row is reported as that alone, without token_price_missing as well. A
  // duplicate mapping can add its own reason to either.
  const reasons = [
    ...(isDuplicate ? ['duplicate_canonical_mapping'] : []),
    ...(station ? (hasTokenPrices ? [] : ['token_price_missing']) : ['upstream_row_missing']),
  ]
  const selectable = reasons.length === 0

  const current = cataloguePrices(model)
  const markupMicros = mapping.markupMicros ?? defaultMarkupMicros
  // A row that cannot be selected proposes nothing but nulls, which also leaves it without
  // abnormal dimensions below.
  const { keptDimensions, proposed } = selectable
    ? proposePrices(current, costCny, markupMicros)
    : { keptDimensions: [], proposed: NO_PRICES }
  // Only dimensions priced on both sides are compared, so a first price for a dimension is not
  // abnormal here, unlike in isAbnormalPriceChange.
  const abnormalDimensions = TOKEN_DIMENSIONS.filter(dimension => {
    const [before, after] = [current[dimension], proposed[dimension]]
    return before !== null && after !== null && isAbnormalStep(before, after)
  })

  return {
    canonicalModelId: model.id,
    canonicalModelDisplayName: model.displayName,
    externalModelId: mapping.externalModelId,
    current: { ...current, priceVersion: model.priceVersion },
    proposed,
    markupMicros,
    markupSource: mapping.markupMicros === null ? 'default' : 'override',
    selectable,
    reasons,
    warnings: mapping.dynamicAlias ? ['动态别名（latest）：上游实际指向可能漂移'] : [],
    keptDimensions,
    abnormalDimensions,
    abnormal: abnormalDimensions.length > 0,
    unchanged: selectable && hasSamePrices(current, proposed),
    breakdown: {
      pricingMode: station?.pricingMode ?? 'unknown',
      precision: station?.precision ?? 'estimated',
      stationPrices,
      costCny,
      groupMultiplierMicros: station?.groupMultiplierMicros ?? groupMultiplierMicros,
      landedCnyMicrounits: plan.landedCnyMicrounits,
      creditedStationMicrounits: plan.creditedStationMicrounits,
      ratioBaseMicrounitsPerMillionTokens: site.ratioBaseMicrounitsPerMillionTokens,
      rounding: 'ceil_to_cny_microunit',
    },
  }
}

/** What the catalogue's prices would become if the site's were passed on with the markup. */
export function buildPriceSyncPreview(state: DemoState, site: SupplierSite, now: number): PriceSyncPreview {
  const { syncGroupExternalId, activeSnapshotId } = site
  if (!syncGroupExternalId) throw refusal(409, 'SYNC_GROUP_REQUIRED', '请先在站点档案选择同步分组')
  if (!activeSnapshotId) {
    throw refusal(409, 'SYNC_SNAPSHOT_REQUIRED', '站点还没有生效价格快照，请先「导入价格」')
  }
  // The default plan is found without regard to its dates, so its validity is checked separately.
  // A plan counts from validFrom on and no longer at the very moment of validTo.
  const plan = defaultTopupPlan(state, site.id)
  if (!plan || !isTopupPlanActive(plan, now)) {
    throw refusal(409, 'SYNC_TOPUP_PLAN_REQUIRED', '请先配置默认充值档位（实付人民币 → 到账站内额度）')
  }

  const defaultMarkupMicros = state.priceSyncDefaultMarkupMicros
  const syncGroup = state.supplierSiteGroups.find(
    ({ siteId, externalId }) => siteId === site.id && externalId === syncGroupExternalId,
  )
  const groupMultiplierMicros = syncGroup?.multiplierMicros ?? PLAIN_MULTIPLIER
  const terms: SyncTerms = { site, plan, defaultMarkupMicros, groupMultiplierMicros }
  // Per-unit rows are left out because they can share a model id with a token row and would
  // replace it in the map, where the last row for an id wins.
  const stationRows = new Map(
    activeRows(state, site)
      .filter(row => row.siteGroupExternalId === syncGroupExternalId && !row.perUnitType)
      .map(row => [row.externalModelId, row]),
  )
  // The first mapping of a model, in stored order, is the one that counts; later ones are marked
  // as duplicates even if the first cannot be selected. Mappings whose model does not exist are
  // skipped and mark nothing.
  const seen = new Set<string>()
  const rows = state.supplierModelMappings.filter(ofSite(site.id)).flatMap(mapping => {
    const model = state.models.find(({ id }) => id === mapping.canonicalModelId)
    if (!model) return []
    const isDuplicate = seen.has(model.id)
    seen.add(model.id)
    return syncRow(terms, mapping, model, stationRows.get(mapping.externalModelId), isDuplicate)
  })
  if (rows.length === 0) {
    throw refusal(409, 'SYNC_NO_MAPPED_MODELS', '该站点还没有任何已映射到栖川模型的上游模型')
  }

  // Changed, unchanged and unselectable rows add up to the total, since unchanged implies
  // selectable. Abnormal rows are counted across these groups, not beside them.
  const count = (isCounted: (row: PriceSyncRow) => boolean) => rows.filter(isCounted).length
  // The snapshot record may be missing although the site names its id; the capture time then falls
  // back to now.
  const snapshot = state.supplierSnapshots.find(({ id }) => id === activeSnapshotId)
  const { id, name, landedCnyMicrounits, creditedStationMicrounits } = plan
  return {
    previewId: `pricesync-preview-${randomUuid()}`,
    siteId: site.id,
    siteName: site.name,
    syncGroupExternalId,
    topupPlan: { id, name, landedCnyMicrounits, creditedStationMicrounits },
    snapshot: {
      id: activeSnapshotId,
      capturedAt: snapshot?.capturedAt ?? new Date(now).toISOString(),
      lastCheckedAt: site.lastCheckedAt,
    },
    defaultMarkupMicros,
    expiresAt: new Date(now + PREVIEW_MS).toISOString(),
    summary: {
      total: rows.length,
      changed: count(({ selectable, unchanged }) => selectable && !unchanged),
      unchanged: count(({ unchanged }) => unchanged),
      abnormal: count(({ abnormal }) => abnormal),
      unselectable: count(({ selectable }) => !selectable),
    },
    warnings: [],
    rows,
  }
}
