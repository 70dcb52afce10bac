import type { QichuanApi } from '../../core/api/QichuanApi'
import { unfinishedStorage } from '../../core/storage/safe'
import type { ChatState } from '../state/chatState'
import { fromMessageContent } from './chatItems'

const UNSENT_PREFIX = 'qc.vnext.chat.unsent.'
const RECENT_MESSAGES = 20

/** A question that left the composer and is not known to have reached the server: the page alone shows it. */
export interface UnsentQuestion {
  readonly conversationId: string | null
  readonly text: string
}

const isQuestion = (value: unknown): value is UnsentQuestion => {
  if (typeof value !== 'object' || value === null) return false
  const { text, conversationId } = value as Record<string, unknown>
  return typeof text === 'string' && (conversationId === null || typeof conversationId === 'string')
}

/** Oldest first. */
export function readUnsent(userId: string | null): readonly UnsentQuestion[] {
  const stored = userId && unfinishedStorage.getJson(UNSENT_PREFIX + userId)
  return Array.isArray(stored) ? stored.filter(isQuestion) : []
}

/** A page that has just been left may still write here: everyone changes what is stored, nobody keeps a copy. */
function changeUnsent(
  userId: string | null,
  change: (questions: readonly UnsentQuestion[]) => readonly UnsentQuestion[],
): void {
  const before = readUnsent(userId)
  const after = change(before)
  if (!userId || (before.length === 0 && after.length === 0)) return
  if (after.length > 0) unfinishedStorage.setJson(UNSENT_PREFIX + userId, after)
  else unfinishedStorage.remove(UNSENT_PREFIX + userId)
}

export const addUnsent = (userId: string | null, question: UnsentQuestion): void =>
  changeUnsent(userId, questions => [...questions, question])

export const dropUnsent = (userId: string | null, text: string): void =>
  changeUnsent(userId, questions => questions.filter(question => question.text.trim() !== text.trim()))

/** Whoever deletes a conversation wants its questions gone, too. */
export const dropUnsentOf = (userId: string | null, conversationId: string): void =>
  changeUnsent(userId, questions => questions.filter(question => question.conversationId !== conversationId))

/** A new chat has become a conversation, or is one no more. */
export const moveUnsent = (userId: string | null, from: string | null, to: string | null): void =>
  changeUnsent(userId, questions =>
    questions.map(question =>
      question.conversationId === from ? { ...question, conversationId: to } : question,
    ),
  )

/** A failed turn may leave its question on this page alone, where a reload would lose it. */
export function hasReachedServer(text: string, { items }: Pick<ChatState, 'items'>): boolean {
  const question = items.findLast(item => item.role === 'user' && item.content === text.trim())
  return question?.serverId !== undefined
}

/** Those that the server does not have. It is asked itself: what a page shows as it starts may be older. */
export async function findUndelivered(
  api: QichuanApi,
  conversationId: string | null,
  questions: readonly UnsentQuestion[],
): Promise<readonly UnsentQuestion[]> {
  if (conversationId === null) return questions
  try {
    const { items } = await api.conversations.messages(conversationId, { limit: RECENT_MESSAGES })
    const asked = items.flatMap(({ role, content }) =>
      role === 'user' ? fromMessageContent(content).content.trim() : [],
    )
    return questions.filter(({ text }) => !asked.includes(text.trim()))
  } catch {
    // Better twice than lost.
    return questions
  }
}
