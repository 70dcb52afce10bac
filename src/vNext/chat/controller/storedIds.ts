import type { ChatItem } from '../../core/api/types'
import { forgetAsked } from '../rules/askedTurns'
import { isSameMessage, toChatItems } from '../rules/chatItems'
import type { ChatCore } from './chatCore'
import { MESSAGES_PER_PAGE } from './compaction'
import { askedIn } from './showTalk'

/** What a server keeps of a stopped answer, it has kept by then. */
export const STOPPED_MS = 1500

/** The server's id of a message. A turn that was stopped, or whose line broke, has told none. */
export async function storedIdOf(core: ChatCore, message: ChatItem): Promise<string | undefined> {
  if (message.serverId || !message.requestId) return message.serverId
  return (await learnStoredIds(core)).find(stored => isSameMessage(message, stored))?.id
}

/** Without them, nobody could edit what was stopped or have it answered anew. */
export function learnStoredIdsSoon(core: ChatCore): void {
  core.clock.after(STOPPED_MS, () => {
    learnStoredIds(core).catch(() => {
      // Deleting the message asks once more.
    })
  })
}

/** Answers the latest messages that the server has of the open talk, and gives the ones on the page their ids. */
async function learnStoredIds({ api, userId, facts, change }: ChatCore): Promise<readonly ChatItem[]> {
  const { conversation } = facts()
  if (!conversation) return []
  const page = await api.conversations.messages(conversation.id, { limit: MESSAGES_PER_PAGE })
  const stored = toChatItems(page.items)
  // Who opens the conversation anew gets all of it anyway.
  if (facts().conversation?.id !== conversation.id || facts().opening) return stored
  const named = facts().items.map(item => {
    const known = item.serverId ? undefined : stored.find(other => isSameMessage(item, other))
    return known ? { ...item, serverId: known.id } : item
  })
  change({ items: named })
  for (const { key, stage, requestId } of askedIn(userId, conversation.id)) {
    const own = stored.filter(item => item.requestId === requestId)
    const ids = own.map(({ id }) => id)
    const isOver = stage === 'stopped' && own.some(({ role }) => role === 'assistant')
    if (isOver) forgetAsked(userId, key, ids)
  }
  return stored
}
