import { createStore, type StoreApi } from 'zustand/vanilla'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { AttachmentFile, ChatItem } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import { waitMs } from '../../shell/device/timing'
import type { ShowToast } from '../../shell/ui'
import type { ChatController, ChatState, WebSearchMode } from '../controller/chatState'
import { isEditingImages } from './activeModel'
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
import {
  appendLineToDraft,
  type ComposerDoc,
  type ComposerSnapshot,
  docCount,
  EMPTY_SNAPSHOT,
  hasAttachments,
  holdsInput,
  isComposerBusy,
  putBack,
  retryTarget,
  type Taken,
} from './composerState'
import { readChatDraft, readUnsent, type UnsentQuestion, writeChatDraft, writeUnsent } from './drafts'

const UPLOAD_WAIT_MS = 8000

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

/** The composer outside React: what it holds for each conversation, and how a message leaves it. */
export interface Composer extends ComposerTools {
  readonly store: StoreApi<ComposerState>
  readonly slots: SlotMap
  /** Follows the chat for this user; answers the way to stop. */
  open(userId: string | null): () => void
  /** Called when another conversation's composer takes over, and when the view goes away. */
  onLeave(listener: () => void): () => void

  /** Taken when slow work begins. */
  origin(): ComposerOrigin
  isSameAccount(started: ComposerOrigin): boolean
  /** Brings a late result to the composer where its work began, in sight or not. */
  applyOrStash(started: ComposerOrigin, change: (held: ComposerSnapshot) => ComposerSnapshot): ResultPlace
  /** The source file of a document on its way to the server; a send waits for it for a while. */
  trackUpload(docId: string, upload: Promise<string | null>): void

  setDraft(text: string): void
  /** Adds a text on a line of its own and goes to the text box. */
  insertLine(text: string): void
  setWebSearch(mode: WebSearchMode): void
  closeWebSearch(): void
  focus(): void
  /** The text box, while it is on the page. */
  textBox: HTMLTextAreaElement | null

  /** Sends the draft, or the text of a chip, with everything attached. */
  submit(text: string): Promise<void>
  /** Takes a failed question back, to be asked again in its place; asks first when that would lose a draft. */
  restoreFailedQuestion(item: ChatItem): void
  confirmReplacement(): void
  cancelReplacement(): void
  dropRetry(): void
}

