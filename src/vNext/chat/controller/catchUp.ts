import type { ChatItem, ChatMessage, Conversation, Page } from '../../core/api/types'
import { isSameMessage, toChatItems } from '../rules/chatItems'
import type { ChatCore } from './chatCore'
import { type ChatFacts, isBusy, isSettled } from './chatFacts'
import { MESSAGES_PER_PAGE } from './compaction'
import { CONVERSATIONS_PER_PAGE, withFreshConversations } from './conversationView'

const LEAST_PAUSE_MS = 5000

const isAtRest = (facts: ChatFacts) =>
  isSettled(facts) && !isBusy(facts) && facts.followed === null && facts.opening === null

/** Shows whoever comes back to an open page what was said on another device. Without an answer nothing changes. */
export function createCatchUp(core: ChatCore): () => () => void {
  const { api, clock } = core
  let caughtUpAt = clock.now()

  async function catchUp(): Promise<void> {
    const { conversation, conversations, items } = core.facts()
    if (!isAtRest(core.facts()) || clock.now() - caughtUpAt < LEAST_PAUSE_MS) return
    caughtUpAt = clock.now()
    const [list, messages] = await Promise.all([
      api.conversations.list({ limit: CONVERSATIONS_PER_PAGE }).catch(() => null),
      conversation &&
        api.conversations.messages(conversation.id, { limit: MESSAGES_PER_PAGE }).catch(() => null),
    ])
    // A phone shows the page before it has found its network, and tells of that a moment later.
    if (!list) caughtUpAt = Number.NEGATIVE_INFINITY
    if (!core.isSignedIn() || !isAtRest(core.facts())) return
    // What the user has changed in the meantime is newer.
    core.change(facts => ({
      ...(list && facts.conversations === conversations && withNewList(facts, list)),
      ...(messages && facts.items === items && withNewMessages(facts, messages)),
    }))
  }

  return () => core.onReturn(() => void catchUp())
}

function withNewList({ conversation, conversations }: ChatFacts, list: Page<Conversation>) {
  return {
    // What a complete list does not name has been deleted.
    ...withFreshConversations(list.nextCursor ? conversations : [], list),
    conversation: list.items.find(({ id }) => id === conversation?.id) ?? conversation,
  }
}

function withNewMessages({ items, visit }: ChatFacts, page: Page<ChatMessage>): Partial<ChatFacts> {
  const stored = toChatItems(page.items)
  const isIn = (list: readonly ChatItem[]) => (item: ChatItem) =>
    list.some(other => isSameMessage(item, other))
  const isShown = isIn(items)
  const firstKnown = stored.findIndex(isShown)
  // A question that failed is here alone, and must not go.
  const isHereAlone = items.some(item => !item.serverId && !isIn(stored)(item))
  // Of a short talk the server tells all, also what another tab has asked first.
  const latest = page.nextCursor ? stored.slice(Math.max(0, firstKnown)) : stored
  if (isHereAlone || latest.every(isShown)) return {}
  // An answer that is still being written is followed from here on.
  const next = { visit: visit + 1 }
  if (firstKnown < 0) return { ...next, items: stored, messagesCursor: page.nextCursor }
  // Two tabs may have asked at the same time: from the first message that both know on, the server has the order.
  const older = items.slice(0, items.findIndex(isIn(stored)))
  const merged = latest.map(item => items.find(shown => isSameMessage(shown, item)) ?? item)
  return { ...next, items: [...older, ...merged] }
}
