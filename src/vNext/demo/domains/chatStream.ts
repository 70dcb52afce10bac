import type { QichuanApi } from '../../core/api/QichuanApi'
import type {
  ChatMessage,
  ChatStreamRequest,
  Conversation,
  SearchSource,
  StreamEvent,
} from '../../core/api/types'
import type { MockScenarioId } from '../../core/demo/scenarios'
import type { DemoContext } from '../engine/context'
import { notFoundError, refusal } from '../engine/errors'
import { replayableStream, streamOf } from '../engine/replayableStream'
import { waitOf } from '../engine/scenarioEffects'
import { isMemoryDue } from '../shared/checks'
import { chargeUsage } from '../shared/money'
import { PLAIN_MULTIPLIER } from '../shared/prices'
import { createQuestions } from './talks/questions'
import { composeReply, replyChunks } from './talks/reply'
import { scriptStateboard } from './talks/script'
import { resolveTurnGroup } from './talks/turnGroup'

const COST = 320_000
/** Messages in a role-play conversation from which its older ones are folded into the timeline. */
const TIMELINE_DUE_AFTER = 20

const DOCUMENTATION = 'https://docs.qichuan.example'
const SEARCH_SOURCES: readonly SearchSource[] = [
  { index: 1, title: '栖川内测说明 · 一个账号用多家模型', url: `${DOCUMENTATION}/docs/intro` },
  { index: 2, title: '上下文窗口是什么 · 常见问题', url: `${DOCUMENTATION}/docs/context-window` },
]

interface Breakdown {
  /** The chunk in whose place the failure comes. */
  at(chunkCount: number): number
  message: string
  compactHint?: true
}

const BREAKDOWNS: { readonly [Scenario in MockScenarioId]?: Breakdown } = {
  streamfail: { at: chunkCount => Math.floor(chunkCount / 3), message: '模型服务暂时不可用' },
  ctxtimeout: {
    at: () => 0,
    message: '模型处理这次请求超时了——对话内容较多时更容易发生',
    compactHint: true,
  },
}

