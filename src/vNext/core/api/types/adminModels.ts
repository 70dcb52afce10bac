import type { ModelStatusChange, ModelSupply } from './adminHome'
import type { Model } from './models'

/** What the platform pays for a model; null where nothing is registered. */
export interface ModelCosts {
  inputCostPerMillionMicrounits: number | null
  outputCostPerMillionMicrounits: number | null
  cachedInputCostPerMillionMicrounits: number | null
  cacheWriteCostPerMillionMicrounits: number | null
  cacheWrite1hCostPerMillionMicrounits: number | null
  imageCostMicrounits: number | null
  videoCostPerSecondMicrounits: number | null
  ttsCostPerKcharMicrounits: number | null
}

/** A second supplier that takes over under conditions. */
export interface ConditionalFallback {
  protocols: string[]
  supplier: string
  maxWireBytes: number | null
  maxOutputTokens: number | null
  streamRestriction: string | null
}

/** A cheaper route for single pictures of one size. */
export interface ConditionalImageRoute {
  size: string
  imageCount: number
  referenceImages: boolean
  protocol: string
  fallbackPolicy: string
  fallbackEnabled: boolean
  primarySupplier: string
  fallbackSupplier: string | null
}

export interface AdminModel extends Model, ModelCosts, ModelSupply {
  enabledRouteCount?: number | null
  singleRoute?: boolean
  upstreamModel: string
  /** Ids of the price groups that hold it. */
  groups: string[]
  lastStatusChange: ModelStatusChange | null
  conditionalFallback?: ConditionalFallback | null
  conditionalImage1024Route?: ConditionalImageRoute | null
}

/** Another name for a model; a model's own id always wins over an alias. */
export interface ModelAlias {
  alias: string
  modelId: string
  createdAt: string
}

export interface AdminModelGroup {
  id: string
  name: string
  description: string | null
  multiplierMicros: number
  visible: boolean
  isDefault: boolean
  sortOrder: number
  archivedAt: string | null
  models: { id: string; displayName: string }[]
  createdAt: string
  updatedAt: string
}

export interface UpstreamModels {
  names: string[]
  /** Which channels serve each upstream model. */
  channels: Record<string, string[]>
}
