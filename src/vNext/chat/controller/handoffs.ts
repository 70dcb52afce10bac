import { takeChatHandoff } from '../../core/flags/handoffs'
import { firstConversationOfMode } from '../rules/conversationRules'
import { type ChatCore, runOnce } from './chatCore'
import { isSettled, isTiedUp } from './chatFacts'
import type { ConversationView } from './conversationView'

/** What other pages left for the chat, and what a tavern shows without it. */
export function createHandoffs(core: ChatCore, view: ConversationView): () => () => void {
  const { userId, mode, openPage } = core

  /** A tavern without a story has nothing to show. */
  function openStory() {
    const { conversation, conversations } = core.facts()
    if (mode !== 'tavern' || conversation?.kind === 'roleplay') return
    const story = firstConversationOfMode(conversations, mode)
    if (story) void view.open(story)
    else openPage('/roles', { scenario: null })
  }

  const startStory = runOnce(core, facts => isSettled(facts) && !isTiedUp(facts), openStory)

  return () => {
    const handoff = takeChatHandoff(userId)
    if (handoff) {
      const { conversation, images } = handoff
      if (conversation) void view.open(conversation)
      else view.newChat()
      if (images) core.change({ injectAttachments: images })
    }
    return startStory()
  }
}
