/*
 * Describes the bodies and list filters that the admin console sends; there are only types, so
 * nothing here runs or checks a value at run time. Inputs carry what a new record needs, and many
 * patches are derived from them with Partial, so a field added to such an input becomes patchable
 * too. List filters build on PageQuery. PriceGuardOverride is mixed into the three inputs that can
 * set sale prices or multipliers.
 */
import type { PresetStatus, VideoSampleStatus } from './adminContent'
import type { ModelCosts } from './adminModels'
import type { BlocklistAction, BlocklistEntry, ModerationAction, ModerationKind } from './adminSafety'
import type { UpstreamBalanceCurrency, UpstreamBalanceKind, WebSearchProvider } from './adminServices'
import type {
  SupplierAdapterType,
  SupplierMatchMethod,
  SupplierSourceType,
  SupplierUsage,
} from './adminSuppliers'
import type { LedgerEntryType, RechargeOrderStatus, RequestSource, UsageStatus } from './billing'
import type { ModelCapability, ModelPrices, ModelStatus } from './models'
import type { PageQuery } from './paging'
import type { SuggestionCategory } from './presets'
import type { CharacterInput, PresetInput } from './requests'
import type { RoleCardStatus, RoleCardType } from './roleplay'
import type { VideoRatio, VideoSampleMode } from './studio'

export interface ErasureClaim {
  dueAt: string
  /** Take it over from the administrator who has it. */
  takeover?: boolean
}

export interface ErasureExecution {
  /** The request's id, typed again. */
  confirmationId: string
  note: string
}

export interface AutoProbeInput {
  enabled: boolean
  intervalMinutes: number
  timeoutRetry?: boolean
}

/** Lets a price below cost or floor pass. */
export interface PriceGuardOverride {
  allowBelowCost?: boolean
}

/**
 * Leaves the image price out because ModelInput declares it by hand, next to its second name.
 */
type SalePrices = Omit<ModelPrices, 'imagePricePerImageMicrounits'>

/** A field left out keeps its stored value; null clears it. */
export interface ModelInput
  extends Partial<{ [Price in keyof SalePrices]: number | null }>,
    Partial<ModelCosts>,
    PriceGuardOverride {
  /**
   * The name and the status are the only required fields, so a request that changes one price
   * still has to carry both.
   */
  displayName: string
  status: ModelStatus
  vendor?: string | null
  description?: string | null
  capabilities?: ModelCapability[]
  upstreamModel?: string | null
  contextWindow?: number | null
  priceVersion?: string
  /** The price that the stored model calls `imagePricePerImageMicrounits`. */
  imagePriceMicrounits?: number | null
  /** The same price under the name that the model's record has. */
  imagePricePerImageMicrounits?: number | null
}

/** A new group needs its name and multiplier. */
export interface ModelGroupInput extends PriceGuardOverride {
  name?: string
  description?: string | null
  multiplierMicros?: number
  visible?: boolean
  sortOrder?: number
  /** Model ids. */
  models?: string[]
}

export interface SupplierSiteInput {
  name: string
  id?: string
  baseUrl?: string | null
  adapterType?: SupplierAdapterType
  unitLabel?: string
  unitSymbol?: string
  ratioBaseMicrounitsPerMillionTokens?: number
  staleAfterHours?: number
  enabled?: boolean
  notes?: string | null
}

export interface SupplierSitePatch extends Partial<Omit<SupplierSiteInput, 'id'>> {
  /**
   * Takes a group's externalId, the station's own id, and not the id of the SupplierSiteGroup
   * record.
   */
  syncGroupExternalId?: string | null
}

export interface SupplierTopupPlanInput {
  name: string
  /**
   * Counted in paidCurrency, while the landed cost is in yuan. Landed cost divided by credit gives
   * the yuan price of one station unit: 70000000 landed for 100000000 credited is 0.7 yuan.
   */
  paidAmountMicrounits: number
  landedCnyMicrounits: number
  creditedStationMicrounits: number
  id?: string
  paidCurrency?: string
  isDefault?: boolean
  validFrom?: string | null
  validTo?: string | null
  notes?: string | null
}

