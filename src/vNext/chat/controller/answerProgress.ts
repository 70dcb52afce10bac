import type { ChatItem, ChatStreamRequest, StreamEvent } from '../../core/api/types'
import { createApiError } from '../../core/errors'
import { answerText } from '../rules/chatItems'

/** An answer while it is written. */
export interface AnswerProgress {
  readonly item: ChatItem
  /** Text that is shown only when the answer is complete. */
  readonly withheld: string
}

interface AnswerRules {
  readonly isLive: boolean
  readonly webSearch: ChatStreamRequest['webSearch']
  readonly elapsedMs: number
}

/** The answer after one more event of its stream. */
export function advanceAnswer(
  { item: before, withheld }: AnswerProgress,
  event: StreamEvent,
  { isLive, webSearch, elapsedMs }: AnswerRules,
): AnswerProgress {
  const item: ChatItem = { ...before, requestId: event.requestId }
  const progress = { item, withheld }
  const firstTokenMs = item.firstTokenMs ?? elapsedMs

  switch (event.type) {
    case 'heartbeat':
      return progress
    case 'delta':
      return isLive
        ? { item: { ...item, firstTokenMs, content: item.content + event.text }, withheld }
        : { item: { ...item, firstTokenMs }, withheld: withheld + event.text }
    case 'reasoning':
      return { item: { ...item, firstTokenMs, reasoning: (item.reasoning ?? '') + event.text }, withheld }
    case 'usage':
      return { item: { ...item, usage: event.usage, model: event.usage.model || item.model }, withheld }
    case 'completed': {
      const { messageId, usage, genImages, sources, stateboard, finishReason, model } = event
      const searched = event.searchStatus ?? (webSearch === true ? 'ok' : 'none')
      const settled = settleAnswer(progress, {
        status: 'completed',
        ...(messageId && { serverId: messageId }),
        ...(usage && { usage }),
        ...(genImages?.length && { genImages }),
        ...(webSearch && { searchStatus: searched }),
        ...(sources?.length && { sources }),
        ...(stateboard && { stateboard }),
        ...(finishReason && { finishReason }),
        ...(model && { model }),
      })
      const content = answerText(settled.item.content, Boolean(genImages?.length))
      return { ...settled, item: { ...settled.item, content } }
    }
    case 'failed': {
      const { code, message, retryable, compactHint } = event
      const error = createApiError({ code, message, retryable, compactHint: compactHint || undefined })
      return settleAnswer(progress, { status: 'failed', error })
    }
    case 'cancelled':
      return settleAnswer(progress, {
        status: 'cancelled',
        ...(event.messageId && { serverId: event.messageId }),
      })
  }
}

/** Ends the answer; what was withheld shows now. */
export function settleAnswer({ item, withheld }: AnswerProgress, end: Partial<ChatItem>): AnswerProgress {
  return { item: { ...item, content: withheld || item.content, ...end }, withheld: '' }
}
