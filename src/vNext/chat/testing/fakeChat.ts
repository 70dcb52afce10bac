import { createStore } from 'zustand/vanilla'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ChatItem, Conversation, Model } from '../../core/api/types'
import { type Composer, createComposer } from '../composer/createComposer'
import { DEFAULT_CHAT_SETTINGS } from '../rules/chatDefaults'
import type { ChatActions, ChatController, ChatState } from '../state/chatState'

export const conversation = (id: string, more: Partial<Conversation> = {}) =>
  ({ id, title: id, model: 'm', ...more }) as Conversation

export const question = (content: string, more: Partial<ChatItem> = {}): ChatItem => ({
  id: `local-${content}`,
  role: 'user',
  content,
  status: 'completed',
  createdAt: '2026-01-01T00:00:00Z',
  ...more,
})

export const model = (more: Partial<Model> = {}) =>
  ({
    id: 'm',
    displayName: 'Model',
    capabilities: ['text', 'vision'],
    status: 'available',
    contextWindow: 100_000,
    ...more,
  }) as Model

const IDLE_CHAT: ChatState = {
  mode: 'chat',
  visit: 1,
  loading: false,
  loadError: null,
  conversation: null,
  conversations: [],
  conversationsLoad: 'ready',
  conversationsHasMore: false,
  loadingMoreConversations: false,
  batchDeletingConversations: null,
  newChatConversation: null,
  locateMessageId: null,
  itemsFromCache: false,
  models: [model()],
  groups: null,
  activeGroupId: null,
  switchingGroupId: null,
  activeModelId: 'm',
  items: [],
  messagesHasMore: false,
  loadingOlderMessages: false,
  phase: 'idle',
  isTiedUp: false,
  compacting: false,
  banner: null,
  handedBack: [],
  autoCompact: false,
  settings: DEFAULT_CHAT_SETTINGS,
  suggestions: [],
  scenes: [],
  activeScene: null,
  commands: [],
  commandToFill: null,
  presetsRefreshError: null,
  insertText: null,
  injectAttachments: null,
}

/** A chat page that does what the test says; actions that the test does not name do nothing. */
export function fakeChat(state: Partial<ChatState> = {}, actions: Partial<ChatActions> = {}): ChatController {
  const known: Partial<ChatActions> = { sendWaitingChanged: () => {}, send: async () => 'ok', ...actions }
  return {
    store: createStore<ChatState>(() => ({ ...IDLE_CHAT, ...state })),
    actions: new Proxy(known, {
      get: (target, name) => Reflect.get(target, name) ?? (() => undefined),
    }) as ChatActions,
  }
}

interface TestComposer {
  readonly composer: Composer
  readonly toasts: string[]
  /** As when the page goes away. */
  close(): void
}

export function openComposer(chat: ChatController, api: object = {}, userId = 'u1'): TestComposer {
  const toasts: string[] = []
  const composer = createComposer({ api: api as QichuanApi, chat, toast: text => void toasts.push(text) })
  return { composer, toasts, close: composer.open(userId) }
}
