import type {
  ActiveModelStats,
  ActiveUserStats,
  AdminAnnouncement,
  AdminFeedbackItem,
  AdminLedgerEntry,
  AdminModel,
  AdminNotice,
  AdminOverview,
  AdminPreset,
  AdminRechargeOrder,
  AdminUsageRecord,
  AdminUser,
  AdminVideoSample,
  Anomaly,
  ApiKey,
  AuditEntry,
  BlocklistEntry,
  CardReview,
  ChatMessage,
  CheckinConfig,
  ComposeTask,
  Conversation,
  DeviceSession,
  DivinationKind,
  FeedbackReply,
  FrozenConversation,
  GalleryImage,
  Invite,
  LedgerEntry,
  LoreEntry,
  Memory,
  MemorySettings,
  Model,
  ModelAlias,
  ModelFailureStats,
  ModelGroup,
  ModelStatusChange,
  ModeratedConversation,
  ModerationEvent,
  OpsAlert,
  OwnPublishRequest,
  PriceSyncPreview,
  PublishRequest,
  RechargeChannelId,
  RechargeCodeBatch,
  RechargeOrder,
  RechargePackage,
  ReferralConfig,
  RoleCardStatus,
  RoleCardType,
  RoleplaySettings,
  Suggestion,
  SuggestionAutogenStatus,
  SupplierImportPreview,
  SupplierModelMapping,
  SupplierPrice,
  SupplierPriceRow,
  SupplierPriceSnapshot,
  SupplierSite,
  SupplierSiteGroup,
  SupplierTopupPlan,
  TimelineSegment,
  TtsAudio,
  UpstreamBalance,
  UsageRecord,
  User,
  VideoItem,
  VideoReference,
  VideoSeries,
  VideoTask,
  Wallet,
  WebSearchKeyState,
  WebSearchProvider,
  WebSearchQuota,
} from '../../core/api/types'

/**
 * Everything the demo backend remembers. It is built once per client and lives as long as the page.
 * Each slice has one owner among the domains; the others change it through the owner's functions.
 */
export interface DemoState
  extends MoneySlice,
    CatalogueSlice,
    KeysSlice,
    TalksSlice,
    WorksSlice,
    PeopleSlice,
    PoliciesSlice,
    DeskSlice,
    ModerationSlice,
    InboxSlice,
    ContentSlice,
    MemorySlice,
    SupplySlice,
    SupplierSlice,
    RoleplaySlice {}

// ---- money ----

export interface MoneySlice {
  wallet: Wallet
  /** Newest first. */
  ledger: LedgerEntry[]
  /** Newest first. */
  usage: UsageRecord[]
  /** The orders that the user sees, newest first. */
  userRechargeOrders: RechargeOrder[]
  /** The payments of the orders created during this visit, by order number. */
  rechargeOrders: Map<string, RechargePayment>
  /** The demo recharge code has been used. */
  redeemed: boolean
  /** Oldest first. */
  checkins: CheckinRecord[]
}

/** A running simulated payment. */
export interface RechargePayment {
  pack: RechargePackage
  polls: number
  channel: RechargeChannelId
  credited: boolean
}

export interface CheckinRecord {
  /** The business day, "YYYY-MM-DD". */
  day: string
  amountMicrounits: number
  /** 1 to 7. */
  streak: number
}

// ---- model catalogue ----

export interface CatalogueSlice {
  /** In catalogue order. */
  models: StoredModel[]
  modelStatusChanges: Map<string, ModelStatusChange>
  /** The image and video defaults; the chat default is the model's own `isDefault`. */
  moduleDefaults: { image: string | null; video: string | null }
  modelAliases: ModelAlias[]
  /** In creation order. */
  modelGroups: ModelGroup[]
  /** The markup that price floors and a price sync start from; 1,000,000 is ×1. */
  priceSyncDefaultMarkupMicros: number
}

/** A catalogue model with what only operators see. Seeded models lack the costs nobody registered. */
export type StoredModel = Model & Partial<Omit<AdminModel, keyof Model | 'groups' | 'lastStatusChange'>>

