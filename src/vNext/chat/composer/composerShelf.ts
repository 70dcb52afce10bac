import { createStore, type StoreApi } from 'zustand/vanilla'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ChatItem } from '../../core/api/types'
import type { ShowToast } from '../../shell/ui'
import { dropUnsent, findUndelivered, moveUnsent, readUnsent } from '../rules/unsentQuestions'
import type { ChatController } from '../state/chatState'
import {
  bindSlot,
  type ComposerOrigin,
  classifyOrigin,
  composerKey,
  conversationOfKey,
  createSlotMap,
  isNewComposerSlot,
  isSlotBound,
  newComposerSlot,
  type ResultPlace,
  type SlotMap,
  unbindSlot,
} from './composerSlots'
import { appendLineToDraft, type ComposerSnapshot, EMPTY_SNAPSHOT } from './composerState'
import { readChatDraft, writeChatDraft } from './drafts'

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
}

export interface ComposerTools {
  readonly api: QichuanApi
  readonly chat: ChatController
  readonly toast: ShowToast
}

/** Keeps a composer for each conversation and shows the one that is open. */
export interface ComposerShelf extends ComposerTools {
  readonly store: StoreApi<ComposerState>
  readonly slots: SlotMap
  /** Follows the chat for this user; answers the way to stop. */
  open(userId: string | null): () => void
  /** Looks again which conversation is open. */
  follow(): void
  /** Called when another conversation's composer takes over, and when the view goes away. */
  onLeave(listener: () => void): () => void

  /** Taken when slow work begins. */
  origin(): ComposerOrigin
  isSameAccount(started: ComposerOrigin): boolean
  /** Brings a late result to the composer where its work began, in sight or not. */
  applyOrStash(started: ComposerOrigin, change: (held: ComposerSnapshot) => ComposerSnapshot): ResultPlace
}