/** The turns of a chat: canned replies, paced, stored and charged like real ones. */
export function createChatStreamDomain(context: DemoContext) {
  const { state, clock, begin, idempotent, forgetIdempotent, writeOnce, nowText } = context
  const questions = createQuestions(context)

  const messagesOf = (conversationId: string) => state.messages.get(conversationId) ?? []

  const isScript = (conversation: Conversation | undefined) =>
    conversation?.kind === 'roleplay' &&
    state.roleplay.cards.some(
      ({ id, type, divinationKind }) =>
        id === conversation.characterId && type === 'script' && !divinationKind,
    )

  /** Puts the answer behind the one it replaces in the talk, or at the end. */
  function storeAnswer(answer: ChatMessage, regeneratedId: string | undefined) {
    const messages = messagesOf(answer.conversationId)
    const place = messages.findIndex(({ id }) => id === regeneratedId) + 1 || messages.length
    state.messages.set(answer.conversationId, [...messages.slice(0, place), answer, ...messages.slice(place)])
  }

  /** Nothing of a turn is stored before its outcome is known. */
  async function* runTurn(
    request: ChatStreamRequest,
    key: string,
    signal: AbortSignal | undefined,
  ): AsyncGenerator<StreamEvent> {
    const turn = ++state.chatSeq
    const requestId = `req_mock_${turn}`
    const scenario = await begin('chat.stream', signal)
    if (scenario === 'insufficient') {
      throw refusal(402, 'INSUFFICIENT_BALANCE', '可用余额不足，请先充值后再发送')
    }

    const { conversationId, regenerateOfMessageId, model } = request
    const isRegeneration = regenerateOfMessageId !== undefined
    const conversation = state.conversations.find(({ id }) => id === conversationId)
    const group = resolveTurnGroup(state, conversation, request)
    state.messages.set(conversationId, messagesOf(conversationId))
    const question = questions.open(request, key)

    const recordQuestion = (status: 'completed' | 'failed') =>
      isRegeneration
        ? {}
        : {
            userMessageId: questions.recordChatUserMessage(question, {
              newId: `mock-usr-${turn}`,
              requestId,
              status,
            }).id,
          }

    let sequence = 0
    const stamp = () => ({ requestId, sequence: ++sequence })

    try {
      if (scenario === 'slow') yield { type: 'heartbeat', ...stamp() }
      if (isRegeneration && !messagesOf(conversationId).some(({ id }) => id === regenerateOfMessageId)) {
        throw notFoundError('要重新回答的消息')
      }

      const reply = composeReply({
        prompt: question.prompt,
        systemPrompt: conversation?.systemPrompt,
        isRegeneration,
        isScript: isScript(conversation),
      })
      const chunks = replyChunks(reply)
      const breakdown = BREAKDOWNS[scenario]
      const breaksAt = breakdown?.at(chunks.length)

      for (const [index, text] of chunks.entries()) {
        await clock.wait(waitOf('chat.chunk', scenario), signal)
        if (signal?.aborted) {
          yield { type: 'cancelled', ...stamp() }
          return
        }
        if (breakdown && index === breaksAt) {
          const stored = recordQuestion('failed')
          // The same request may come again under its key, and then has to run.
          forgetIdempotent('chat.stream', key)
          yield {
            type: 'failed',
            ...stamp(),
            code: 'UPSTREAM_ERROR',
            message: breakdown.message,
            ...(breakdown.compactHint && { compactHint: true }),
            retryable: true,
            ...stored,
          }
          return
        }
        yield { type: 'delta', ...stamp(), text }
      }

      const { usage, wallet } = chargeUsage(context, {
        requestId,
        model,
        inputTokens: 486,
        outputTokens: 232,
        cachedInputTokens: 305,
        costMicrounits: Math.round((COST * (group?.multiplierMicros ?? PLAIN_MULTIPLIER)) / PLAIN_MULTIPLIER),
        durationMs: scenario === 'slow' ? 12_400 : 3600,
        ...(group && { groupId: group.id, groupMultiplierMicros: group.multiplierMicros }),
      })
      const stored = recordQuestion('completed')
      const messageCount = messagesOf(conversationId).length + 1
      const board = isScript(conversation) && { stateboard: scriptStateboard(messageCount) }
      const answer: ChatMessage = {
        id: `mock-msg-${turn}`,
        conversationId,
        role: 'assistant',
        content: reply,
        status: 'completed',
        model,
        requestId,
        usage,
        ...board,
        createdAt: nowText(),
      }
      storeAnswer(answer, regenerateOfMessageId)

      yield { type: 'usage', ...stamp(), usage }
      yield {
        type: 'completed',
        ...stamp(),
        messageId: answer.id,
        ...stored,
        ...(group && { groupId: group.id }),
        model,
        usage,
        wallet,
        ...(request.webSearch && searchOutcome(scenario)),
        ...board,
        ...(conversation?.kind === 'roleplay' && messageCount >= TIMELINE_DUE_AFTER && { timelineDue: true }),
        ...(request.memoryOff !== true && isMemoryDue(state, conversationId) && { memoryDue: true }),
      }
    } finally {
      questions.close(question)
    }
  }

  return {
    chat: {
      stream: (request, { idempotencyKey, signal }) =>
        streamOf(
          idempotent('chat.stream', idempotencyKey, request, () =>
            replayableStream(runTurn(request, idempotencyKey, signal)),
          ),
        ),

      /** A demo reply stops by its signal alone. */
      cancel: (requestId, key) => writeOnce('chat.cancel', key, { requestId }, () => {}),
    },
  } satisfies Pick<QichuanApi, 'chat'>
}

const searchOutcome = (scenario: MockScenarioId) =>
  scenario === 'searchunconfigured'
    ? { searchStatus: 'unconfigured' as const, sources: [] }
    : { searchStatus: 'ok' as const, sources: [...SEARCH_SOURCES] }
