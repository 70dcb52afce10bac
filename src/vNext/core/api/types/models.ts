export const MODEL_STATUSES = ['available', 'degraded', 'maintenance', 'offline'] as const
export type ModelStatus = (typeof MODEL_STATUSES)[number]

export type ModelCapability =
  | 'text'
  | 'vision'
  | 'image'
  | 'video'
  | 'tts'
  | 'files'
  | 'tools'
  | 'reasoning'
  | 'web_search'
  | 'video-image-ref'
  | 'video-image-only'
  | 'video-ratio-basic'
  | 'video-ratio-fixed'
  | 'video-ratio-image-auto'
  | 'video-audio-fixed'
  | 'video-audio-off'
  | `video-seconds-min-${number}`
  | `video-seconds-default-${number}`
  | `video-seconds-only-${number}`

export interface ModelPrices {
  inputPricePerMillionMicrounits: number
  outputPricePerMillionMicrounits: number
  cachedInputPricePerMillionMicrounits?: number | null
  /** Tokens written to the five-minute prompt cache. */
  cacheWritePricePerMillionMicrounits?: number | null
  /** Tokens written to the one-hour prompt cache. */
  cacheWrite1hPricePerMillionMicrounits?: number | null
  imagePricePerImageMicrounits?: number | null
  videoPricePerSecondMicrounits?: number | null
  ttsPricePerKcharMicrounits?: number | null
}

export interface Model extends ModelPrices {
  id: string
  displayName: string
  /** Who serves the model. */
  provider: string
  /** The group under which the picker lists it. */
  vendor: string | null
  description: string
  capabilities: ModelCapability[]
  priceVersion: string
  /** In tokens. */
  contextWindow: number
  status: ModelStatus
  imageRefSupported?: boolean
  enabledRouteCount?: number | null
  singleRoute?: boolean
  isDefault?: boolean
}

/** The areas of the product that each have a default model. */
export const MODEL_MODULES = ['chat', 'image', 'video', 'roleplay'] as const
export type ModelModule = (typeof MODEL_MODULES)[number]

export type DefaultModelIds = Record<ModelModule, string | null>

export interface ModelList {
  items: Model[]
  /** The chat default. */
  defaultModelId: string | null
  defaultModelIds: DefaultModelIds
}

/** A price group as users see it; its models carry prices with the multiplier already applied. */
export interface ModelGroupView {
  id: string
  name: string
  description: string | null
  /** 1,000,000 is the plain price. */
  multiplierMicros: number
  isDefault: boolean
  sortOrder: number
  models: Model[]
}

export interface ModelGroupList {
  /** Empty when there is no group at all. */
  defaultGroupId: string
  /** The account is bound to the listed groups and may use the models of all of them. */
  restricted: boolean
  items: ModelGroupView[]
}

/** A price group as it is stored. */
export interface ModelGroup {
  id: string
  name: string
  description: string | null
  multiplierMicros: number
  visible: boolean
  isDefault: boolean
  sortOrder: number
  modelIds: string[]
  archivedAt: string | null
  createdAt: string
  updatedAt: string
}

/** A group or similar record named inside another record. */
export interface NamedRef {
  id: string
  name: string
}

export interface Leaderboard {
  updatedAt: string
  source: string
  attributionUrl: string
  /** Built-in figures that were never refreshed. */
  isSeed: boolean
  models: LeaderboardModel[]
}

export interface LeaderboardModel {
  slug: string
  name: string
  shortName: string
  creatorName: string
  creatorSlug: string
  creatorCountry: string
  releaseDate: string
  isReasoning: boolean
  isOpenWeights: boolean
  intelligenceIndexIsEstimated: boolean
  intelligenceIndex: number | null
  codingIndex: number | null
  agenticIndex: number | null
  priceInputUsdPer1m: number | null
  priceOutputUsdPer1m: number | null
  priceBlendedUsdPer1m: number | null
  outputTokensPerSecond: number | null
  timeToFirstAnswerSeconds: number | null
  contextWindowTokens: number | null
}
