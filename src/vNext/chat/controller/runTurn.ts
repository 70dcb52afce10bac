import type { ChatItem, ChatStreamRequest, CompletedStreamEvent } from '../../core/api/types'
import {
  API_ERROR_CODES,
  type ApiError,
  createApiError,
  endsAttempts,
  toApiError,
  wasAnswered,
  writeFailure,
} from '../../core/errors'
import { translate } from '../../core/i18n/translate'
import { makeIdempotencyKey } from '../../core/idempotency'
import { acceptsLocalData } from '../../core/storage/caches'
import { modelGroupPrefKey } from '../../core/storage/keys'
import { deviceStorage } from '../../core/storage/safe'
import { forgetAsked, readAsked, storedQuestionOf, type Turn } from '../rules/askedTurns'
import { localItemId } from '../rules/conversationRules'
import { interrupted } from '../rules/talk'
import type { SendOutcome } from '../state/chatState'
import { type AnswerProgress, advanceAnswer, settleAnswer } from './answerProgress'
import { onPageLeave } from './browserEnvironment'
import { type ChatCore, withConversation, withItem, withLatestTurn } from './chatCore'
import type { ChatFacts } from './chatFacts'
import type { ConversationMemory } from './conversationMemory'
import { backToNewChat, discardConversation, type MadeConversation, makeConversation } from './firstMessage'
import { learnStoredIdsSoon } from './storedIds'
import { withAnsweredQuestion, withNewTurn, withoutTwins, withUnansweredQuestion } from './turnItems'
import { recordTurn } from './turnRecord'
import { untilAborted } from './untilAborted'

/** Where the backend has not answered itself: a first attempt still runs (409), or a gateway gave up waiting (504). */
const UNDERWAY_STATUSES: readonly unknown[] = [409, 504]
const TIMELINE_DELAY_MS = 600
const MEMORY_DELAY_MS = 800

/** Why a turn is aborted whose page goes away: the server goes on with it. */
export const PAGE_LEFT = new DOMException('The page was left', 'AbortError')

type Patch = Partial<ChatFacts>

export interface TurnRun {
  readonly signal: AbortSignal
  /** The composer waits for the outcome, and holds what was sent until then. */
  readonly hasDraft: boolean
  /** What an earlier attempt has brought of the answer; it stays if this one brings nothing. */
  readonly seen?: string
  /** Told the backend's name for the request, by which it can be cancelled. */
  readonly onRequest: (requestId: string) => void
}

