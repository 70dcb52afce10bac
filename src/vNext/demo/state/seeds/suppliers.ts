/*
 * Provides a small, linked data set for comparing what upstream suppliers charge for the same
 * model. Sites own top-up plans, groups, model mappings and price snapshots; each price row points
 * to its site, snapshot, group and external model by id. Those links and the derived prices are
 * written by hand, so nothing here checks or recalculates them. To compare real cost, a row's
 * final price is combined with the yuan cost of one station unit from a top-up plan. supplierSeeds
 * copies all lists into the starting slice.
 */
import type {
  SupplierModelMapping,
  SupplierPriceRow,
  SupplierPriceSnapshot,
  SupplierSite,
  SupplierSiteGroup,
  SupplierTopupPlan,
} from '../../../core/api/types'
import type { SupplierSlice } from '../types'

/**
 * checkedAt feeds the site's lastCheckedAt and updatedAt, its snapshot's capturedAt and the
 * confirmedAt of its confirmed mappings, which keeps these times equal.
 */
const XINGHE = { siteId: 'supplier-site-xinghe', checkedAt: '2026-07-20T10:00:00.000Z' }
const BEIDOU = { siteId: 'supplier-site-beidou', checkedAt: '2026-07-20T09:00:00.000Z' }
/**
 * A month older than the other two on purpose: by the time of the first site's check, 722 hours
 * have passed, far beyond this site's staleAfterHours of 72.
 */
const CANGHAI = { siteId: 'supplier-site-canghai', checkedAt: '2026-06-20T08:00:00.000Z' }

const OPENED = { createdAt: '2026-06-18T03:00:00.000Z', updatedAt: '2026-06-18T03:00:00.000Z' }

/**
 * The ratio base is the input price at model ratio 1. With ratio 1.5 it gives 2_000_000 × 1.5 =
 * 3_000_000, the base input price in the ratio rows below. satisfies checks the fields against
 * SupplierSite while keeping their exact types, so the spreads below still count them as present.
 */
const SITE_DEFAULTS = {
  ratioBaseMicrounitsPerMillionTokens: 2_000_000,
  enabled: true,
  lastImportFailedAt: null,
  lastImportFailureCode: null,
} satisfies Partial<SupplierSite>

/**
 * activeSnapshotId must name a snapshot of the same site that is marked active.
 * syncGroupExternalId holds a group's externalId, not its id; null means no group is chosen.
 */
const sites: readonly SupplierSite[] = [
  {
    ...SITE_DEFAULTS,
    id: XINGHE.siteId,
    name: '星河中转',
    baseUrl: 'https://xinghe.example',
    adapterType: 'new_api',
    unitLabel: '额度',
    unitSymbol: '点',
    staleAfterHours: 168,
    notes: 'New API 公开价格接口演示站',
    lastCheckedAt: XINGHE.checkedAt,
    activeSnapshotId: 'supplier-snapshot-xinghe-1',
    syncGroupExternalId: 'standard',
    createdAt: OPENED.createdAt,
    updatedAt: XINGHE.checkedAt,
  },
  {
    ...SITE_DEFAULTS,
    id: BEIDOU.siteId,
    name: '北斗节点',
    baseUrl: 'https://beidou.example',
    adapterType: 'manual',
    unitLabel: '美元额度',
    unitSymbol: '$',
    staleAfterHours: 168,
    notes: 'CSV 手工维护演示站',
    lastCheckedAt: BEIDOU.checkedAt,
    activeSnapshotId: 'supplier-snapshot-beidou-1',
    syncGroupExternalId: null,
    createdAt: OPENED.createdAt,
    updatedAt: BEIDOU.checkedAt,
  },
  {
    ...SITE_DEFAULTS,
    id: CANGHAI.siteId,
    name: '沧海 API',
    baseUrl: null,
    adapterType: 'manual',
    unitLabel: '余额',
    unitSymbol: '贝',
    staleAfterHours: 72,
    notes: '展示过期数据、直接最终价与待映射模型',
    lastCheckedAt: CANGHAI.checkedAt,
    activeSnapshotId: 'supplier-snapshot-canghai-1',
    syncGroupExternalId: null,
    createdAt: OPENED.createdAt,
    updatedAt: CANGHAI.checkedAt,
  },
]

const PLAN_DEFAULTS = { validFrom: null, validTo: null, archivedAt: null, ...OPENED }

/**
 * The yuan cost of one station unit is landedCnyMicrounits divided by creditedStationMicrounits,
 * and each site has one default plan. The first site's default gives 100 / 200 = 0.5, the second's
 * 69 / 10 = 6.9 and its bulk plan 650 / 100 = 6.5. Applied to final input prices, 2.4 × 0.5 = 1.2
 * beats 0.18 × 6.9 = 1.242 but loses to 0.18 × 6.5 = 1.17, so switching plans changes the ranking.
 * Keep that margin when editing amounts.
 */
