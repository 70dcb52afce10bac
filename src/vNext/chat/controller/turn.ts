import type { ChatItem, ChatStreamRequest, CompletedStreamEvent, Conversation, StreamEvent } from '../../core/api/types'
import { API_ERROR_CODES, type ApiError, createApiError, toApiError } from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { createIdempotentAction } from '../../core/idempotency'
import { acceptsLocalData, removeConversationCache } from '../../core/storage/caches'
import { chatBackgroundKey, modelGroupPrefKey } from '../../core/storage/keys'
import { deviceStorage } from '../../core/storage/safe'
import { localItemId, removeChatBackground, toFileDescriptors } from '../composer/conversationRules'
import { type AnswerProgress, advanceAnswer, settleAnswer } from './answerProgress'
import type { CancelQueue } from './cancelQueue'
import { type ChatCore, withConversation, withItem, withoutConversation } from './chatCore'
import { type ChatFacts, isLoadingMessages } from './chatFacts'
import type { ChatActions, SendOutcome } from './chatState'
import { type Compaction, needsCompaction } from './compaction'
import type { ConversationMemory } from './conversationMemory'
import { createTurn, type Turn } from './turnRequest'
import { untilAborted } from './untilAborted'

const TIMELINE_DELAY_MS = 600
const MEMORY_DELAY_MS = 800

/** The composer takes its draft back when the backend refuses a retry for these reasons. */
const RETRY_REFUSALS = ['CHAT_RETRY_ATTACHMENT_UNAVAILABLE', 'CHAT_RETRY_CONFLICT']

type Patch = Partial<ChatFacts>

interface Run {
  readonly controller: AbortController
  /** The composer waits for the outcome, and holds what was sent until then. */
  readonly hasDraft: boolean
  /** Shown with the answer, unless it is there already. */
  readonly question?: ChatItem
}

/** What a first message made, and how the new chat was before. */
interface NewConversation {
  readonly id: string
  readonly before: Pick<ChatFacts, 'newChatSettings' | 'activeScene'>
}

export interface Turns
  extends Pick<ChatActions, 'send' | 'stop' | 'retry' | 'compactAndRetry' | 'regenerate'> {
  /** Ends the request without a word to the backend, which goes on writing the answer. */
  leave(): void
}