// ---- developer keys ----

export interface KeysSlice {
  /** Newest first. */
  apiKeys: ApiKey[]
  /** The whole key by key id, where it was kept. */
  keySecrets: Map<string, string>
  leaderboardRefreshedAt: string | null
}

// ---- conversations ----

export interface TalksSlice {
  conversations: Conversation[]
  /** By conversation id, oldest message first. */
  messages: Map<string, ChatMessage[]>
  /** Numbers the chat replies and compactions of this visit. */
  chatSeq: number
}

// ---- images and videos ----

export interface WorksSlice {
  /** Newest first, like every list of this slice. */
  gallery: GalleryImage[]
  videos: VideoItem[]
  videoTasks: VideoTaskEntry[]
  videoRefs: VideoReference[]
  videoSeries: VideoSeries[]
  composeTasks: ComposeTaskEntry[]
}

export interface VideoTaskEntry {
  task: VideoTask
  polls: number
  /** The poll that finishes the task. */
  doneAfter: number
  /** The reference image it was made from. */
  refId?: string
}

export interface ComposeTaskEntry {
  task: ComposeTask
  polls: number
  doneAfter: number
  dubCost: number
}

// ---- people ----

export interface PeopleSlice {
  me: User
  sessions: DeviceSession[]
  adminUsers: AdminUser[]
  adminInvites: Invite[]
}

// ---- campaign policies ----

export interface PoliciesSlice {
  referralConfig: ReferralConfig
  checkinPolicy: CheckinPolicy
  /** Raised by every change of the check-in policy. */
  checkinRevision: number
}

export type CheckinPolicy = Pick<
  CheckinConfig,
  'enabled' | 'dailyMicrounits' | 'day7Multiplier' | 'budgetMonthlyMicrounits' | 'perIpDailyCap'
>

// ---- the operators' desk ----

export interface DeskSlice {
  homeFigures: HomeFigures
  adminLedger: AdminLedgerEntry[]
  adminUsage: AdminUsageRecord[]
  anomalies: Anomaly[]
  auditLogs: AuditEntry[]
  /** Newest first. */
  batches: RechargeCodeBatch[]
  adminRechargeOrders: AdminRechargeOrder[]
  opsAlerts: OpsAlert[]
}

/** What the admin home tells of the last 24 hours. No operation counts it anew. */
export interface HomeFigures {
  overview: AdminOverview
  activeUsers: ActiveUserStats
  activeModels: ActiveModelStats
  errors: ModelFailureStats
}

// ---- moderation ----

export interface ModerationSlice {
  moderationEvents: ModerationEvent[]
  /** The reviewed transcripts by conversation id. */
  moderationConversations: Map<string, ModerationTranscript>
  promptBlockEnabled: boolean
  hardBlockCategories: string[]
  /** The operators' own word lists, by action and category joined with ":". */
  blocklistOverrides: Map<string, BlocklistEntry[]>
}

export type ModerationTranscript = Pick<ModeratedConversation, 'conversation' | 'messages'>

// ---- feedback, notices, announcements ----

export interface InboxSlice {
  /** Newest first. */
  feedback: StoredFeedback[]
  /** Screenshots as data URLs, by feedback id. */
  feedbackShots: Map<string, string>
  /** Diagnostics reports as JSON text, by feedback id. */
  feedbackDiag: Map<string, string>
  /** In posting order, by feedback id. */
  feedbackReplies: Map<string, FeedbackReply[]>
  /** Times up to which something was seen; the empty text is before everything. */
  userFeedbackSeenAt: string
  adminFeedbackSeenAt: string
  userNoticesSeenAt: string
  /** The feedback ids each administrator has marked seen, by administrator id. */
  adminFeedbackReads: Map<string, Set<string>>
  /** Newest first. */
  notices: AdminNotice[]
  /** Newest first. */
  announcements: AdminAnnouncement[]
  /** The announcements the user has confirmed. */
  announcementAcks: Set<string>
}

