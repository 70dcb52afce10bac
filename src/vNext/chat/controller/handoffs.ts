import type { Conversation } from '../../core/api/types'
import { takeConversationHandoff, takeImageHandoff } from '../../core/flags/handoffs'
import { translate } from '../../core/i18n/translate'
import { firstConversationOfMode } from '../rules/conversationRules'
import { type ChatCore, runOnce } from './chatCore'
import { isSettled, isTiedUp } from './chatFacts'
import type { ConversationView } from './conversationView'

/** What other pages left for the chat. Taken once, when the start data are there and nothing runs. */
export function createHandoffs(core: ChatCore, view: ConversationView): () => () => void {
  const { userId, mode, toast, openPage } = core

  const findConversation = (id: string | undefined): Conversation | undefined =>
    core.facts().conversations.find(conversation => conversation.id === id)

  /** A tavern without a story has nothing to show. */
  function openStory() {
    const { conversation, conversations } = core.facts()
    if (mode !== 'tavern' || conversation?.kind === 'roleplay') return
    const story = firstConversationOfMode(conversations, mode)
    if (story) void view.open(story)
    else openPage('/roles', { scenario: null })
  }

  async function takeImages() {
    const handoff = takeImageHandoff(userId)
    if (!handoff) return
    const target = findConversation(handoff.conversationId)
    const isOpen = target ? await view.open(target) : view.newChat()
    if (isOpen) core.change({ injectAttachments: handoff.images })
    else toast(translate('切换会话被打断，图片未带入，请回生成页重新发送'))
  }

  return runOnce(
    core,
    facts => isSettled(facts) && !isTiedUp(facts),
    () => {
      const target = findConversation(takeConversationHandoff(userId)?.conversationId)
      if (target) void view.open(target)
      else openStory()
      void takeImages()
    },
  )
}