const topupPlans: readonly SupplierTopupPlan[] = [
  {
    ...PLAN_DEFAULTS,
    id: 'supplier-topup-xinghe-default',
    siteId: XINGHE.siteId,
    name: '常规 100 元',
    paidCurrency: 'CNY',
    paidAmountMicrounits: 100_000_000,
    landedCnyMicrounits: 100_000_000,
    creditedStationMicrounits: 200_000_000,
    isDefault: true,
    notes: '¥100 到账 200 点',
  },
  {
    ...PLAN_DEFAULTS,
    id: 'supplier-topup-xinghe-small',
    siteId: XINGHE.siteId,
    name: '小额充值',
    paidCurrency: 'CNY',
    paidAmountMicrounits: 50_000_000,
    landedCnyMicrounits: 50_000_000,
    creditedStationMicrounits: 80_000_000,
    isDefault: false,
    notes: '小额档单位成本更高',
  },
  {
    ...PLAN_DEFAULTS,
    id: 'supplier-topup-beidou-default',
    siteId: BEIDOU.siteId,
    name: 'USDT 10 刀',
    paidCurrency: 'USDT',
    paidAmountMicrounits: 10_000_000,
    landedCnyMicrounits: 69_000_000,
    creditedStationMicrounits: 10_000_000,
    isDefault: true,
    notes: '含链上手续费后的落地人民币成本',
  },
  {
    ...PLAN_DEFAULTS,
    id: 'supplier-topup-beidou-bulk',
    siteId: BEIDOU.siteId,
    name: '批量 100 刀',
    paidCurrency: 'USDT',
    paidAmountMicrounits: 100_000_000,
    landedCnyMicrounits: 650_000_000,
    creditedStationMicrounits: 100_000_000,
    isDefault: false,
    notes: '用于演示切换充值档位后排名变化',
  },
  {
    ...PLAN_DEFAULTS,
    id: 'supplier-topup-canghai-default',
    siteId: CANGHAI.siteId,
    name: '常规档',
    paidCurrency: 'CNY',
    paidAmountMicrounits: 100_000_000,
    landedCnyMicrounits: 100_000_000,
    creditedStationMicrounits: 80_000_000,
    isDefault: true,
    notes: null,
  },
]

/**
 * External ids repeat between sites ('standard' occurs in two), so the id includes the site:
 * 'supplier-site-xinghe' with 'standard' becomes 'supplier-group-xinghe-standard'. replace changes
 * just the first 'site' in the string. The multiplier is in millionths, so 800_000 means × 0.8.
 */
const siteGroup = (
  { siteId }: { siteId: string },
  externalId: string,
  name: string,
  multiplierMicros: number,
  eligible = true,
): SupplierSiteGroup => ({
  id: `${siteId.replace('site', 'group')}-${externalId}`,
  siteId,
  externalId,
  name,
  multiplierMicros,
  eligible,
  archivedAt: null,
  ...OPENED,
})

/**
 * Price rows repeat these multipliers as groupMultiplierMicros; change a value in both places,
 * along with the final prices that follow from it.
 */
const siteGroups: readonly SupplierSiteGroup[] = [
  siteGroup(XINGHE, 'standard', '标准组', 800_000),
  siteGroup(XINGHE, 'priority', '优先组', 650_000, false),
  siteGroup(BEIDOU, 'discount', '折扣组', 900_000),
  siteGroup(BEIDOU, 'standard', '标准组', 1_000_000),
  siteGroup(CANGHAI, 'default', '默认组', 500_000),
]

/**
 * Shared by the three confirmed mappings, which tie differently named external models to one
 * canonical model so that their prices can be compared. Confidence is in millionths: 1_000_000 is
 * full certainty, and the suggested mapping's 820_000 is 0.82.
 */
const TURBO = {
  canonicalModelId: 'gpt-5.6-turbo',
  canonicalModelDisplayName: 'GPT-5.6 Turbo',
  confidenceMicros: 1_000_000,
  dynamicAlias: false,
  markupMicros: null,
}

/**
 * siteId and externalModelId together identify a mapping, and the external name must match the
 * price rows letter for letter. The last entry is still a suggestion: it has no canonical model
 * and no confirmedAt.
 */