export function createTurns(
  core: ChatCore,
  compaction: Compaction,
  cancelQueue: CancelQueue,
  memory: ConversationMemory,
): Turns {
  const { api, userId, clock, toast } = core
  let running: { readonly controller: AbortController; requestId: string | null } | null = null

  const begin = (): AbortController => {
    running = { controller: new AbortController(), requestId: null }
    return running.controller
  }

  const tellNoRetry = () => toast(translate('这条已经不能就地重试了，请重新发送一次'))

  const send: ChatActions['send'] = async (text, images, files, webSearch = 'auto', retry = null) => {
    const content = text.trim()
    const findFailed = () => core.facts().items.find(item => isFailedQuestion(item, retry?.messageId))
    const { conversation, phase, activeModelId } = core.facts()
    if (retry && !(findFailed() && conversation)) {
      tellNoRetry()
      return 'restore_composer'
    }
    const keptCount = (retry?.imageIndexes.length ?? 0) + (retry?.fileIndexes.length ?? 0)
    const isEmpty = !content && images.length + files.length + keptCount === 0
    if (isEmpty || phase !== 'idle' || !activeModelId || isLoadingMessages(core.facts())) {
      return 'restore_composer'
    }

    const controller = begin()
    if (needsCompaction(core.facts(), { content, images, files })) {
      core.change({ phase: 'connecting', compacting: true })
      const outcome = await compaction.run()
      core.change({ compacting: false })
      if (outcome === 'ok') toast(translate('已自动压缩上下文'))
      const hasMoved = core.facts().conversation?.id !== conversation?.id
      if (hasMoved || controller.signal.aborted) {
        core.change({ phase: 'idle' })
        return 'restore_composer'
      }
    }

    if (retry) {
      const turn = createTurn(core, { content, images, files, webSearch, retryOf: retry.messageId, retry })
      return run(turn, { controller, hasDraft: true })
    }
    const descriptors = toFileDescriptors(files)
    const question: ChatItem = {
      id: localItemId('u'),
      role: 'user',
      content,
      ...(images.length > 0 && { images: [...images] }),
      ...(descriptors && { files: descriptors }),
      status: 'completed',
      createdAt: new Date(clock.now()).toISOString(),
    }
    const turn = createTurn(core, { content, images, files, webSearch, questionId: question.id })
    return run(turn, { controller, hasDraft: true, question })
  }

  /** One turn, from its empty answer to the end of the stream. */
  async function run(turn: Turn, { controller, hasDraft, question }: Run): Promise<SendOutcome> {
    const { signal } = controller
    const startedAt = clock.now()
    const answerId = localItemId('a')
    let progress: AnswerProgress = {
      item: {
        id: answerId,
        role: 'assistant',
        content: '',
        status: 'streaming',
        model: turn.request.model,
        createdAt: new Date(startedAt).toISOString(),
      },
      withheld: '',
    }
    let created: NewConversation | null = null
    let dropFrame: (() => void) | null = null

    const answered = (facts: ChatFacts): Pick<ChatFacts, 'items'> => ({
      items: facts.items.map(item => (item.id === answerId ? progress.item : item)),
    })
    const showSoon = (phase: ChatFacts['phase']) => {
      dropFrame ??= clock.onNextFrame(() => {
        dropFrame = null
        core.change(facts => ({ ...answered(facts), phase }))
      })
    }
    const finish = (patch: (facts: ChatFacts) => Patch = () => ({})) => {
      dropFrame?.()
      if (running?.controller === controller) running = null
      core.change(facts => {
        const shown = { ...facts, ...answered(facts) }
        return { items: shown.items, phase: 'idle', ...patch(shown) }
      })
    }
    const fail = (error: ApiError) => {
      progress = settleAnswer(progress, { status: 'failed', error })
      finish()
    }
    const cancel = () => {
      progress = settleAnswer(progress, { status: 'cancelled' })
      core.turns.delete(answerId)
      finish()
    }

    core.select()
    core.turns.set(answerId, turn)
    core.change(({ items }) => ({
      items: place(items, question ? [question, progress.item] : [progress.item], turn.placeAfter),
      phase: 'connecting',
      banner: null,
    }))

    try {
      let { conversation } = core.facts()
      if (!conversation) {
        const { newChatSettings, activeScene } = core.facts()
        conversation = await createConversation(turn)
        created = { id: conversation.id, before: { newChatSettings, activeScene } }
      }
      const request: ChatStreamRequest = { conversationId: conversation.id, ...turn.request }
      const events = api.chat.stream(request, { idempotencyKey: turn.action.key, signal })

      for await (const event of untilAborted(events, signal)) {
        if (running?.controller === controller) running.requestId = event.requestId
        const { isLive, request } = turn
        const elapsedMs = clock.now() - startedAt
        progress = advanceAnswer(progress, event, { isLive, webSearch: request.webSearch, elapsedMs })

        if (event.type === 'completed') {
          core.turns.delete(answerId)
          const replaced = takeOtherAttempts(turn)
          finish(facts => ({
            items: answerQuestion(facts.items, turn, event).filter(({ id }) => !replaced.includes(id)),
            ...groupOfAnswer(facts, conversation.id, turn, event.groupId),
          }))
          scheduleMemory(conversation.id, event)
          return 'ok'
        }
        if (event.type === 'failed') {
          finish(({ items }) => ({ items: markFailed(items, turn, event) }))
          return 'ok'
        }
        if (event.type === 'cancelled') {
          core.turns.delete(answerId)
          finish()
          return 'ok'
        }
        const isVisible = event.type === 'reasoning' || (event.type === 'delta' && isLive)
        if (isVisible || core.facts().phase === 'streaming') showSoon('streaming')
      }

      fail(
        createApiError({
          code: API_ERROR_CODES.STREAM_INTERRUPTED,
          message: translate('连接中断，回答未完成'),
          retryable: true,
        }),
      )
      return 'ok'
    } catch (thrown) {
      const error = toApiError(thrown, signal)
      if (signal.aborted || error.code === 'ABORTED') {
        cancel()
        return 'ok'
      }

      const isUnpaid = error.code === API_ERROR_CODES.INSUFFICIENT_BALANCE
      const hasLostGroup = error.code === 'GROUP_NOT_FOUND' && turn.request.group !== undefined
      if (hasLostGroup) toast(translate('该分组已不可用，已回到默认分组，请重新发送'))
      if ((isUnpaid || hasLostGroup) && hasDraft) {
        core.turns.delete(answerId)
        const undone = created
        const gone = [answerId, question?.id]
        finish(facts => ({
          items: facts.items.filter(({ id }) => !gone.includes(id)),
          ...(isUnpaid ? { banner: error } : withoutGroup(facts)),
          ...(undone && beforeFirstMessage(facts, undone)),
        }))
        if (hasLostGroup) forgetGroup(undone ? null : core.facts().conversation)
        if (undone) discardConversation(undone.id)
        return 'restore_composer'
      }

      // Nobody holds the text of a retry: its answer stays, to be tried again.
      if (hasLostGroup) {
        const { group: _lost, ...request } = turn.request
        core.turns.set(answerId, { ...turn, request, action: createIdempotentAction('chat') })
        core.change(withoutGroup)
        forgetGroup(core.facts().conversation)
      }
      fail(error)
      if (isUnpaid) core.change({ banner: error })
      return hasDraft && turn.request.retryOfMessageId && RETRY_REFUSALS.includes(error.code)
        ? 'restore_composer'
        : 'ok'
    }
  }

  /** Makes the conversation of a new chat and opens it, with what was set before there was one. */
  async function createConversation(turn: Turn): Promise<Conversation> {
    const { creation, request } = turn
    if (!creation) throw new Error('Only the first turn of a new chat finds no conversation')
    let conversation = await api.conversations.create(creation.input, creation.action.key)
    // Settings may change while they are being stored.
    for (let stored: unknown = null; stored !== core.facts().newChatSettings; ) {
      const settings = core.facts().newChatSettings
      stored = settings
      const patch = { ...settings, ...(request.group && { modelGroupId: request.group }) }
      if (Object.keys(patch).length === 0) continue
      // The conversation serves without them as well.
      conversation = await api.conversations.update(conversation.id, patch).catch(() => conversation)
    }
    core.change(facts => ({
      conversation,
      conversations: [conversation, ...withoutConversation(facts, conversation.id).conversations],
      newChatConversation: { id: conversation.id, rolledBack: false },
      newChatSettings: {},
      activeScene: null,
    }))
    return conversation
  }

  function beforeFirstMessage(facts: ChatFacts, { id, before }: NewConversation): Patch {
    const background = deviceStorage.get(chatBackgroundKey(userId, id))
    return {
      ...before,
      ...withoutConversation(facts, id),
      conversation: null,
      newChatConversation: { id, rolledBack: true, ...(background && { background }) },
    }
  }

  function discardConversation(id: string) {
    removeChatBackground(userId, id)
    removeConversationCache(userId, id)
    api.conversations.remove(id).catch(ignore)
  }

  function forgetGroup(conversation: Conversation | null) {
    if (acceptsLocalData(userId)) deviceStorage.remove(modelGroupPrefKey(userId))
    if (conversation) api.conversations.update(conversation.id, { modelGroupId: null }).catch(ignore)
  }

  /** Other answers to the same failed question, which have become pointless. */
  function takeOtherAttempts({ request: { retryOfMessageId } }: Turn): string[] {
    if (!retryOfMessageId) return []
    const others = [...core.turns].filter(([, { request }]) => request.retryOfMessageId === retryOfMessageId)
    for (const [id] of others) core.turns.delete(id)
    return others.map(([id]) => id)
  }

  function scheduleMemory(conversationId: string, { timelineDue, memoryDue }: CompletedStreamEvent) {
    if (timelineDue) clock.after(TIMELINE_DELAY_MS, () => void memory.foldTimeline(conversationId))
    if (memoryDue) clock.after(MEMORY_DELAY_MS, () => void memory.extractMemories(conversationId))
  }

  /** Sends the same again under the same key, so that an answer which was paid for is not paid twice. */
  function retry(itemId: string): void {
    const { phase, items, conversation, activeModelId } = core.facts()
    if (phase !== 'idle') return
    const turn = core.turns.get(itemId)
    if (turn) {
      core.turns.delete(itemId)
      core.change({ items: items.filter(({ id }) => id !== itemId) })
      void run(turn, { controller: begin(), hasDraft: false })
      return
    }
    const item = items.find(({ id }) => id === itemId)
    if (!item?.serverId || !isFailedQuestion(item, item.serverId) || !conversation || !activeModelId) {
      tellNoRetry()
      return
    }
    const again = createTurn(core, { content: item.content, webSearch: 'off', retryOf: item.serverId })
    void run(again, { controller: begin(), hasDraft: false })
  }

  return {
    send,
    retry,

    stop() {
      if (!running) return
      const { controller, requestId } = running
      controller.abort()
      if (requestId) cancelQueue.cancel(requestId)
    },

    leave: () => running?.controller.abort(),

    async compactAndRetry(itemId) {
      if (core.facts().phase !== 'idle') return
      if (!core.turns.has(itemId)) {
        tellNoRetry()
        return
      }
      core.change({ phase: 'connecting', compacting: true })
      const outcome = await compaction.run()
      core.change({ phase: 'idle', compacting: false })
      if (outcome !== 'ok') return
      toast(translate('已压缩上下文，正在重试'))
      retry(itemId)
    },

    regenerate({ serverId }) {
      const { phase, conversation, activeModelId } = core.facts()
      if (phase !== 'idle' || !conversation || !activeModelId) return
      if (!serverId) {
        toast(translate('该消息还没同步完成，稍后再试'))
        return
      }
      const turn = createTurn(core, { content: '', webSearch: 'off', regenerateOf: serverId })
      void run(turn, { controller: begin(), hasDraft: false })
    },
  }
}

