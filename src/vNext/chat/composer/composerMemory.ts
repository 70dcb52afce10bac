import { createStore, type StoreApi } from 'zustand/vanilla'
import type { ChatItem } from '../../core/api/types'
import { forgetWithUser } from '../../core/userMemory'
import { writeChatDraft } from '../rules/chatDrafts'
import { createSlotMap, newComposerSlot, type SlotMap } from './composerSlots'
import { type ComposerSnapshot, EMPTY_SNAPSHOT } from './composerState'

export interface ComposerState extends ComposerSnapshot {
  /** From the press of "send" until the whole turn is over. */
  readonly handingOver: boolean
  /** The failed question that waits for leave to replace the draft. */
  readonly replacement: ChatItem | null
  /** The platform has no web search: found out by an answer, for as long as the page stays. */
  readonly searchClosed: boolean
  /** Sends in a row with a thinking effort of the user's own, and with a forced web search. */
  readonly effortStreak: number
  readonly searchStreak: number
  readonly sends: number
}

/** What the composers of one user hold. It outlives the chat page: a way to the wallet and back costs nothing. */
export interface ComposerMemory {
  readonly store: StoreApi<ComposerState>
  readonly slots: SlotMap
  readonly snapshots: Map<string, ComposerSnapshot>
  /** Pictures behind new chats, which have nowhere to store them yet. */
  readonly newChatBackgrounds: Map<string, string>
  /** Whose composer is in sight, and of which conversation. */
  key: string
  newSlot: string
  conversationId: string | null
  userId: string | null
  /** Moves on with every change of user. */
  generation: number
}

export function createComposerMemory(): ComposerMemory {
  const store = createStore<ComposerState>(() => ({
    ...EMPTY_SNAPSHOT,
    handingOver: false,
    replacement: null,
    searchClosed: false,
    effortStreak: 0,
    searchStreak: 0,
    sends: 0,
  }))
  const newSlot = newComposerSlot()
  const memory: ComposerMemory = {
    store,
    slots: createSlotMap(),
    snapshots: new Map(),
    newChatBackgrounds: new Map(),
    key: newSlot,
    newSlot,
    conversationId: null,
    userId: null,
    generation: 0,
  }
  // Whatever changes the draft, the tab's copy follows at once: a reload may come at any moment.
  store.subscribe((state, previous) => {
    if (state.draft !== previous.draft) writeChatDraft(memory.userId, memory.conversationId, state.draft)
  })
  return memory
}

const memories = new Map<string | null, ComposerMemory>()
forgetWithUser(() => memories.clear())

export function composerMemoryOf(userId: string | null): ComposerMemory {
  const memory = memories.get(userId) ?? createComposerMemory()
  memories.set(userId, memory)
  return memory
}
