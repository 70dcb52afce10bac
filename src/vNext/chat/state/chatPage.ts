import { createContext, useContext } from 'react'
import { type StoreApi, useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import type { ChatItem } from '../../core/api/types'
import type { JobDraft } from './docDraft'

/** How a conversation is dressed: as a chat, as a talk with a character, or as a played script. */
export type Stage = 'chat' | 'tavern' | 'script'

/** The surfaces of the page itself; one is open at a time. */
export type ChatSurface = 'conversations' | 'models' | 'context' | 'settings' | 'search' | 'commands'

/** What is open over one message; one at a time. */
export type MessageSurface = 'actions' | 'edit' | 'select' | 'remember' | 'command'

export interface ChatPageState {
  readonly surface: ChatSurface | null
  /** The item stays while its surface leaves the screen. */
  readonly message: { readonly surface: MessageSurface | null; readonly item: ChatItem } | null
  readonly stage: Stage
  /** The chosen model may no longer be used in this role-play: the composer's last line says so. */
  readonly isModelBlocked: boolean
  /** The number that the dice shows just now. */
  readonly diceFace: number | null
  /** The state board above the composer is unfolded. */
  readonly isBoardOpen: boolean
  /** Above the input bar: what the messages have to show there. */
  readonly composerTop: HTMLElement | null
  /** What the server shall do with a document, as far as it is decided. */
  readonly docDraft: JobDraft | null
}

/** What the chat page has open and how it is dressed: shared by its regions and its composer. */
export interface ChatPage {
  readonly store: StoreApi<ChatPageState>
  open(surface: ChatSurface): void
  close(): void
  openFor(item: ChatItem, surface: MessageSurface): void
  closeMessage(): void
  set(change: Partial<ChatPageState>): void
}

export function createChatPage(): ChatPage {
  const store = createStore<ChatPageState>(() => ({
    surface: null,
    message: null,
    stage: 'chat',
    isModelBlocked: false,
    diceFace: null,
    isBoardOpen: false,
    composerTop: null,
    docDraft: null,
  }))
  return {
    store,
    open: surface => store.setState({ surface }),
    close: () => store.setState({ surface: null }),
    openFor: (item, surface) => store.setState({ message: { item, surface } }),
    closeMessage: () =>
      store.setState(({ message }) => ({ message: message && { ...message, surface: null } })),
    set: change => store.setState(change),
  }
}

export const ChatPageContext = createContext<ChatPage | null>(null)

export function useChatPage(): ChatPage {
  const page = useContext(ChatPageContext)
  if (!page) throw new Error('The chat’s regions live inside a ChatPageContext')
  return page
}

export function useChatPageState<T>(select: (state: ChatPageState) => T): T {
  return useStore(useChatPage().store, select)
}