const mappings: readonly SupplierModelMapping[] = [
  {
    ...TURBO,
    siteId: XINGHE.siteId,
    siteName: '星河中转',
    externalModelId: 'gpt-5.6-turbo',
    matchMethod: 'exact',
    confirmedAt: XINGHE.checkedAt,
  },
  {
    ...TURBO,
    siteId: BEIDOU.siteId,
    siteName: '北斗节点',
    externalModelId: 'openai/gpt-5.6-turbo',
    matchMethod: 'manual',
    confirmedAt: BEIDOU.checkedAt,
  },
  {
    ...TURBO,
    siteId: CANGHAI.siteId,
    siteName: '沧海 API',
    externalModelId: 'gpt-5.6-turbo-2026-06-01',
    matchMethod: 'manual',
    confirmedAt: CANGHAI.checkedAt,
  },
  {
    siteId: CANGHAI.siteId,
    siteName: '沧海 API',
    externalModelId: 'claude-sonnet-latest',
    canonicalModelId: null,
    canonicalModelDisplayName: null,
    matchMethod: 'suggested',
    confidenceMicros: 820_000,
    confirmedAt: null,
    dynamicAlias: true,
    markupMicros: null,
  },
]

/**
 * contentHash is one digit repeated 64 times, not computed from the rows, so editing prices leaves
 * it unchanged.
 */
const snapshots: readonly SupplierPriceSnapshot[] = [
  {
    id: 'supplier-snapshot-xinghe-1',
    siteId: XINGHE.siteId,
    sourceType: 'new_api_public',
    sourceUrl: 'https://xinghe.example/api/pricing',
    capturedAt: XINGHE.checkedAt,
    contentHash: '1'.repeat(64),
    rowCount: 3,
    precision: 'exact',
    active: true,
  },
  {
    id: 'supplier-snapshot-beidou-1',
    siteId: BEIDOU.siteId,
    sourceType: 'manual_csv',
    sourceUrl: null,
    capturedAt: BEIDOU.checkedAt,
    contentHash: '2'.repeat(64),
    rowCount: 2,
    precision: 'exact',
    active: true,
  },
  {
    id: 'supplier-snapshot-canghai-1',
    siteId: CANGHAI.siteId,
    sourceType: 'manual_json',
    sourceUrl: null,
    capturedAt: CANGHAI.checkedAt,
    contentHash: '3'.repeat(64),
    rowCount: 2,
    precision: 'estimated',
    active: true,
  },
]

/**
 * Replaces the long price fields with short tuples that priceRow expands. The fields left from
 * SupplierPriceRow are still required, and priceRow copies them one by one, so a field added to
 * that type needs a line there as well.
 */
type PriceSeed = Omit<
  SupplierPriceRow,
  | 'baseInputMicrounitsPerMillionTokens'
  | 'baseOutputMicrounitsPerMillionTokens'
  | 'baseCacheReadMicrounitsPerMillionTokens'
  | 'baseCacheWriteMicrounitsPerMillionTokens'
  | 'basePerUnitMicrounits'
  | 'inputMicrounitsPerMillionTokens'
  | 'outputMicrounitsPerMillionTokens'
  | 'cacheReadMicrounitsPerMillionTokens'
  | 'cacheWriteMicrounitsPerMillionTokens'
  | 'perUnitType'
  | 'perUnitMicrounits'
  | 'modelRatioMicros'
  | 'completionRatioMicros'
  | 'unavailableReasons'
> & {
  /** Input, output and cache-read prices, before and after the group's multiplier. */
  base?: readonly [number, number, number?]
  /**
   * Already multiplied by the caller; priceRow does not apply groupMultiplierMicros. Leave out the
   * third number when there is no cache-read price.
   */
  final?: readonly [number, number, number?]
  /**
   * Giving this turns the row into a per-image price. Don't combine it with base or final, because
   * the reasons would then call token prices absent that the row does contain.
   */
  perImage?: number
  /**
   * In millionths: [1_500_000, 4_000_000] means a model ratio of 1.5 and output at 4 times the
   * input price.
   */
  ratios?: readonly [model: number, completion: number]
}