/** A feedback item as it is kept; the reply figures are counted when it is listed. */
export type StoredFeedback = Omit<AdminFeedbackItem, 'replyCount' | 'lastReplyAt'>

// ---- suggestions and video samples ----

export interface ContentSlice {
  suggestions: Suggestion[]
  suggestionAutogen: Omit<SuggestionAutogenStatus, 'autoActiveCount'>
  /** Numbers the generated suggestions. */
  suggestionAutoSeq: number
  videoSamples: AdminVideoSample[]
}

// ---- memories and presets ----

export interface MemorySlice {
  /** The newest is put in front. */
  memories: Memory[]
  memorySettings: MemorySettings
  /** How many messages the last extraction had seen, by conversation id. */
  memoryCursors: Map<string, number>
  presets: StoredPreset[]
}

export type StoredPreset = AdminPreset & {
  /** Always equal to `defaultModel`. */
  defaultModelId: string | null
}

// ---- web search and upstream balances ----

export interface SupplySlice {
  webSearchActive: WebSearchProvider
  webSearchProviders: Record<WebSearchProvider, WebSearchKeyState>
  /** What the one provider that knows its own quota reports. */
  webSearchQuotaOfficial: { plan: string; limit: number; usage: number }
  webSearchQuotaManual: Partial<Record<WebSearchProvider, NonNullable<WebSearchQuota['manual']>>>
  upstreamBalances: UpstreamBalance[]
}

// ---- supplier prices ----

export interface SupplierSlice {
  supplierSites: SupplierSite[]
  supplierTopupPlans: SupplierTopupPlan[]
  supplierSiteGroups: SupplierSiteGroup[]
  supplierModelMappings: SupplierModelMapping[]
  /** Newest first. */
  supplierSnapshots: SupplierPriceSnapshot[]
  /** The rows of every snapshot, old ones included. */
  supplierPrices: SupplierPriceRow[]
  supplierImportPreviews: Map<string, StoredImportPreview>
  priceSyncPreviews: Map<string, PriceSyncPreview>
}

export interface StoredImportPreview {
  preview: SupplierImportPreview
  rows: SupplierPrice[]
}

// ---- role-play ----

export interface RoleplaySlice {
  roleplay: RoleplayState
  /** Uploaded pictures and greetings as data URLs, by card id and kind joined with ":". */
  roleplayMedia: Map<string, string>
}

export interface RoleplayState {
  settings: StoredRoleplaySettings
  /** When the user confirmed being an adult. */
  attestedAt: string | null
  modelPreference: string | null
  /** A new card goes first. */
  cards: StoredCard[]
  /** Newest first. */
  publishRequests: PublishRequest[]
  /** The clip made for a reply, by message id. */
  ttsByMessage: Map<string, TtsAudio>
  favorites: Set<string>
  /** How many users have played a card. */
  players: Map<string, number>
  /** Favourites by other users. */
  favoriteSeeds: Map<string, number>
  playedByMe: Set<string>
  /** By card id, in creation order. */
  lore: Map<string, LoreEntry[]>
  /** By conversation id, in the order of `seq`. */
  timeline: Map<string, TimelineSegment[]>
  frozen: FrozenConversation[]
}

export type StoredRoleplaySettings = Required<
  Omit<RoleplaySettings, 'ttsCostPerKcharMicrounits' | 'ttsPriceFloorMicrounits' | 'voices' | 'ttsConfigured'>
>

export interface StoredCard {
  id: string
  type: RoleCardType
  /** Null for official cards. */
  userId: string | null
  name: string
  intro: string | null
  description: string
  scenario: string | null
  firstMes: string
  mesExample: string | null
  /** Scripts only. */
  scriptText: string | null
  /** Code points of the script text; 0 without one. */
  wordCount: number
  tags: string[]
  voiceId: string | null
  status: RoleCardStatus
  /** Lower comes first. */
  sortOrder: number
  review: CardReview | null
  /** The latest request to publish it. */
  publishRequest: OwnPublishRequest | null
  createdAt: string
  updatedAt: string
  divinationKind?: DivinationKind
  allowedModels?: string[]
}
