import type { UsageRecord, Wallet } from './billing'
import type { GeneratedImageRef, SearchSource, SearchStatus, Stateboard } from './chat'

interface StreamEventBase {
  /** The server's id of the running request; `chat.cancel` takes it. */
  requestId: string
  /** Position within the request. */
  sequence: number
}

export interface TextStreamEvent extends StreamEventBase {
  /** The next piece of the answer, or of the model's reasoning. */
  type: 'delta' | 'reasoning'
  text: string
}

export interface UsageStreamEvent extends StreamEventBase {
  type: 'usage'
  usage: UsageRecord
}

/** Keeps the connection alive. */
export interface HeartbeatStreamEvent extends StreamEventBase {
  type: 'heartbeat'
}

export interface CompletedStreamEvent extends StreamEventBase {
  type: 'completed'
  /** The stored answer and question. */
  messageId?: string
  userMessageId?: string
  groupId?: string
  model?: string
  usage?: UsageRecord
  wallet?: Wallet
  searchStatus?: SearchStatus
  sources?: SearchSource[]
  genImages?: GeneratedImageRef[]
  /** "length" when the answer was cut at the length limit. */
  finishReason?: string
  stateboard?: Stateboard
  /** Role-play: older turns are ready to be folded, or notes to be proposed. */
  timelineDue?: boolean
  memoryDue?: boolean
}

export interface FailedStreamEvent extends StreamEventBase {
  type: 'failed'
  code: string
  message: string
  retryable: boolean
  compactHint?: boolean
  userMessageId?: string
}

export interface CancelledStreamEvent extends StreamEventBase {
  type: 'cancelled'
  messageId?: string
}

export type TerminalStreamEvent = CompletedStreamEvent | FailedStreamEvent | CancelledStreamEvent

/** One event of a chat reply; the stream ends with the first terminal one. */
export type StreamEvent = TextStreamEvent | UsageStreamEvent | HeartbeatStreamEvent | TerminalStreamEvent
