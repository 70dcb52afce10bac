export type SupplierAdapterType = 'new_api' | 'manual'
export type SupplierSourceType = 'new_api_public' | 'manual_csv' | 'manual_json'
export type SupplierPrecision = 'exact' | 'estimated'

/** Final prices, base prices before the group's multiplier, or prices that follow from ratios. */
export type SupplierPricingMode = 'direct_base' | 'direct_final' | 'new_api_ratio'

/** A station that sells model requests for credit of its own. */
export interface SupplierSite {
  id: string
  name: string
  baseUrl: string | null
  adapterType: SupplierAdapterType
  unitLabel: string
  unitSymbol: string
  /** The station's price of a model with ratio 1. */
  ratioBaseMicrounitsPerMillionTokens: number
  staleAfterHours: number
  enabled: boolean
  notes: string | null
  lastCheckedAt: string | null
  lastImportFailedAt: string | null
  lastImportFailureCode: string | null
  activeSnapshotId: string | null
  /** The group whose prices a price sync takes. */
  syncGroupExternalId: string | null
  createdAt: string
  updatedAt: string
}

export interface SupplierTopupPlan {
  id: string
  siteId: string
  name: string
  paidCurrency: string
  paidAmountMicrounits: number
  /** What the top-up really costs in yuan. */
  landedCnyMicrounits: number
  /** The credit it brings at the station. */
  creditedStationMicrounits: number
  isDefault: boolean
  validFrom: string | null
  validTo: string | null
  archivedAt: string | null
  notes: string | null
  createdAt: string
  updatedAt: string
}

export interface SupplierSiteGroup {
  id: string
  siteId: string
  /** The group's id at the station. */
  externalId: string
  name: string
  multiplierMicros: number
  /** May take part in the ranking of the cheapest prices. */
  eligible: boolean
  archivedAt: string | null
  createdAt: string
  updatedAt: string
}

export type SupplierMatchMethod = 'exact' | 'manual' | 'suggested'

/** Which model of the catalogue a station's model is. */
export interface SupplierModelMapping {
  siteId: string
  siteName: string
  externalModelId: string
  canonicalModelId: string | null
  canonicalModelDisplayName: string | null
  matchMethod: SupplierMatchMethod | null
  confidenceMicros: number | null
  confirmedAt: string | null
  /** The external id follows whatever is latest. */
  dynamicAlias: boolean
  markupMicros: number | null
}

export interface SupplierPriceSnapshot {
  id: string
  siteId: string
  sourceType: SupplierSourceType
  sourceUrl: string | null
  capturedAt: string
  contentHash: string
  rowCount: number
  precision: SupplierPrecision
  active: boolean
}

/** One price of a station. The order of the fields is the order in which prices are compared. */
export interface SupplierPrice {
  externalModelId: string
  siteGroupExternalId: string
  pricingMode: SupplierPricingMode
  precision: SupplierPrecision
  baseInputMicrounitsPerMillionTokens: number | null
  baseOutputMicrounitsPerMillionTokens: number | null
  baseCacheReadMicrounitsPerMillionTokens: number | null
  baseCacheWriteMicrounitsPerMillionTokens: number | null
  basePerUnitMicrounits: number | null
  inputMicrounitsPerMillionTokens: number | null
  outputMicrounitsPerMillionTokens: number | null
  cacheReadMicrounitsPerMillionTokens: number | null
  cacheWriteMicrounitsPerMillionTokens: number | null
  /** Such as "image"; null for token prices. */
  perUnitType: string | null
  perUnitMicrounits: number | null
  modelRatioMicros: number | null
  completionRatioMicros: number | null
  groupMultiplierMicros: number
  /** Why a price is missing, by dimension. */
  unavailableReasons: Record<string, string>
}

export interface SupplierPriceRow extends SupplierPrice {
  siteId: string
  snapshotId: string
}

export interface SupplierPriceChange {
  kind: 'added' | 'changed' | 'abnormal' | 'removed'
  externalModelId: string
  siteGroupExternalId: string
  before: SupplierPrice | null
  after: SupplierPrice | null
}

export interface SupplierImportSummary {
  totalRows: number
  added: number
  /** Abnormal changes included. */
  changed: number
  removed: number
  unmapped: number
  abnormalChanges: number
}

