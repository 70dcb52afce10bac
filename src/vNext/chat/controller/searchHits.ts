import { translate } from '../../core/i18n/translate'
import { whyTiedUp } from '../rules/conversationRules'
import type { ChatActions } from '../state/chatState'
import type { ChatCore } from './chatCore'
import { isTiedUp } from './chatFacts'
import type { ConversationView } from './conversationView'

/** Leads to a message that the search found. */
export function createSearchHits(
  core: ChatCore,
  view: ConversationView,
): Pick<ChatActions, 'locateSearchHit' | 'locateHandled'> {
  const { toast } = core
  const tellOlder = () => toast(translate('消息在更早的历史里，进入会话后上翻查看'))

  return {
    async locateSearchHit(conversationId, messageId) {
      const { conversation, conversations, items, opening } = core.facts()
      if (conversation?.id === conversationId) {
        const isShown = items.some(({ id, serverId }) => (serverId ?? id) === messageId)
        if (isShown || opening) core.change({ locateMessageId: messageId })
        else tellOlder()
        return
      }
      const target = conversations.find(({ id }) => id === conversationId)
      if (!target) return tellOlder()
      if (isTiedUp(core.facts())) return toast(translate(whyTiedUp(core.facts())))
      await view.open(target, messageId)
    },

    locateHandled: () => core.change({ locateMessageId: null }),
  }
}
