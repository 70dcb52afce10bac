import type { UsageRecord, Wallet } from './billing'
import type { Conversation } from './chat'
import type { DivinationKind } from './divination'

export const ROLE_CARD_TYPES = ['character', 'script'] as const
export type RoleCardType = (typeof ROLE_CARD_TYPES)[number]

export type RoleCardStatus = 'published' | 'hidden'

export type RoleplayMedium = 'avatar' | 'portrait' | 'greeting'

export interface RoleplayStatus {
  /** The other three gates are closed whenever this one is. */
  enabled: boolean
  scriptsEnabled: boolean
  ugcUploadEnabled: boolean
  ugcPublishEnabled: boolean
  /** The adult confirmation is on file. */
  attested: boolean
  voices: string[]
  tts: { available: boolean; pricePerKcharMicrounits: number; maxChars: number }
  /** Empty allows every model. */
  allowedModels: string[]
  defaultModel: string | null
  /** The user's own choice. */
  preferredModel: string | null
  preferredModelUnavailable: string | null
  /** One line about each model, by model id. */
  modelBlurbs: Record<string, string>
}

/** A character or script as everybody sees it. */
export interface RoleCard {
  id: string
  type: RoleCardType
  name: string
  intro: string | null
  tags: string[]
  voiceId: string | null
  /** Null for characters. */
  wordCount: number | null
  official: boolean
  avatarUrl: string | null
  portraitUrl: string | null
  greetingAudioUrl: string | null
  createdAt: string
  divinationKind: DivinationKind | null
  playerCount: number
  favoriteCount: number
  favorited: boolean
  allowedModels?: string[]
}

export interface RoleCardDetail extends RoleCard {
  /** The beginning of the description. */
  descriptionPreview: string | null
  firstMes: string | null
  scenario: string | null
}

/** The machine's verdict on texts and pictures of a card; "flag" asks for a second look. */
export type ReviewAction = 'pass' | 'flag' | 'block'

export interface ReviewFinding {
  action: Exclude<ReviewAction, 'pass'>
  category: string
  term: string
  /** Places in the field's text, `end` exclusive. */
  spans: { start: number; end: number }[]
}

export interface ReviewField {
  /** The card's field, or "lore.0.name" and the like for entries of its world book. */
  field: string
  action: Exclude<ReviewAction, 'pass'>
  findings: ReviewFinding[]
}

export interface CardReview {
  action: ReviewAction
  fields: ReviewField[]
}

export type PublishRequestStatus = 'pending' | 'approved' | 'rejected' | 'withdrawn'

/** A wish to publish a script, as its owner sees it. */
export interface OwnPublishRequest {
  id: string
  status: PublishRequestStatus
  /** The reviewer's note. */
  note: string | null
  createdAt: string
  handledAt: string | null
}

/** A card as its owner sees it. */
export interface OwnerRoleCard extends RoleCardDetail {
  description: string | null
  mesExample: string | null
  scriptText: string | null
  status: RoleCardStatus
  review: CardReview | null
  publishRequest: OwnPublishRequest | null
  updatedAt: string
}

/** The answer to a change that the machine reviewed at once. */
export interface ReviewedRoleCard extends OwnerRoleCard {
  reviewAction: ReviewAction
}

/** When an entry of the world book comes up: always, at one of its words, or with a character on stage. */
export const LORE_MODES = ['constant', 'keyword', 'presence'] as const
export type LoreMode = (typeof LORE_MODES)[number]

export interface LoreEntry {
  id: string
  characterId: string
  name: string
  content: string
  mode: LoreMode
  keywords: string[]
  enabled: boolean
  sortOrder: number
  createdAt: string
  updatedAt: string
}

export interface RoleplayStart {
  conversation: Conversation
  character: RoleCard
}

export interface TimelineSegment {
  id: string
  /** Rises with every segment. */
  seq: number
  summary: string
  /** How many turns were folded. */
  floorCount: number
  createdAt: string
}

export interface TimelineResult {
  conversationId: string
  segment: TimelineSegment
  /** Segments dropped to make room. */
  evictedSeqs: number[]
  segments: TimelineSegment[]
  usage: UsageRecord
  wallet: Wallet
  conversation: Conversation
}

export interface RoleplayMemoryDraft {
  conversationId: string
  draft: string
  usage: UsageRecord
  wallet: Wallet
}

export interface TtsAudio {
  id: string
  url: string
  mime: string
  charCount: number
  costMicrounits: number
  /** The clip existed already and cost nothing anew. */
  cached: boolean
}

export interface TtsResult {
  audio: TtsAudio
  wallet: Wallet
}
