import type { QichuanApi } from '../../core/api/QichuanApi'
import { tabStorage } from '../../core/storage/safe'
import { fromMessageContent } from '../controller/chatItems'
import type { ChatState } from '../controller/chatState'

const UNSENT_PREFIX = 'qc.vnext.chat.unsent.'
const RECENT_MESSAGES = 20

/** A question that left the composer and is not known to have reached the server. */
export interface UnsentQuestion {
  readonly conversationId: string | null
  readonly text: string
}

export function readUnsent(userId: string | null): UnsentQuestion | null {
  const stored = userId ? tabStorage.getJson(UNSENT_PREFIX + userId) : null
  if (typeof stored !== 'object' || stored === null || !('text' in stored) || !('conversationId' in stored)) {
    return null
  }
  const { text, conversationId } = stored
  const isWhole = typeof text === 'string' && (conversationId === null || typeof conversationId === 'string')
  return isWhole ? { text, conversationId } : null
}

export function writeUnsent(userId: string | null, question: UnsentQuestion | null): void {
  if (!userId) return
  if (question) tabStorage.setJson(UNSENT_PREFIX + userId, question)
  else tabStorage.remove(UNSENT_PREFIX + userId)
}

/** A failed turn may leave its question on this page alone, where a reload would lose it. */
export function hasReachedServer(text: string, { items }: ChatState): boolean {
  const question = items.findLast(item => item.role === 'user' && item.content === text.trim())
  return !question || question.serverId !== undefined || items.at(-1)?.status === 'completed'
}

/** Asks the server itself: what a page shows as it starts may be older than the question. */
export async function isOnServer(
  api: QichuanApi,
  { conversationId, text }: UnsentQuestion,
): Promise<boolean> {
  if (conversationId === null) return false
  try {
    const { items } = await api.conversations.messages(conversationId, { limit: RECENT_MESSAGES })
    return items.some(
      ({ role, content }) => role === 'user' && fromMessageContent(content).content === text.trim(),
    )
  } catch {
    // Better twice than lost.
    return false
  }
}
