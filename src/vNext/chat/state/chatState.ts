import { createContext, useContext } from 'react'
import { type StoreApi, useStore } from 'zustand'
import type {
  AttachmentFile,
  ChatItem,
  ChatStreamRequest,
  ContextInsight,
  Conversation,
  Model,
  ModelGroupView,
  OutgoingImage,
  Preset,
  SuggestionChip,
} from '../../core/api/types'
import type { ApiError } from '../../core/errors'

/** "connecting" lasts from the start of a send, a compaction or a regeneration to its first visible text. */
export type ChatPhase = 'idle' | 'connecting' | 'streaming'

export type ReasoningEffort = 'default' | 'off' | 'low' | 'medium' | 'high'
export type WebSearchMode = 'off' | 'auto' | 'on'

/** What holds for the open conversation; all but the system prompt lasts for this visit only. */
export interface ChatSettings {
  readonly systemPrompt: string
  readonly contextLimit: number
  readonly temperature: number
  readonly topP: number
  readonly streamEnabled: boolean
  readonly reasoningEffort: ReasoningEffort
}

export type ChatSettingsPatch = {
  readonly [Field in keyof ChatSettings]?: ChatSettings[Field] | null
} & {
  readonly roleplayMemory?: string | null
  readonly roleplayReplyLength?: Conversation['roleplayReplyLength']
}

/** What the stored part of a conversation weighs, estimated on the device. */
export interface ContextStats {
  readonly count: number
  readonly tokens: number
  readonly messageCount: number
  readonly hasSummary: boolean
  readonly textTokens: number
  readonly mediaTokens: number
  readonly summaryTokens: number
  readonly personaTokens: number
}

/** A failed question that the composer holds to be asked again in its place. */
export interface RetryTarget {
  readonly messageId: string
  readonly expectedRequestId: string
  /** What the user kept, by position; an empty list means none. */
  readonly imageIndexes: readonly number[]
  readonly fileIndexes: readonly number[]
}

/** "restore_composer": nothing was sent, or the turn was undone; the composer puts the draft back. */
export type SendOutcome = 'ok' | 'restore_composer'
export type CompactOutcome = 'ok' | 'error' | 'insufficient'

/** A question as it was sent, which the composer takes back or lets go of. */
export interface HandedBack {
  readonly key: string
  readonly request: Omit<ChatStreamRequest, 'conversationId'>
  /** As it was: what has been chosen since, such as another model, stays. */
  readonly isRefused?: boolean
  /** The server has it after all: the composer lets it go, instead of taking it back. */
  readonly isStored: boolean
  /** The ids of its stored messages, if the server has its end, too. */
  readonly ended: readonly string[] | null
}

/** Everything the chat page shows that did not begin in the page itself. */
export interface ChatState {
  readonly mode: 'chat' | 'tavern'
  readonly loading: boolean
  readonly loadError: ApiError | null

  /** Raised whenever the messages are put here anew, by the start, a switch, a reload or a new chat; 0 before. */
  readonly visit: number
  readonly conversation: Conversation | null
  readonly conversations: readonly Conversation[]
  /** How far the first portion of the list is. */
  readonly conversationsLoad: 'loading' | 'ready' | 'failed'
  readonly conversationsHasMore: boolean
  readonly loadingMoreConversations: boolean
  readonly batchDeletingConversations: { readonly done: number; readonly total: number } | null
  /** The conversation that the first message of a new chat made; rolled back when that message failed. */
  readonly newChatConversation: { readonly id: string; readonly rolledBack: boolean } | null
  readonly locateMessageId: string | null
  readonly itemsFromCache: boolean

  readonly models: readonly Model[]
  readonly groups: readonly ModelGroupView[] | null
  readonly activeGroupId: string | null
  readonly switchingGroupId: string | null
  readonly activeModelId: string | null

