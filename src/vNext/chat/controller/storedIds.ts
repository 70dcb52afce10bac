import { isSameMessage, toChatItems } from '../rules/chatItems'
import type { ChatCore } from './chatCore'
import { MESSAGES_PER_PAGE } from './compaction'

/** Gives the open talk's messages the ids that the server has for them, where their turn ended too early to tell. */
export async function learnStoredIds({ api, facts, change }: ChatCore): Promise<void> {
  const { conversation } = facts()
  if (!conversation) return
  const page = await api.conversations.messages(conversation.id, { limit: MESSAGES_PER_PAGE })
  const stored = toChatItems(page.items)
  // Who opens the conversation anew gets all of it anyway.
  if (facts().conversation?.id !== conversation.id || facts().opening) return
  change(({ items }) => ({
    items: items.map(item => {
      const known = item.serverId ? undefined : stored.find(other => isSameMessage(item, other))
      return known ? { ...item, serverId: known.id } : item
    }),
  }))
}