/** The fields stand in the order in which price rows are compared. */
function priceRow({
  siteId,
  snapshotId,
  base,
  final,
  perImage,
  ratios,
  ...row
}: PriceSeed): SupplierPriceRow {
  // Looks at the final price, not the base, and compares with undefined, so a cache-read price of
  // 0 counts as provided.
  const hasCacheRead = final?.[2] !== undefined
  // Absent prices become null, never undefined, and ?? keeps a genuine 0. Each null price gets a
  // reason: a token row explains cache write and per-unit, plus cache read if missing, while an
  // image row explains the four token prices and stores perImage both as base and as final amount.
  return {
    siteId,
    snapshotId,
    externalModelId: row.externalModelId,
    siteGroupExternalId: row.siteGroupExternalId,
    pricingMode: row.pricingMode,
    precision: row.precision,
    baseInputMicrounitsPerMillionTokens: base?.[0] ?? null,
    baseOutputMicrounitsPerMillionTokens: base?.[1] ?? null,
    baseCacheReadMicrounitsPerMillionTokens: base?.[2] ?? null,
    baseCacheWriteMicrounitsPerMillionTokens: null,
    basePerUnitMicrounits: perImage ?? null,
    inputMicrounitsPerMillionTokens: final?.[0] ?? null,
    outputMicrounitsPerMillionTokens: final?.[1] ?? null,
    cacheReadMicrounitsPerMillionTokens: final?.[2] ?? null,
    cacheWriteMicrounitsPerMillionTokens: null,
    perUnitType: perImage === undefined ? null : 'image',
    perUnitMicrounits: perImage ?? null,
    modelRatioMicros: ratios?.[0] ?? null,
    completionRatioMicros: ratios?.[1] ?? null,
    groupMultiplierMicros: row.groupMultiplierMicros,
    unavailableReasons:
      perImage === undefined
        ? {
            ...(hasCacheRead ? {} : { cacheRead: '未提供缓存读取价格' }),
            cacheWrite: '未提供缓存写入价格',
            perUnit: '未提供按次价格',
          }
        : {
            input: '该行为按次价格，不含输入价格',
            output: '该行为按次价格，不含输出价格',
            cacheRead: '该行为按次价格，不含缓存读取价格',
            cacheWrite: '该行为按次价格，不含缓存写入价格',
          },
  }
}

/**
 * pricingMode is left out because this site's rows use two modes. as const keeps 'exact' a literal
 * type; widened to string it would not fit the precision field.
 */
const XINGHE_ROW = {
  siteId: XINGHE.siteId,
  snapshotId: 'supplier-snapshot-xinghe-1',
  externalModelId: 'gpt-5.6-turbo',
  precision: 'exact',
} as const
/**
 * as const also makes base a fixed-length tuple; as a plain number[] it would not be accepted by
 * PriceSeed.
 */
const BEIDOU_ROW = {
  siteId: BEIDOU.siteId,
  snapshotId: 'supplier-snapshot-beidou-1',
  externalModelId: 'openai/gpt-5.6-turbo',
  pricingMode: 'direct_base',
  precision: 'exact',
  base: [200_000, 800_000, 50_000],
} as const

/**
 * In the first row, ratios 1.5 and 4 on the site's base give 3_000_000 input and 12_000_000
 * output, and the group's 0.8 makes them 2_400_000 and 9_600_000. The first and third rows share
 * model and group and differ in pricingMode, so model and group alone do not identify a row.
 */
const prices: readonly SupplierPriceRow[] = [
  priceRow({
    ...XINGHE_ROW,
    siteGroupExternalId: 'standard',
    pricingMode: 'new_api_ratio',
    base: [3_000_000, 12_000_000, 300_000],
    final: [2_400_000, 9_600_000, 240_000],
    ratios: [1_500_000, 4_000_000],
    groupMultiplierMicros: 800_000,
  }),
  priceRow({
    ...XINGHE_ROW,
    siteGroupExternalId: 'priority',
    pricingMode: 'new_api_ratio',
    base: [3_000_000, 12_000_000],
    final: [1_950_000, 7_800_000],
    ratios: [1_500_000, 4_000_000],
    groupMultiplierMicros: 650_000,
  }),
  priceRow({
    ...XINGHE_ROW,
    siteGroupExternalId: 'standard',
    pricingMode: 'direct_final',
    perImage: 1_000_000,
    groupMultiplierMicros: 800_000,
  }),
  priceRow({
    ...BEIDOU_ROW,
    siteGroupExternalId: 'discount',
    final: [180_000, 720_000, 45_000],
    groupMultiplierMicros: 900_000,
  }),
  priceRow({
    ...BEIDOU_ROW,
    siteGroupExternalId: 'standard',
    final: [200_000, 800_000, 50_000],
    groupMultiplierMicros: 1_000_000,
  }),
  priceRow({
    siteId: CANGHAI.siteId,
    snapshotId: 'supplier-snapshot-canghai-1',
    externalModelId: 'gpt-5.6-turbo-2026-06-01',
    siteGroupExternalId: 'default',
    pricingMode: 'direct_final',
    precision: 'estimated',
    base: [1_300_000, 6_000_000],
    final: [1_300_000, 6_000_000],
    groupMultiplierMicros: 500_000,
  }),
]

/**
 * Lists are copied so that edits to the slice's arrays spare the constants, though the records
 * inside are shared. Both preview maps start empty.
 */
export const supplierSeeds = (): SupplierSlice => ({
  supplierSites: [...sites],
  supplierTopupPlans: [...topupPlans],
  supplierSiteGroups: [...siteGroups],
  supplierModelMappings: [...mappings],
  supplierSnapshots: [...snapshots],
  supplierPrices: [...prices],
  supplierImportPreviews: new Map(),
  priceSyncPreviews: new Map(),
})
