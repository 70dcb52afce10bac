import type { StoreApi } from 'zustand/vanilla'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ShowToast } from '../../shell/kit/ui'
import { readChatDraft, writeChatDraft } from '../rules/chatDrafts'
import type { ChatController } from '../state/chatState'
import type { ComposerMemory, ComposerState } from './composerMemory'
import {
  bindSlot,
  type ComposerOrigin,
  classifyOrigin,
  composerKey,
  conversationOfKey,
  isNewComposerSlot,
  isSlotBound,
  newComposerSlot,
  type ResultPlace,
  unbindSlot,
} from './composerSlots'
import { appendLineToDraft, type ComposerSnapshot, EMPTY_SNAPSHOT, letGo, putBack } from './composerState'
import { takenOf } from './takenOf'

export interface ComposerTools {
  readonly api: QichuanApi
  readonly chat: ChatController
  readonly toast: ShowToast
}

/** Keeps a composer for each conversation and shows the one that is open. */
export interface ComposerShelf extends ComposerTools {
  readonly store: StoreApi<ComposerState>
  readonly memory: ComposerMemory
  /** False once the chat page is left, whatever still runs. */
  isOpen(): boolean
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

export function createComposerShelf(tools: ComposerTools, memory: ComposerMemory): ComposerShelf {
  const { chat } = tools
  const { store, slots, snapshots } = memory
  const leaveListeners = new Set<() => void>()

  let isOpen = false
  /** The chat has its start data. */
  let hasStarted = false

  const { getState: held, setState: set } = store

  const origin = (): ComposerOrigin => {
    const { key, userId, generation } = memory
    return { key, userId, generation }
  }
  const leave = () => {
    for (const listener of [...leaveListeners]) listener()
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
        writeChatDraft(memory.userId, conversationOfKey(slots, started.key), after.draft)
      }
    }
    return place
  }

  function switchComposerSnapshot(next: string): void {
    leave()
    snapshots.set(memory.key, snapshotOf(held()))
    memory.key = next
    const shown = snapshots.get(next) ?? EMPTY_SNAPSHOT
    // Read before the blank draft is written over it.
    const draft = shown.draft.trim() ? shown.draft : readChatDraft(memory.userId, memory.conversationId)
    const webSearch = held().searchClosed ? 'off' : shown.webSearch
    set({ ...shown, draft, webSearch, replacement: null })
  }

  function follow(): void {
    const { conversation, newChatConversation, visit, loading } = chat.store.getState()
    const { handingOver, draft } = held()
    const { key, userId, conversationId: previousId } = memory
    const conversationId = conversation?.id ?? null
    memory.conversationId = conversationId

    if (newChatConversation?.rolledBack) unbindSlot(slots, newChatConversation.id)
    else if (newChatConversation && isNewComposerSlot(key)) bindSlot(slots, newChatConversation.id, key)
    // While a message is on its way nobody switches: a conversation that appears was made by the message.
    if (handingOver && conversationId && isNewComposerSlot(key)) bindSlot(slots, conversationId, key)
    if (!handingOver && !conversationId && isSlotBound(slots, memory.newSlot)) {
      memory.newSlot = newComposerSlot()
    }

    const next = composerKey(slots, conversationId, memory.newSlot)
    if (next !== key) switchComposerSnapshot(next)
    else if (conversationId !== previousId) {
      // A new chat has become a conversation, or is one no more: what was typed moves along. Somebody may have found the
      // conversation of a lost attempt, and typed there as well.
      const typed = readChatDraft(userId, conversationId)
      writeChatDraft(userId, previousId, '')
      writeChatDraft(userId, conversationId, draft)
      if (typed && typed !== draft) set({ draft: appendLineToDraft(draft, typed) })
    }
    if (!hasStarted && visit > 0 && !handingOver && !loading) {
      hasStarted = true
      if (conversationId === null) followLostConversation(previousId)
    }
    takeHandedBack()
  }

  /** The conversation of the last visit is gone from the server: what was written in it goes on in a new chat. */
  function followLostConversation(shownId: string | null): void {
    const { conversations, conversationsLoad } = chat.store.getState()
    // Without the server's list, the newest conversation seems to be gone.
    if (conversationsLoad !== 'ready') return
    const { userId } = memory
    const isLost = shownId !== null && !conversations.some(({ id }) => id === shownId)
    const typed = isLost && readChatDraft(userId, shownId)
    if (!typed) return
    writeChatDraft(userId, shownId, '')
    set({ draft: appendLineToDraft(held().draft, typed) })
  }

  /** Questions that did not get through stand before what was typed since; what the server has after all goes. */
  function takeHandedBack(): void {
    const { handedBack, items } = chat.store.getState()
    // What is on its way empties the box.
    if (handedBack.length === 0 || held().handingOver) return
    chat.actions.handedBackTaken()
    const takenWhere = (wanted: boolean) =>
      handedBack.filter(({ isStored }) => isStored === wanted).map(question => takenOf(question, items))
    set(takenWhere(false).reduceRight(putBack, takenWhere(true).reduce(letGo, snapshotOf(held()))))
  }

  function open(userId: string | null): () => void {
    if (memory.userId !== null && memory.userId !== userId) {
      // Nothing that one user wrote may show up under another.
      memory.userId = null
      memory.generation += 1
      snapshots.clear()
      memory.newChatBackgrounds.clear()
      set({ ...EMPTY_SNAPSHOT, replacement: null })
    }
    memory.userId = userId
    hasStarted = false
    isOpen = true
    const stopFollowing = chat.store.subscribe(follow)
    if (!held().draft.trim()) set({ draft: readChatDraft(userId, memory.conversationId) })
    follow()
    return () => {
      stopFollowing()
      isOpen = false
      // What is on its way now ends without the page.
      set({ handingOver: false, replacement: null })
      leave()
    }
  }

  return {
    ...tools,
    store,
    memory,
    isOpen: () => isOpen,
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
  const { handingOver, replacement, searchClosed, effortStreak, searchStreak, sends, ...snapshot } = state
  return snapshot
}