export function createComposer(tools: ComposerTools): Composer {
  const { chat, toast } = tools
  const slots = createSlotMap()
  const snapshots = new Map<string, ComposerSnapshot>()
  const leaveListeners = new Set<() => void>()
  const uploads = new Map<string, Promise<string | null>>()

  let newSlot = newComposerSlot()
  let key = newSlot
  let userId: string | null = null
  let generation = 0
  let conversationId: string | null = null
  /** Left over from an earlier life of the page. */
  let lost: UnsentQuestion | null = null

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
    const { conversation, newChatConversation } = chat.store.getState()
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
      const unsent = handingOver && readUnsent(userId)
      if (unsent) writeUnsent(userId, { ...unsent, conversationId })
    }
    if (lost) recoverLost(lost)
  }

  /** A question that was on its way when the page ended, and that the server never got, comes back. */
  function recoverLost({ text, conversationId: home }: UnsentQuestion): void {
    const { loading, loadError, itemsFromCache, items } = chat.store.getState()
    if (home !== conversationId || loading || loadError || itemsFromCache || held().handingOver) return
    lost = null
    writeUnsent(userId, null)
    const hasArrived = items.some(item => item.role === 'user' && item.content === text.trim())
    if (!hasArrived && !held().draft.trim()) set({ draft: text })
  }

  function open(nextUserId: string | null): () => void {
    if (userId !== null && userId !== nextUserId) {
      // Nothing that one user wrote may show up under another.
      snapshots.clear()
      set({ ...EMPTY_SNAPSHOT, replacement: null })
    }
    userId = nextUserId
    lost = readUnsent(userId)
    const stopKeeping = store.subscribe(keepDraft)
    const stopFollowing = chat.store.subscribe(follow)
    follow()
    if (!held().draft.trim()) set({ draft: readChatDraft(userId, conversationId) })
    return () => {
      stopFollowing()
      stopKeeping()
      generation += 1
      leave()
    }
  }

  async function submit(text: string): Promise<void> {
    const chatState = chat.store.getState()
    const state = held()
    if (chatState.conversation?.roleplayFrozenAt) {
      return toast(translate('该会话因多次触碰内容边界已被暂停，你可以开启新的对话'))
    }
    if (state.voiceTranscribing) return toast(translate('正在把语音转成文字，请稍候'))
    if (!canSend(text, state, chatState)) return
    if (isEditingImages(chatState) && docCount(state) > 0) {
      return toast(translate('改图模型不支持文件附件，请先移除文件或切换对话模型'))
    }

    const started = origin()
    const { draft, attachments, docs, webSearch, retryDraft } = state
    // A chip sends its own text; what the user has typed stays in the box.
    const typed = text === draft ? '' : draft
    const taken: Taken = { draft: typed.trim() ? typed : text, attachments, docs, retryDraft }
    set({
      handingOver: true,
      effortStreak: chatState.settings.reasoningEffort === 'default' ? 0 : state.effortStreak + 1,
      searchStreak: webSearch === 'on' ? state.searchStreak + 1 : 0,
    })
    chat.actions.sendWaitingChanged(true)
    const restore = () => {
      const isBack = applyOrStash(started, since => putBack(since, withUploads(taken))) !== 'discard'
      if (isBack) writeUnsent(started.userId, null)
    }
    try {
      await uploadsOf(docs)
      if (classifyOrigin(started, origin()) !== 'current') return restore()

      if (text === draft && text.trim()) writeUnsent(userId, { conversationId, text })
      set({ draft: typed, attachments: [], docs: [], retryDraft: null })
      const outcome = await chat.actions.send(
        text,
        attachments.map(({ dataUrl }) => ({ dataUrl })),
        withUploads(taken).docs.map(toAttachmentFile),
        webSearch,
        retryTarget(retryDraft),
      )
      if (outcome === 'restore_composer') restore()
      else if (hasReachedServer(text, chat.store.getState())) writeUnsent(started.userId, null)
    } catch {
      // The chat has said what went wrong; here only the message counts.
      restore()
    } finally {
      set({ handingOver: false })
      if (classifyOrigin(started, origin()) !== 'discard') follow()
      chat.actions.sendWaitingChanged(false)
    }
  }

  const uploaded = new Map<string, string>()

  function trackUpload(docId: string, upload: Promise<string | null>): void {
    uploads.set(docId, upload)
    void upload.then(docFileId => {
      uploads.delete(docId)
      if (docFileId) uploaded.set(docId, docFileId)
    })
  }

  async function uploadsOf(docs: readonly ComposerDoc[]): Promise<void> {
    const running = docs.flatMap(doc => (doc.docFileId ? [] : (uploads.get(doc.id) ?? [])))
    if (running.length > 0) await Promise.race([Promise.all(running), waitMs(UPLOAD_WAIT_MS)])
  }

  const withUploads = (taken: Taken): Taken => ({
    ...taken,
    docs: taken.docs.map(doc => {
      const docFileId = doc.docFileId ?? uploaded.get(doc.id)
      return docFileId ? { ...doc, docFileId } : doc
    }),
  })

  function restoreFailedQuestion(item: ChatItem): void {
    const state = held()
    const isIdle = chat.store.getState().phase === 'idle' && !state.handingOver && !isComposerBusy(state)
    if (!isIdle || !item.serverId) return
    if (holdsInput(state)) set({ replacement: item })
    else takeBack(item.serverId)
  }

  function takeBack(serverId: string): void {
    const { items } = chat.store.getState()
    const question = items.find(
      item => item.serverId === serverId && item.role === 'user' && item.status === 'failed',
    )
    if (!question) return set({ replacement: null })
    const { requestId, content, images = [], files = [] } = question
    if (!requestId || question.imagesOmitted) {
      toast(translate('请先刷新对话，再恢复这条失败提问'))
      return chat.actions.reload()
    }
    set({
      draft: content,
      attachments: [],
      docs: [],
      replacement: null,
      retryDraft: {
        messageId: serverId,
        expectedRequestId: requestId,
        images: images.map((image, index) => ({ item: image, index })),
        files: files.map((file, index) => ({ item: file, index })),
      },
    })
    composer.focus()
  }

  const composer: Composer = {
    ...tools,
    store,
    slots,
    textBox: null,
    open,
    onLeave(listener) {
      leaveListeners.add(listener)
      return () => leaveListeners.delete(listener)
    },
    origin,
    isSameAccount: started => started.userId !== null && classifyOrigin(started, origin()) !== 'discard',
    applyOrStash,
    trackUpload,
    setDraft: draft => set({ draft }),
    insertLine(text) {
      set({ draft: appendLineToDraft(held().draft, text) })
      composer.focus()
    },
    setWebSearch: webSearch => set({ webSearch }),
    closeWebSearch: () => set({ searchClosed: true, webSearch: 'off' }),
    focus() {
      // After the text is in the box, so that the caret stands behind it.
      requestAnimationFrame(() => {
        const box = composer.textBox
        box?.focus()
        box?.setSelectionRange(box.value.length, box.value.length)
      })
    },
    submit,
    restoreFailedQuestion,
    confirmReplacement() {
      const serverId = held().replacement?.serverId
      if (serverId) takeBack(serverId)
    },
    cancelReplacement: () => set({ replacement: null }),
    dropRetry: () => set({ retryDraft: null, draft: '', attachments: [], docs: [] }),
  }
  return composer
}

/** Whether there is something to send and nothing in its way. */
export function canSend(text: string, state: ComposerState, chat: ChatState): boolean {
  const hasContent = text.trim() !== '' || hasAttachments(state)
  return hasContent && chat.phase === 'idle' && !chat.loading && !state.handingOver && !isComposerBusy(state)
}

function snapshotOf(state: ComposerState): ComposerSnapshot {
  const { handingOver, replacement, searchClosed, effortStreak, searchStreak, ...snapshot } = state
  return snapshot
}

function toAttachmentFile({ name, type, text, kind, url, docFileId }: ComposerDoc): AttachmentFile {
  return { name, type, text, ...(kind === 'link' && url && { url }), ...(docFileId && { docFileId }) }
}

/** A failed turn may leave its question on this page alone, where a reload would lose it. */
function hasReachedServer(text: string, { items }: ChatState): boolean {
  const question = items.findLast(item => item.role === 'user' && item.content === text.trim())
  return !question || question.serverId !== undefined || items.at(-1)?.status === 'completed'
}
