/*
 * Finds messages by a case-insensitive substring and cuts a snippet around the first match in
 * each. `searchMessages` picks the conversations and orders the hits, while `hitOf` judges a
 * single message and gives null when it does not count.
 */
import type { ChatMessage, Conversation, SearchHit } from '../../../core/api/types'
import { newestFirst } from '../../engine/paging'
import { cutText } from '../../shared/cutText'
import type { DemoState } from '../../state/types'
import { messageText } from './messageText'

const MAX_HITS = 30
/** How much of the text a hit shows on either side of the match. */
const CONTEXT = 30

/** The messages of the listed conversations that hold the query, newest first. */
export function searchMessages(
  { conversations, messages }: DemoState,
  query: string,
  conversationId: string | undefined,
): SearchHit[] {
  const needle = query.trim().toLowerCase()
  // Every text contains the empty string, so a blank query would otherwise hit every message.
  if (needle === '') return []
  const searched =
    conversationId === undefined ? conversations : conversations.filter(({ id }) => id === conversationId)
  const hits = searched.flatMap(conversation =>
    (messages.get(conversation.id) ?? []).flatMap(message => hitOf(conversation, message, needle) ?? []),
  )
  // Sorts before cutting, so that the limit drops the oldest hits.
  return newestFirst(hits).slice(0, MAX_HITS)
}

function hitOf(conversation: Conversation, message: ChatMessage, needle: string): SearchHit | null {
  const { id, role, content, createdAt } = message
  if (role !== 'user' && role !== 'assistant') return null
  const text = messageText(content)
  const place = text.toLowerCase().indexOf(needle)
  if (place < 0) return null
  // In a text of 100 characters, a match of 2 at place 40 shows 10 to 72, with an ellipsis on both
  // sides.
  const start = Math.max(0, place - CONTEXT)
  const end = Math.min(text.length, place + needle.length + CONTEXT)
  return {
    messageId: id,
    conversationId: conversation.id,
    conversationTitle: conversation.title,
    role,
    snippet: `${start > 0 ? '…' : ''}${cutText(text, start, end)}${end < text.length ? '…' : ''}`,
    createdAt,
  }
}