/** One turn, from its empty answer to the end of the stream. Never fails: what went wrong stands in the answer. */
export async function runTurn(
  core: ChatCore,
  memory: ConversationMemory,
  turn: Turn,
  { signal, hasDraft, seen = '', onRequest }: TurnRun,
): Promise<SendOutcome> {
  const { api, clock } = core
  const { request, isLive, question } = turn
  const startedAt = clock.now()
  const answerId = localItemId('a')
  let made: MadeConversation | null = null
  let dropFrame: (() => void) | null = null
  let progress: AnswerProgress = {
    item: {
      id: answerId,
      role: 'assistant',
      content: '',
      status: 'streaming',
      model: request.model,
      createdAt: new Date(startedAt).toISOString(),
    },
    withheld: '',
  }

  const withAnswer = (facts: ChatFacts): ChatFacts => ({
    ...facts,
    items: facts.items.map(item => (item.id === answerId ? progress.item : item)),
  })
  // The stream may bring many pieces between two paints; the page hears of them together.
  const showSoon = () => {
    dropFrame ??= clock.onNextFrame(() => {
      dropFrame = null
      core.change(facts => ({ items: withAnswer(facts).items, phase: 'streaming' }))
    })
  }
  const finish = (change: (facts: ChatFacts) => Patch = () => ({})) => {
    dropFrame?.()
    const { requestId, content } = progress.item
    core.change(facts => {
      const answered = withAnswer(facts)
      // Without a request the backend has heard nothing of the turn.
      if (requestId === undefined) return { items: answered.items, phase: 'idle', ...change(answered) }
      const items = withItem(answered.items, ({ id }) => id === question?.id, { requestId })
      const now = new Date(clock.now()).toISOString()
      const shown = withLatestTurn({ ...answered, items }, content.trim() || request.content, now)
      return { ...shown, phase: 'idle', ...change(shown) }
    })
  }
  const settle = (end: Partial<ChatItem>) => {
    progress = settleAnswer(progress, end)
    if (!progress.item.content) progress = { ...progress, item: { ...progress.item, content: seen } }
  }
  const fail = (error: ApiError, patch: Patch = {}) => {
    settle({ status: 'failed', error })
    finish(() => patch)
  }

  const record = recordTurn(core, turn, answerId)
  let isReloading = false
  const stopWatching = onPageLeave(() => {
    isReloading = true
  })
  core.select()
  core.change(({ items }) => ({
    items: withNewTurn(items, turn, progress.item),
    phase: 'connecting',
    awaited: [],
    banner: null,
  }))

  try {
    made = core.facts().conversation ? null : await makeConversation(core, turn, signal)
    const conversationId = (made?.conversation ?? core.facts().conversation)?.id ?? ''
    const body: ChatStreamRequest = { conversationId, ...request }
    record.ask(conversationId)
    const events = api.chat.stream(body, { idempotencyKey: turn.key, signal })

    for await (const event of untilAborted(events, signal)) {
      onRequest(event.requestId)
      record.hear(event.requestId)
      const elapsedMs = clock.now() - startedAt
      progress = advanceAnswer(progress, event, { isLive, webSearch: request.webSearch, elapsedMs })

      switch (event.type) {
        case 'delta':
          if (isLive) showSoon()
          break
        case 'reasoning':
          showSoon()
          break
        case 'completed': {
          record.end(event.userMessageId, event.messageId)
          const replaced = takeOtherAttempts(core, turn, event.userMessageId ?? request.retryOfMessageId)
          finish(facts => ({
            items: withoutTwins(
              withAnsweredQuestion(facts.items, turn, event).filter(({ id }) => !replaced.includes(id)),
            ),
            ...withGroupOfAnswer(facts, conversationId, turn, event.groupId),
          }))
          scheduleMemory(core, memory, conversationId, event)
          return 'ok'
        }
        case 'failed': {
          const { userMessageId } = event
          record.fail(userMessageId, progress.item.error ?? null)
          // The backend refuses every earlier attempt at this question from now on.
          const replaced = takeOtherAttempts(core, turn, userMessageId)
          finish(({ items }) => ({
            items: withUnansweredQuestion(items, turn, event).filter(({ id }) => !replaced.includes(id)),
          }))
          return 'ok'
        }
        case 'cancelled':
          record.note({ stage: 'stopped' })
          finish()
          learnStoredIdsSoon(core)
          return 'ok'
      }
    }
    record.note({ failure: interrupted(), ...(!record.isHeard() && { stage: 'unsent' }) })
    fail(interrupted())
    return 'ok'
  } catch (thrown) {
    const error = toApiError(thrown, signal)
    // A line that broke says nothing of the answer, and neither does a gateway that has waited for it in vain. A
    // refusal does, and so does the end of the session.
    const isUnderway = signal.aborted
      ? signal.reason === PAGE_LEFT && (record.isHeard() || core.isSignedIn())
      : !wasAnswered(error) && (record.isHeard() || isReloading || UNDERWAY_STATUSES.includes(error.status))
    const isStopped = signal.aborted && signal.reason !== PAGE_LEFT
    if (isStopped) record.note({ stage: 'stopped' })
    else if (!isUnderway) record.note({ stage: 'unsent' })
    if (signal.aborted || error.code === 'ABORTED') {
      settle({ status: 'cancelled' })
      finish()
      if (isStopped && record.isHeard()) learnStoredIdsSoon(core)
      return 'ok'
    }

    const isUnpaid = error.code === API_ERROR_CODES.INSUFFICIENT_BALANCE
    const hasLostGroup = error.code === 'GROUP_NOT_FOUND' && request.group !== undefined
    const reason = (facts: ChatFacts): Patch => ({
      ...(isUnpaid && { banner: error }),
      ...(hasLostGroup && withoutGroup(facts)),
    })
    if ((isUnpaid || hasLostGroup) && hasDraft) {
      finish(facts => ({
        ...reason(facts),
        items: facts.items.filter(({ id, serverId }) => id !== answerId && (id !== question?.id || serverId)),
        ...(made && backToNewChat(facts, made)),
      }))
      record.end()
      if (made) discardConversation(core, made)
      if (hasLostGroup) forgetGroup(core)
      return 'restore_composer'
    }

    // Nobody else holds the text of a retry: its answer stays, to be tried again.
    // After topping up, signing in or a little while, or in the default group, trying again helps.
    const isRetryable = error.retryable || isUnpaid || hasLostGroup || !endsAttempts(error)
    const isInDoubt = !record.isHeard() && writeFailure(error, true) !== error
    // Whoever has asked something wonders about the answer, and the money.
    const message = isInDoubt ? translate('没有等到回答；重试不会重复扣费') : error.message
    // The place of a failed question is taken by its old words: the composer holds the new ones.
    const isReturned = hasDraft && request.retryOfMessageId !== undefined && !isUnderway
    const failure = createApiError({ ...error, message, retryable: isRetryable && !isReturned })
    fail(failure, reason(core.facts()))
    record.note({ failure, ...(isReturned && { stage: 'returned' }) })
    if (hasLostGroup) {
      const { group: _lost, ...plain } = request
      const again = { ...turn, request: plain, key: makeIdempotencyKey('chat') }
      record.end()
      recordTurn(core, again, answerId).note({ failure })
      forgetGroup(core)
    }
    return isReturned ? 'restore_composer' : 'ok'
  } finally {
    stopWatching()
  }
}