const isFailedQuestion = ({ serverId, role, status }: ChatItem, messageId: string | undefined): boolean =>
  serverId === messageId && role === 'user' && status === 'failed'

function place(items: readonly ChatItem[], added: readonly ChatItem[], after: string | null): readonly ChatItem[] {
  const index = after === null ? -1 : items.findIndex(({ serverId }) => serverId === after)
  return index < 0 ? [...items, ...added] : items.toSpliced(index + 1, 0, ...added)
}

function answerQuestion(
  items: readonly ChatItem[],
  { questionId, questionChange }: Turn,
  { userMessageId, requestId }: CompletedStreamEvent,
): readonly ChatItem[] {
  if (!userMessageId) return items
  return withItem(items, ({ id, serverId }) => id === questionId || serverId === userMessageId, {
    ...questionChange,
    serverId: userMessageId,
    requestId,
    status: 'completed',
  })
}

function markFailed(
  items: readonly ChatItem[],
  { questionId, questionChange, request }: Turn,
  { userMessageId, requestId }: Extract<StreamEvent, { type: 'failed' }>,
): readonly ChatItem[] {
  if (!userMessageId) return items
  const change = request.retryOfMessageId
    ? { ...questionChange, requestId, status: 'failed' as const }
    : { serverId: userMessageId, requestId }
  return withItem(items, ({ id, serverId }) => id === questionId || serverId === userMessageId, change)
}

/** The backend may have answered in another price group than it was asked for. */
function groupOfAnswer(facts: ChatFacts, conversationId: string, { request }: Turn, groupId?: string): Patch {
  if (!groupId || groupId === (request.group ?? facts.modelGroups?.defaultGroupId)) return {}
  return withConversation(facts, conversationId, other => ({ ...other, modelGroupId: groupId }))
}

function withoutGroup(facts: ChatFacts): Patch {
  const { conversation } = facts
  return {
    chosenGroupId: null,
    ...(conversation && withConversation(facts, conversation.id, other => ({ ...other, modelGroupId: null }))),
  }
}

function ignore() {
  // The user has been told what matters; this was tidying up.
}