  /** Oldest first. A running answer is replaced in the list as it grows; the others keep their identity. */
  readonly items: readonly ChatItem[]
  readonly messagesHasMore: boolean
  readonly loadingOlderMessages: boolean
  readonly phase: ChatPhase
  /** Another conversation can be opened only when what runs here has ended. */
  readonly isTiedUp: boolean
  readonly compacting: boolean
  /** The balance did not suffice for the last send or compaction. */
  readonly banner: ApiError | null
  /** For the composer, until it has told that it is done. */
  readonly handedBack: readonly HandedBack[]

  readonly autoCompact: boolean
  readonly settings: ChatSettings

  readonly suggestions: readonly SuggestionChip[]
  readonly scenes: readonly Preset[]
  readonly activeScene: Preset | null
  readonly commands: readonly Preset[]
  /** A command picked on the scenes page that waits for the values of its variables. */
  readonly commandToFill: Preset | null
  readonly presetsRefreshError: ApiError | Error | null

  /** Text to append to the draft, once for each nonce. */
  readonly insertText: { readonly nonce: number; readonly text: string } | null
  readonly injectAttachments: readonly OutgoingImage[] | null
}

/** What the page can ask for. Those that answer a flag say whether it happened; they have told the user why not. */
export interface ChatActions {
  reload(): void
  loadMoreConversations(): void
  /** False while busy. */
  newChat(): boolean
  switchConversation(conversation: Conversation): void
  renameConversation(conversation: Conversation, title: string): Promise<boolean>
  deleteConversation(conversation: Conversation): Promise<boolean>
  deleteConversations(conversations: readonly Conversation[]): Promise<void>
  togglePin(conversation: Conversation): Promise<boolean>
  toggleMemoryOff(conversation: Conversation): Promise<boolean>
  duplicateConversation(conversation: Conversation): Promise<boolean>
  locateSearchHit(conversationId: string, messageId: string): void
  locateHandled(): void

  pickGroup(groupId: string): void
  pickModel(modelId: string): void

  loadOlderMessages(): void
  /** Settles when the whole turn is over. */
  send(
    text: string,
    images: readonly OutgoingImage[],
    files: readonly AttachmentFile[],
    webSearch: WebSearchMode,
    retry: RetryTarget | null,
  ): Promise<SendOutcome>
  /** Told while the composer hands a message over, which counts as busy. */
  sendWaitingChanged(waiting: boolean): void
  stop(): void
  retry(itemId: string): void
  /** The composer takes back what is not known to have reached the server; false where that is over. */
  takeBack(question: ChatItem): boolean
  compactAndRetry(itemId: string): void
  regenerate(item: ChatItem): void
  editMessage(item: ChatItem, text: string): Promise<boolean>
  deleteMessage(item: ChatItem): Promise<boolean>

  toggleAutoCompact(on: boolean): void
  compact(): Promise<CompactOutcome>
  fetchContextInsight(): Promise<ContextInsight | null>
  /** Of the open conversation, unless one is named. */
  updateSettings(patch: ChatSettingsPatch, conversation?: Conversation | null): Promise<boolean>
  memoryDraft(): Promise<string | null>

  mediaSuggestion(suggestion: SuggestionChip): void
  replayTutorial(): void
  pickScene(preset: Preset | null): void
  openScenes(tab: 'scene' | 'command'): void
  retryPresets(): void
  /** Writes the command into the draft. */
  fillCommand(command: Preset, values: Readonly<Record<string, string>>): void
  dropCommand(): void
  injectConsumed(): void
  handedBackTaken(): void
}

/** The chat page's state and actions, outside React: each component reads only what it shows. */
export interface ChatController {
  readonly store: StoreApi<ChatState>
  readonly actions: ChatActions
}

export const ChatContext = createContext<ChatController | null>(null)

function useController(): ChatController {
  const controller = useContext(ChatContext)
  if (!controller) throw new Error('The chat’s parts live inside a ChatContext')
  return controller
}

/** One value of the chat's state; pick primitives or stable records, so that only a real change renders. */
export function useChat<T>(select: (state: ChatState) => T): T {
  return useStore(useController().store, select)
}

export const useChatActions = (): ChatActions => useController().actions

/** The state at this moment, for event handlers. */
export function useChatSnapshot(): () => ChatState {
  return useController().store.getState
}
