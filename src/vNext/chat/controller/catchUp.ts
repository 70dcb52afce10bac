import type { ChatItem, ChatMessage, Conversation, Page } from '../../core/api/types'
import { isSameMessage, toChatItems } from '../rules/chatItems'
import type { ChatCore } from './chatCore'
import { type ChatFacts, isBusy, isSettled } from './chatFacts'
import { MESSAGES_PER_PAGE } from './compaction'
import { CONVERSATIONS_PER_PAGE, withFreshConversations } from './conversationView'
import { showTalk } from './showTalk'

const LEAST_PAUSE_MS = 5000

const isAtRest = (facts: ChatFacts) => isSettled(facts) && !isBusy(facts) && facts.opening === null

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
      ...(conversation &&
        messages &&
        facts.items === items &&
        withNewMessages(core, conversation.id, messages)),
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

function withNewMessages(core: ChatCore, id: string, page: Page<ChatMessage>): Partial<ChatFacts> {
  const { items } = core.facts()
  const stored = toChatItems(page.items)
  const isShown = (item: ChatItem) => items.some(shown => isSameMessage(shown, item))
  const firstKnown = stored.findIndex(isShown)
  // Of a short talk the server tells all, also what another tab has asked first.
  const latest = page.nextCursor ? stored.slice(Math.max(0, firstKnown)) : stored
  // A turn that was stopped may not have learned the ids of its messages yet.
  const isNamed = ({ id }: ChatItem) => items.some(({ serverId }) => serverId === id)
  if (latest.every(isNamed)) return {}
  return {
    ...showTalk(core, id, { stored: latest, shown: items }),
    ...(firstKnown < 0 && { messagesCursor: page.nextCursor }),
  }
}