export interface SupplierImportPreview {
  previewId: string
  siteId: string
  sourceType: SupplierSourceType
  sourceUrl: string | null
  expiresAt: string
  normalizedHash: string
  summary: SupplierImportSummary
  changes: SupplierPriceChange[]
  unmappedExternalModelIds: string[]
  warnings: string[]
}

export interface SupplierImportResult {
  snapshot: SupplierPriceSnapshot
  /** The same prices were stored before. */
  deduplicated: boolean
  activated: boolean
  summary: SupplierImportSummary
}

/** What a price comparison counts on. */
export interface SupplierUsage {
  inputTokens: number
  outputTokens: number
  cacheReadTokens: number
  cacheWriteTokens: number
  units?: { unitType: string; count: number }[]
}

/** Token prices per million; null where there is none. */
export interface TokenPrices {
  input: number | null
  output: number | null
  cacheRead: number | null
  cacheWrite: number | null
}

export interface SupplierPrices extends TokenPrices {
  /** Price by unit type. */
  perUnit: Record<string, number | null>
}

/** One group of one station in a price comparison. */
export interface SupplierComparisonRow {
  site: SupplierSite
  group: SupplierSiteGroup | null
  topupPlan: SupplierTopupPlan | null
  externalModelId: string
  source: {
    snapshotId: string
    sourceType: SupplierSourceType
    sourceUrl: string | null
    capturedAt: string
    lastCheckedAt: string
  }
  precision: SupplierPrecision
  stale: boolean
  eligible: boolean
  eligibilityReasons: string[]
  warnings: string[]
  unavailableReasons: Record<string, string>
  /** In the station's credit, and in yuan. */
  rawPrices: SupplierPrices
  effectiveCnyPrices: SupplierPrices
  /** Null when a needed price is missing. */
  scenarioTotalMicrounits: number | null
  rank: number | null
  cheapest: boolean
  breakdown: {
    pricingMode: SupplierPricingMode
    basePrices: SupplierPrices
    modelRatioMicros: number | null
    completionRatioMicros: number | null
    /** At the time of the snapshot, and now. */
    groupMultiplierMicros: number
    configuredGroupMultiplierMicros: number | null
    ratioBaseMicrounitsPerMillionTokens: number
    landedCnyMicrounits: number | null
    creditedStationMicrounits: number | null
    rounding: string
  }
}

export interface SupplierComparison {
  canonicalModelId: string
  calculatedAt: string
  usage: SupplierUsage
  rows: SupplierComparisonRow[]
}

export interface PriceSyncSettings {
  defaultMarkupMicros: number
  priceFloorMarkupMicros: number
}

export interface PriceSyncRow {
  canonicalModelId: string
  canonicalModelDisplayName: string
  externalModelId: string
  current: TokenPrices & { priceVersion: string }
  /** All null when the row cannot be chosen. */
  proposed: TokenPrices
  markupMicros: number
  markupSource: 'override' | 'default'
  selectable: boolean
  /** Why it cannot be chosen. */
  reasons: string[]
  warnings: string[]
  /** Dimensions that keep the catalogue's price. */
  keptDimensions: (keyof TokenPrices)[]
  abnormalDimensions: (keyof TokenPrices)[]
  abnormal: boolean
  unchanged: boolean
  breakdown: {
    pricingMode: SupplierPricingMode | 'unknown'
    precision: SupplierPrecision
    stationPrices: TokenPrices
    costCny: TokenPrices
    groupMultiplierMicros: number
    landedCnyMicrounits: number
    creditedStationMicrounits: number
    ratioBaseMicrounitsPerMillionTokens: number
    rounding: string
  }
}

export interface PriceSyncPreview {
  previewId: string
  siteId: string
  siteName: string
  syncGroupExternalId: string
  topupPlan: Pick<SupplierTopupPlan, 'id' | 'name' | 'landedCnyMicrounits' | 'creditedStationMicrounits'>
  snapshot: { id: string; capturedAt: string; lastCheckedAt: string | null }
  defaultMarkupMicros: number
  expiresAt: string
  summary: { total: number; changed: number; unchanged: number; abnormal: number; unselectable: number }
  warnings: string[]
  rows: PriceSyncRow[]
}

export interface PriceSyncResult {
  applied: string[]
  skipped: { modelId: string; reason: 'model_not_found' | 'price_drifted' }[]
  priceVersion: string
}
