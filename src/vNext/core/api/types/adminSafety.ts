import type { UserRef } from './adminUsers'
import type { AppPlatform } from './inbox'

export interface AdminFeedbackItem {
  id: string
  userId: string
  userEmail: string | null
  content: string
  appVersion: string | null
  platform: AppPlatform | null
  userAgent: string | null
  hasDiag?: boolean
  hasScreenshot?: boolean
  createdAt: string
  replyCount: number
  lastReplyAt: string | null
}

export interface FeedbackReply {
  id: string
  content: string
  createdAt: string
  authorEmail: string | null
}

export const MODERATION_KINDS = ['chat', 'imggen', 'image_edit', 'video', 'roleplay', 'docedit'] as const
export type ModerationKind = (typeof MODERATION_KINDS)[number]

export type ModerationAction = 'block' | 'flag' | 'pass'

/** A stored picture named inside a moderation record. */
export interface ModeratedImage {
  id: string
  mime: string
}

/** One decision of the content filter. */
export interface ModerationEvent {
  id: string
  kind: ModerationKind
  action: ModerationAction
  /** The text that was checked. */
  content: string
  /** The category and the entry that decided; null for a pass. */
  category: string | null
  term: string | null
  matched: string[]
  modelId: string | null
  conversationId: string | null
  requestId: string | null
  createdAt: string
  user: UserRef
  images: ModeratedImage[]
}

export interface ModerationSummary {
  hours: number
  total: number
  flagged: number
  blocked: number
  byKind: Record<ModerationKind, number>
}

export interface ModerationSettings {
  /** The master switch. */
  promptBlockEnabled: boolean
  /** Categories that refuse their hits whatever the master switch says. */
  hardBlockCategories: string[]
  blockCategories: { category: string; termCount: number }[]
}

export type BlocklistAction = Exclude<ModerationAction, 'pass'>

/** A word, or words that must all occur. */
export type BlocklistEntry = string | string[]

export interface BlocklistCategory {
  category: string
  action: BlocklistAction
  termCount: number
  defaultTermCount: number
  customized: boolean
  entries: BlocklistEntry[]
}

export interface Blocklist {
  categories: BlocklistCategory[]
}

export interface ModeratedConversationItem {
  id: string
  title: string
  archived: boolean
  updatedAt: string
}

export interface ModeratedMessage {
  id: string
  role: 'user' | 'assistant' | 'system' | 'tool'
  text: string
  /** Pictures the user attached, also those without a stored copy. */
  imageCount: number
  images: ModeratedImage[]
  /** File names. */
  files: string[]
  /** Pictures the model made. */
  genImages: ModeratedImage[]
  modelId: string | null
  status: string
  createdAt: string
}

export interface ModeratedConversation {
  conversation: ModeratedConversationItem & { user: UserRef }
  /** Oldest first. */
  messages: ModeratedMessage[]
  /** Older messages were left out. */
  messagesTruncated: boolean
}

/** A video job, or a submission that was refused before there was one. */
export interface ModeratedVideo {
  id: string
  kind: 'task' | 'rejected'
  modelId: string | null
  prompt: string | null
  seconds: number | null
  status: 'succeeded' | 'processing' | 'rejected' | 'failed'
  errorCode: string | null
  errorMessage: string | null
  costMicrounits: number | null
  videoId: string | null
  seriesId: string | null
  createdAt: string
  completedAt: string | null
}
