import type { ChatItem, CompletedStreamEvent, FailedStreamEvent } from '../../core/api/types'
import type { Turn } from '../rules/askedTurns'
import { withItem } from './chatCore'

type Items = readonly ChatItem[]

export const isFailedQuestion = (
  { serverId, role, status }: ChatItem,
  messageId: string | undefined,
): boolean => messageId !== undefined && serverId === messageId && role === 'user' && status === 'failed'

/** The answer, and the question if the server lacks it: behind the stored message that the user chose, or at the end. */
export function withNewTurn(items: Items, { question, request }: Turn, answer: ChatItem): Items {
  const added = question && !question.serverId ? [question, answer] : [answer]
  const after = request.regenerateOfMessageId ?? request.retryOfMessageId
  const index = items.findIndex(({ serverId }) => after !== undefined && serverId === after)
  return index < 0 ? [...items, ...added] : items.toSpliced(index + 1, 0, ...added)
}

/** The question after its answer: it is stored now, with what was sent last. */
export function withAnsweredQuestion(
  items: Items,
  turn: Turn,
  { userMessageId, requestId }: CompletedStreamEvent,
): Items {
  if (!userMessageId) return items
  const change = { ...turn.questionChange, serverId: userMessageId, requestId, status: 'completed' as const }
  return withItem(items, isQuestionOf(turn, userMessageId), change)
}

/** An answer that was there all along may have been on the page already, with its question. */
export function withoutTwins(items: Items): Items {
  const lastPlaces = new Map(items.map(({ serverId }, index) => [serverId, index]))
  return items.filter(({ serverId }, index) => !serverId || lastPlaces.get(serverId) === index)
}

/** The question of a failed answer. The answer offers the retry, unless the question had failed before. */
export function withUnansweredQuestion(items: Items, turn: Turn, event: FailedStreamEvent): Items {
  const { userMessageId, requestId } = event
  if (!userMessageId) return items
  const again = turn.request.retryOfMessageId && { ...turn.questionChange, status: 'failed' as const }
  return withItem(items, isQuestionOf(turn, userMessageId), { ...again, serverId: userMessageId, requestId })
}

const isQuestionOf =
  ({ question }: Turn, messageId: string) =>
  ({ id, serverId }: ChatItem): boolean =>
    id === question?.id || serverId === messageId
