import type { PersonRef } from './adminUsers'
import type {
  CardReview,
  LoreEntry,
  OwnerRoleCard,
  PublishRequestStatus,
  RoleCardStatus,
  RoleCardType,
} from './roleplay'

export interface RoleplaySettings {
  enabled: boolean
  scriptsEnabled: boolean
  ugcUploadEnabled: boolean
  ugcPublishEnabled: boolean
  ttsPricePerKcharMicrounits: number
  ttsModel: string | null
  /** Empty allows every model. */
  allowedModels: string[]
  defaultModel: string | null
  /** One line about each model, by model id. */
  modelBlurbs: Record<string, string>
  /** The fuse freezes conversations that draw too many strikes. Absent means on. */
  fuseEnabled?: boolean
  fuseStrikeThreshold: number
  /** Frozen conversations that hide their card. */
  fuseCardThreshold?: number
  ttsCostPerKcharMicrounits?: number | null
  ttsPriceFloorMicrounits?: number | null
  voices: string[]
  ttsConfigured: boolean
}

export interface RoleplayOverview {
  characters: { published: number; hidden: number }
  scripts: { published: number; hidden: number; ugc: number }
  pendingRequests: number
  attestedUsers: number
  moderation7d: { flagged: number; blocked: number }
  tts: { count: number; revenueMicrounits: number }
  fuse: { frozenConversations: number; frozen24h: number; cardsHidden24h: number }
  settings: RoleplaySettings
}

export interface AdminRoleCard extends OwnerRoleCard {
  sortOrder: number
  /** Null for official cards. */
  owner: PersonRef | null
  avatarMime: string | null
  portraitMime: string | null
  greetingAudioMime: string | null
}

export interface AdminRoleCardPage {
  items: AdminRoleCard[]
  nextCursor: string | null
  total?: number
}

/** A script that waits to be published, with all that the reviewer reads. */
export interface PublishRequest {
  id: string
  userId: string
  status: PublishRequestStatus
  note: string | null
  createdAt: string
  handledAt: string | null
  review: CardReview | null
  user: PersonRef
  /** Null when the script was deleted. */
  content: {
    id: string
    name: string
    type: RoleCardType
    wordCount: number | null
    status: RoleCardStatus
  } | null
  coverUrl?: string | null
  scriptText: string | null
  firstMes: string | null
  intro: string | null
  tags: string[]
  scenario: string | null
  lore?: LoreEntry[]
}

export interface FrozenConversation {
  conversationId: string
  title: string
  characterName: string | null
  strikes: number
  frozenAt: string
  userId: string
  userEmail: string
  userDisplayName: string | null
}

export interface BatchOutcome {
  id: string
  ok: boolean
  error?: string
}