export interface SupplierTopupPlanPatch extends Partial<Omit<SupplierTopupPlanInput, 'id'>> {
  archivedAt?: string | null
}

export interface SupplierSiteGroupInput {
  externalId: string
  id?: string
  name?: string
  multiplierMicros?: number
  eligible?: boolean
}

/**
 * Only the id is dropped, so a patch can still change externalId, the value by which sites and
 * price rows name the group.
 */
export interface SupplierSiteGroupPatch extends Partial<Omit<SupplierSiteGroupInput, 'id'>> {
  archivedAt?: string | null
}

export interface SupplierMappingInput {
  siteId: string
  externalModelId: string
  canonicalModelId: string | null
  matchMethod?: SupplierMatchMethod | null
  confidenceMicros?: number | null
  markupMicros?: number | null
}

export interface SupplierImportInput {
  /**
   * The type does not tie this to the fields below: 'new_api_public' goes with url and the manual
   * types with content, but the compiler accepts both or neither.
   */
  sourceType: SupplierSourceType
  /** A public price address on the site's own origin. */
  url?: string
  /** Pasted CSV or JSON. */
  content?: string
}

export interface SupplierComparisonInput {
  canonicalModelId: string
  usage: SupplierUsage
  siteIds?: string[]
  /** Top-up plan by site. */
  topupPlanOverrides?: Record<string, string>
}

export interface PriceSyncCommit {
  /**
   * No prices are sent, only the preview and the models to apply from it. Previews expire, and a
   * model can still come back as skipped with 'price_drifted'.
   */
  previewId: string
  modelIds: string[]
}

export interface WebSearchKeyInput {
  provider: WebSearchProvider
  apiKey: string
}

export interface WebSearchQuotaInput {
  provider: WebSearchProvider
  remaining: number
}

/** A field left out keeps its stored value; null clears it. */
export interface UpstreamBalanceInput {
  name?: string
  kind?: UpstreamBalanceKind
  baseUrl?: string | null
  /**
   * UpstreamBalance returns only hasCredential and a suffix, so an editor cannot send the stored
   * value back. Leave the field out unless a new one was typed, because null clears it.
   */
  credential?: string | null
  amountMicrounits?: number | null
  currency?: UpstreamBalanceCurrency
  /**
   * Both factors are in millionths, so their product must be divided by 1000000: an amount of
   * 50000000 at 800000 per unit is worth 40000000, or 40 yuan.
   */
  cnyPerUnitMicrounits?: number | null
  quotaPerUnit?: number | null
  note?: string | null
}

export interface WalletAdjustmentInput {
  userId: string
  /** Signed. */
  amountMicrounits: number
  reason: string
  /** The balance that the administrator saw; refused when it has moved since. */
  expectedCurrentMicrounits?: number
}

export interface AdminRechargeOrderQuery extends PageQuery {
  /** Matches order numbers and e-mail addresses. */
  query?: string | undefined
  /**
   * The explicit undefined lets callers pass an unset filter as a property even under
   * exactOptionalPropertyTypes.
   */
  status?: RechargeOrderStatus | '' | undefined
}

export interface RechargeCodesInput {
  amountMicrounits: number
  quantity: number
  expiresAt?: string | null
  note?: string | null
  /** At most one of the two says what a buyer pays. */
  paidAmountMicrounits?: number
  bonusMultiplier?: number
}

export interface AdminLedgerQuery extends PageQuery {
  type?: LedgerEntryType | '' | undefined
  query?: string | undefined
  userId?: string | undefined
  from?: string | undefined
  to?: string | undefined
}

export interface AnomalyQuery extends PageQuery {
  source?: RequestSource | '' | undefined
  query?: string | undefined
}

export interface ModerationQuery extends PageQuery {
  kind?: ModerationKind | '' | undefined
  /** "attention" is everything but a pass. */
  action?: ModerationAction | 'attention' | '' | undefined
  userId?: string | undefined
  query?: string | undefined
}