/** Other attempts at the same question, the first one included, which have become pointless. */
function takeOtherAttempts({ userId }: ChatCore, turn: Turn, messageId: string | undefined): string[] {
  if (!messageId) return []
  const others = readAsked(userId).filter(
    other => other.key !== turn.key && storedQuestionOf(other) === messageId,
  )
  for (const { key } of others) forgetAsked(userId, key)
  return others.map(({ answerId }) => answerId)
}

/** The backend may have answered in another price group than it was asked for. */
function withGroupOfAnswer(
  facts: ChatFacts,
  conversationId: string,
  { request }: Turn,
  groupId: string | undefined,
): Patch {
  if (!groupId || groupId === (request.group ?? facts.modelGroups?.defaultGroupId)) return {}
  return withConversation(facts, conversationId, other => ({ ...other, modelGroupId: groupId }))
}

function withoutGroup(facts: ChatFacts): Patch {
  const id = facts.conversation?.id ?? ''
  return { chosenGroupId: null, ...withConversation(facts, id, other => ({ ...other, modelGroupId: null })) }
}

function forgetGroup(core: ChatCore): void {
  const { api, userId, toast } = core
  const { conversation } = core.facts()
  toast(translate('该分组已不可用，已回到默认分组，请重新发送'))
  if (acceptsLocalData(userId)) deviceStorage.remove(modelGroupPrefKey(userId))
  if (!conversation) return
  api.conversations.update(conversation.id, { modelGroupId: null }).catch(() => {
    // The next turn is told again that the group is gone.
  })
}

function scheduleMemory(
  { clock }: ChatCore,
  memory: ConversationMemory,
  conversationId: string,
  { timelineDue, memoryDue }: CompletedStreamEvent,
): void {
  if (timelineDue) clock.after(TIMELINE_DELAY_MS, () => void memory.foldTimeline(conversationId))
  if (memoryDue) clock.after(MEMORY_DELAY_MS, () => void memory.extractMemories(conversationId))
}
