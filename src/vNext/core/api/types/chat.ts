import type { UsageRecord, Wallet } from './billing'

export type ConversationKind = 'chat' | 'roleplay'

/** What a conversation list can be narrowed to; divinations are role-play conversations of such a card. */
export type ConversationFilterKind = ConversationKind | 'divination'

export type RoleplayReplyLength = 'short' | 'standard' | 'long'

export interface Conversation {
  id: string
  title: string
  model: string
  archived: boolean
  pinned?: boolean
  /** Absent means chat. */
  kind?: ConversationKind
  /** Role-play: the card that is played. */
  characterId?: string
  /** The scene preset it was created from. */
  presetId?: string | null
  /** An example conversation. */
  demo?: boolean
  lastMessagePreview: string | null
  /** What compaction kept of the older messages. */
  contextSummary: string | null
  /** The last message folded into the summary; later ones are the live context. */
  contextFromMessageId: string | null
  systemPrompt: string | null
  /** How many recent messages travel as context; 0 for all, null for the default. */
  contextLimit: number | null
  temperature: number | null
  topP: number | null
  streamEnabled: boolean | null
  /** The price group chosen for this conversation. */
  modelGroupId: string | null
  /** Long-term memory is not used here. */
  memoryOff?: boolean
  /** Role-play: notes the player keeps. */
  roleplayMemory?: string | null
  /** Null is the standard length. */
  roleplayReplyLength?: Exclude<RoleplayReplyLength, 'standard'> | null
  /** Role-play: frozen by moderation; takes no new turns. */
  roleplayFrozenAt?: string | null
  createdAt: string
  updatedAt: string
}

export const MESSAGE_STATUSES = ['streaming', 'completed', 'failed', 'cancelled'] as const
export type MessageStatus = (typeof MESSAGE_STATUSES)[number]

/** How the web search of an answer went; "none" means that no search took place. */
export type SearchStatus = 'ok' | 'none' | 'unconfigured' | 'error'

export interface SearchSource {
  /** The n of the "[n]" marks in the answer. */
  index: number
  title: string
  url: string
}

/** A picture made inside an answer. */
export interface GeneratedImageRef {
  id: string
  url: string
  size: string
  mime: string
}

/** A stored picture of a question; `url` may be a data URL that shows at once. */
export interface ImageRef {
  id: string
  url: string
  dataUrl?: string
}

/** A picture of a question that only this device has so far. */
export interface OutgoingImage {
  dataUrl: string
}

/** A file or link as a message stores and shows it; its extracted text is not kept. */
export interface FileDescriptor {
  name: string
  /** Content type, the kind of reader that extracted it, or "link". */
  type: string
  /** Length of the extracted text. */
  chars: number
  url?: string
  /** The document itself, where it was uploaded for editing. */
  docFileId?: string
}

/** A file or fetched web page as a question sends it. */
export interface AttachmentFile {
  name: string
  type: string
  text: string
  url?: string
  docFileId?: string
}

/** A question with its attachments. */
export interface AttachmentContent {
  text: string
  images?: ImageRef[]
  files?: FileDescriptor[]
}

/** An answer that consists of pictures. */
export interface GeneratedImageContent {
  text: string
  genImages: GeneratedImageRef[]
}

export type MessageContent = string | AttachmentContent | GeneratedImageContent

export type StateboardValue =
  string | number | boolean | null | StateboardValue[] | { [label: string]: StateboardValue }

/** The status board of a script: the labels and their order are the model's own. */
export type Stateboard = Record<string, StateboardValue>

export interface ChatMessage {
  id: string
  conversationId: string
  role: 'user' | 'assistant' | 'system' | 'tool'
  content: MessageContent
  status: MessageStatus
  /** The answering model; null on questions. */
  model: string | null
  requestId: string | null
  usage: UsageRecord | null
  reasoning?: string
  sources?: SearchSource[]
  searchStatus?: SearchStatus
  stateboard?: Stateboard
  createdAt: string
}

export interface ContextInsight {
  /** Tokens of the platform's own prompt. */
  platformPromptTokens: number
  inputTokens: number
  cachedInputTokens: number
  /** How many answers were counted. */
  sampleCount: number
  cacheHitRatePct: number | null
  cacheSavedPct: number | null
}

export interface SearchHit {
  messageId: string
  conversationId: string
  conversationTitle: string
  role: 'user' | 'assistant'
  snippet: string
  createdAt: string
}

export interface CompactionResult {
  conversationId: string
  summary: string
  /** How many messages were folded into the summary. */
  compactedCount: number
  usage: UsageRecord
  wallet: Wallet
  conversation: Conversation
}

/** A web page as plain text. */
export interface FetchedPage {
  url: string
  title: string
  text: string
  truncated: boolean
  bytes: number
}

export type ReasoningEffort = 'off' | 'low' | 'medium' | 'high'

/** One turn of a chat. */
export interface ChatStreamRequest {
  conversationId: string
  model: string
  /** The question; empty when an answer is asked for again. */
  content: string
  /** The stored answer to write again. */
  regenerateOfMessageId?: string
  /** The stored question that failed and is asked again. */
  retryOfMessageId?: string
  /** Which pictures and files of the failed question the user kept. */
  retryImageIndexes?: number[]
  retryFileIndexes?: number[]
  /** The request that failed; the retry is refused when the question has moved on since. */
  retryExpectedRequestId?: string
  memoryOff?: true
  /** The price group. */
  group?: string
  /** The model edits the attached picture. */
  imageEdit?: true
  images?: OutgoingImage[]
  files?: AttachmentFile[]
  webSearch?: true | 'auto'
  /** Minutes east of UTC. */
  tzOffset: number
  temperature?: number
  topP?: number
  contextLimit?: number
  reasoningEffort?: ReasoningEffort
}