export interface ModerationSettingsPatch {
  promptBlockEnabled?: boolean
  /**
   * Works apart from the switch above: with promptBlockEnabled false, a category listed here still
   * refuses its hits.
   */
  hardBlockCategories?: string[]
}

export interface BlocklistCategoryRef {
  category: string
  action: BlocklistAction
}

export interface BlocklistCategoryInput extends BlocklistCategoryRef {
  entries: BlocklistEntry[]
}

export interface AdminUsageQuery extends PageQuery {
  query?: string | undefined
  userId?: string | undefined
  status?: UsageStatus | '' | undefined
  /**
   * 'internal' exists only as a filter value here; RequestSource, the type of UsageRecord.source,
   * does not include it.
   */
  source?: RequestSource | 'internal' | '' | undefined
}

export interface AuditQuery extends PageQuery {
  action?: string | undefined
}

export interface InviteInput {
  label?: string | null
  maxUses?: number
  expiresAt?: string | null
  modelGroupIds?: string[]
  /** Generated when none is given. */
  code?: string
}

export interface ReferralConfigInput {
  inviteeBonusMicrounits?: number
  inviterRebatePercent?: number
  inviterRebateMinMicrounits?: number
  inviterRebateMaxMicrounits?: number
  shareText?: string
  adminInviterCap?: number
  perIpDailyCap?: number
}

/** An announcement or a notice. */
export interface BroadcastInput {
  content: string
  title?: string | undefined
  /** A data URL. */
  image?: string | undefined
}

export interface SuggestionInput {
  text: string
  prompt?: string | null
  category: SuggestionCategory
  startsAt?: string | null
  endsAt?: string | null
}

export interface AdminPresetInput extends PresetInput {
  sortOrder?: number
  status?: PresetStatus
}

/**
 * The kind cannot be patched. Omit does not check its key, so if PresetInput renamed kind, this
 * would still compile and let the renamed field through.
 */
export type AdminPresetPatch = Partial<Omit<AdminPresetInput, 'kind'>>

export interface CheckinConfigInput {
  /** The revision that the editor started from. */
  expectedRevision: string
  enabled?: boolean
  dailyMicrounits?: number
  day7Multiplier?: number
  budgetMonthlyMicrounits?: number
  perIpDailyCap?: number
}

export interface VideoSampleInput {
  title: string
  prompt: string
  modelDisplayName: string
  durationSeconds: number
  mode?: VideoSampleMode
  modelId?: string | null
  ratio?: VideoRatio | null
  generateAudio?: boolean
  sortOrder?: number
}

export interface VideoSamplePatch extends Partial<VideoSampleInput> {
  /**
   * Only the patch has a status, so a sample cannot be created with one.
   */
  status?: VideoSampleStatus
}

export interface RoleplaySettingsPatch extends PriceGuardOverride {
  enabled?: boolean
  scriptsEnabled?: boolean
  ugcUploadEnabled?: boolean
  ugcPublishEnabled?: boolean
  /**
   * This price is what the inherited allowBelowCost applies to; RoleplaySettings reports its cost
   * and floor.
   */
  ttsPricePerKcharMicrounits?: number
  fuseEnabled?: boolean
  fuseStrikeThreshold?: number
  /**
   * Counts frozen conversations, not strikes: fuseStrikeThreshold freezes a conversation first,
   * and enough frozen ones then hide the card.
   */
  fuseCardThreshold?: number
  /**
   * An empty list allows every model, so clearing it opens access instead of closing it.
   */
  allowedModels?: string[]
  defaultModel?: string | null
  modelBlurbs?: Record<string, string>
}

export interface RoleCardQuery extends PageQuery {
  q?: string | undefined
  status?: RoleCardStatus | '' | undefined
}

export interface AdminRoleCardInput extends CharacterInput {
  type?: RoleCardType
  scriptText?: string | null
  sortOrder?: number
}

/**
 * Unlike AdminPresetPatch, this omits nothing, so the card's type stays patchable.
 */
export interface AdminRoleCardPatch extends Partial<AdminRoleCardInput> {
  status?: RoleCardStatus
}

export type RoleCardBatchAction = 'publish' | 'hide' | 'delete'