export function createComposerShelf(tools: ComposerTools): ComposerShelf {
  const { chat } = tools
  const slots = createSlotMap()
  const snapshots = new Map<string, ComposerSnapshot>()
  const leaveListeners = new Set<() => void>()

  let newSlot = newComposerSlot()
  let key = newSlot
  let userId: string | null = null
  let generation = 0
  let conversationId: string | null = null
  /** The last visit for which unsent questions were looked for; 0 before the chat has its start data. */
  let visit = 0

  const store = createStore<ComposerState>(() => ({
    ...EMPTY_SNAPSHOT,
    handingOver: false,
    replacement: null,
    searchClosed: false,
    effortStreak: 0,
    searchStreak: 0,
  }))
  const { getState: held, setState: set } = store

  const origin = (): ComposerOrigin => ({ key, userId, generation })
  const leave = () => {
    for (const listener of [...leaveListeners]) listener()
  }

  // Whatever changes the draft, the tab's copy follows at once: a reload may come at any moment.
  const keepDraft = (state: ComposerSnapshot, previous: ComposerSnapshot) => {
    if (state.draft !== previous.draft) writeChatDraft(userId, conversationId, state.draft)
  }

  function applyOrStash(
    started: ComposerOrigin,
    change: (snapshot: ComposerSnapshot) => ComposerSnapshot,
  ): ResultPlace {
    const place = classifyOrigin(started, origin())
    if (place === 'current') set(change(snapshotOf(held())))
    if (place === 'stash') {
      const before = snapshots.get(started.key) ?? EMPTY_SNAPSHOT
      const after = change(before)
      snapshots.set(started.key, after)
      if (after.draft !== before.draft) {
        writeChatDraft(userId, conversationOfKey(slots, started.key), after.draft)
      }
    }
    return place
  }

  function switchComposerSnapshot(next: string): void {
    leave()
    snapshots.set(key, snapshotOf(held()))
    key = next
    const shown = snapshots.get(next) ?? EMPTY_SNAPSHOT
    // Read before the blank draft is written over it.
    const draft = shown.draft.trim() ? shown.draft : readChatDraft(userId, conversationId)
    const webSearch = held().searchClosed ? 'off' : shown.webSearch
    set({ ...shown, draft, webSearch, replacement: null })
  }

  function follow(): void {
    const { conversation, newChatConversation, visit: currentVisit } = chat.store.getState()
    const { handingOver, draft } = held()
    const previousId = conversationId
    conversationId = conversation?.id ?? null

    if (newChatConversation?.rolledBack) unbindSlot(slots, newChatConversation.id)
    else if (newChatConversation && isNewComposerSlot(key)) bindSlot(slots, newChatConversation.id, key)
    // While a message is on its way nobody switches: a conversation that appears was made by the message.
    if (handingOver && conversationId && isNewComposerSlot(key)) bindSlot(slots, conversationId, key)
    if (!handingOver && !conversationId && isSlotBound(slots, newSlot)) newSlot = newComposerSlot()

    const next = composerKey(slots, conversationId, newSlot)
    if (next !== key) switchComposerSnapshot(next)
    else if (conversationId !== previousId) {
      // A new chat has become a conversation, or is one no more: what was typed moves along.
      writeChatDraft(userId, previousId, '')
      writeChatDraft(userId, conversationId, draft)
      moveUnsent(userId, previousId, conversationId)
    }
    if (currentVisit !== visit && !handingOver) {
      if (visit === 0 && conversationId === null) followLostConversation(previousId)
      visit = currentVisit
      void takeBackUnsent()
    }
  }

  /** The conversation of the last visit is gone from the server: what was written in it goes on in a new chat. */
  function followLostConversation(shownId: string | null): void {
    const { conversations } = chat.store.getState()
    const isLost = (id: string | null) => id !== null && !conversations.some(other => other.id === id)
    for (const { conversationId: id } of readUnsent(userId)) if (isLost(id)) moveUnsent(userId, id, null)
    const typed = isLost(shownId) && readChatDraft(userId, shownId)
    if (!typed) return
    writeChatDraft(userId, shownId, '')
    set({ draft: appendLineToDraft(held().draft, typed) })
  }

  /** Questions that the page no longer shows, and that the server never got, come back to their composer. */
  async function takeBackUnsent(): Promise<void> {
    const started = origin()
    const unsent = readUnsent(userId).filter(question => question.conversationId === conversationId)
    if (unsent.length === 0) return
    const undelivered = await findUndelivered(tools.api, conversationId, unsent)
    const place = applyOrStash(started, snapshot => {
      const { draft } = snapshot
      const texts = undelivered.map(({ text }) => text).filter(text => !draft.includes(text))
      return { ...snapshot, draft: [...texts, ...(draft.trim() ? [draft] : [])].join('\n') }
    })
    if (place !== 'discard') for (const { text } of unsent) dropUnsent(userId, text)
  }

  function open(nextUserId: string | null): () => void {
    if (userId !== null && userId !== nextUserId) {
      // Nothing that one user wrote may show up under another.
      snapshots.clear()
      set({ ...EMPTY_SNAPSHOT, replacement: null })
    }
    userId = nextUserId
    visit = 0
    const stopKeeping = store.subscribe(keepDraft)
    const stopFollowing = chat.store.subscribe(follow)
    if (!held().draft.trim()) set({ draft: readChatDraft(userId, conversationId) })
    follow()
    return () => {
      stopFollowing()
      stopKeeping()
      generation += 1
      leave()
    }
  }

  return {
    ...tools,
    store,
    slots,
    open,
    follow,
    onLeave(listener) {
      leaveListeners.add(listener)
      return () => leaveListeners.delete(listener)
    },
    origin,
    isSameAccount: started => started.userId !== null && classifyOrigin(started, origin()) !== 'discard',
    applyOrStash,
  }
}

function snapshotOf(state: ComposerState): ComposerSnapshot {
  const { handingOver, replacement, searchClosed, effortStreak, searchStreak, ...snapshot } = state
  return snapshot
}
