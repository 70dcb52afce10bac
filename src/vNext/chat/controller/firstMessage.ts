import type { Conversation } from '../../core/api/types'
import { removeConversationCache } from '../../core/storage/caches'
import { moveAsked, type Turn } from '../rules/askedTurns'
import { removeChatBackground } from '../rules/conversationRules'
import { type ChatCore, withoutConversation } from './chatCore'
import type { ChatFacts } from './chatFacts'
import { updateConversation } from './conversationWrites'
import { orAborted } from './untilAborted'

/** A conversation that a first message made, and the new chat that it was before. */
export interface MadeConversation {
  readonly conversation: Conversation
  readonly newChat: Pick<ChatFacts, 'newChatSettings' | 'activeScene'>
}

/** Makes the conversation of a new chat and opens it, with what was set before there was one. */
export async function makeConversation(
  core: ChatCore,
  { creation, request }: Turn,
  signal: AbortSignal,
): Promise<MadeConversation> {
  const { conversations } = core.api
  if (!creation) throw new Error('Only the first turn of a new chat finds no conversation')
  const create = () => conversations.create(creation.input, creation.action.key)
  const creating = create().then(made => {
    if (!core.removedIds.has(made.id)) return made
    // Made by an attempt whose answer was lost, and deleted since: what is said there would be gone.
    creation.action.renew()
    return create()
  })
  /** Stopped before there was anything in it. The next attempt, maybe on another page, must not find it. */
  const dropIfStopped = () => {
    if (!signal.aborted) return
    creation.action.renew()
    creating.then(({ id }) => removeMade(core, id)).catch(ignore)
    throw signal.reason
  }
  let conversation = await orAborted(creating, signal).catch(thrown => {
    dropIfStopped()
    throw thrown
  })

  // The user may go on changing the settings while they are being stored.
  let stored: ChatFacts['newChatSettings'] | null = null
  while (stored !== core.facts().newChatSettings) {
    stored = core.facts().newChatSettings
    const patch = { ...stored, ...(request.group && { modelGroupId: request.group }) }
    if (Object.keys(patch).length === 0) continue
    // The conversation serves without them as well.
    const update = updateConversation(core.api, conversation.id, patch)
    conversation = await orAborted(update, signal).catch(() => conversation)
    dropIfStopped()
  }

  const { newChatSettings, activeScene } = core.facts()
  // What was asked in vain in the new chat stands in the conversation from now on.
  moveAsked(core.userId, null, conversation.id)
  core.change(facts => ({
    conversation,
    conversations: [conversation, ...withoutConversation(facts, conversation.id).conversations],
    newChatConversation: { id: conversation.id, rolledBack: false },
    newChatSettings: {},
    activeScene: null,
  }))
  return { conversation, newChat: { newChatSettings, activeScene } }
}

/** The new chat as it was, to be shown in one commit: the composer follows it back. */
export const backToNewChat = (
  facts: ChatFacts,
  { conversation: { id }, newChat }: MadeConversation,
): Partial<ChatFacts> => ({
  ...newChat,
  ...withoutConversation(facts, id),
  conversation: null,
  newChatConversation: { id, rolledBack: true },
})

export function discardConversation(core: ChatCore, { conversation: { id } }: MadeConversation): void {
  const { userId } = core
  moveAsked(userId, id, null)
  removeChatBackground(userId, id)
  removeConversationCache(userId, id)
  removeMade(core, id).catch(ignore)
}

/** Another attempt under the same key would bring it up again. */
function removeMade({ api, removedIds }: ChatCore, id: string): Promise<void> {
  removedIds.add(id)
  return api.conversations.remove(id)
}

function ignore() {
  // An empty conversation that stays behind does no harm.
}
