import type { ChatItem, ChatMessage, Page } from '../../core/api/types'
import { toChatItems } from '../rules/chatItems'
import { mergeConversationPage } from '../rules/conversationRules'
import type { ChatCore } from './chatCore'
import { type ChatFacts, isSettled, isTiedUp } from './chatFacts'
import { MESSAGES_PER_PAGE } from './compaction'
import { CONVERSATIONS_PER_PAGE } from './conversationView'

const LEAST_PAUSE_MS = 5000

const isAtRest = (facts: ChatFacts) => isSettled(facts) && !isTiedUp(facts) && facts.opening === null

/** Shows whoever comes back to an open page what was said on another device. Without an answer nothing changes. */
export function createCatchUp(core: ChatCore): () => () => void {
  const { api, clock } = core
  let caughtUpAt = clock.now()

  async function catchUp(): Promise<void> {
    const { conversation, items } = core.facts()
    if (!isAtRest(core.facts()) || clock.now() - caughtUpAt < LEAST_PAUSE_MS) return
    caughtUpAt = clock.now()
    const [list, messages] = await Promise.all([
      api.conversations.list({ limit: CONVERSATIONS_PER_PAGE }).catch(() => null),
      conversation &&
        api.conversations.messages(conversation.id, { limit: MESSAGES_PER_PAGE }).catch(() => null),
    ])
    if (!core.isSignedIn() || !isAtRest(core.facts())) return
    core.change(facts => ({
      ...(list && {
        conversations: list.nextCursor
          ? mergeConversationPage(facts.conversations, list.items).merged
          : list.items,
      }),
      ...(messages && facts.items === items && withNews(items, messages)),
    }))
  }

  return () => core.onReturn(() => void catchUp())
}

function withNews(items: readonly ChatItem[], page: Page<ChatMessage>): Partial<ChatFacts> {
  const stored = toChatItems(page.items)
  const placeOf = (message: ChatItem | undefined) =>
    items.findIndex(({ serverId }) => serverId === message?.serverId)
  // A question that failed is here alone, and must not go.
  if (placeOf(stored.at(-1)) >= 0 || items.some(({ serverId }) => !serverId)) return {}
  const first = placeOf(stored[0])
  return first < 0
    ? { items: stored, messagesCursor: page.nextCursor }
    : { items: [...items.slice(0, first), ...stored] }
}
