import type { Conversation } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { forgetStart } from '../../roleplay/tavernDoor'
import { useToast } from '../../shell/kit/ui'
import { useComposer } from '../composer/composerContext'
import { whyTiedUp } from '../rules/conversationRules'
import { useChatPage } from '../state/chatPage'
import { useChatActions, useChatSnapshot } from '../state/chatState'

/** Leaves the open conversation, or says why that has to wait. */
export function useConversationNavigation() {
  const { t } = useI18n()
  const toast = useToast()
  const page = useChatPage()
  const composer = useComposer()
  const chat = useChatSnapshot()
  const { newChat, switchConversation } = useChatActions()

  const refuse = () => toast(t(whyTiedUp(chat())))
  return {
    startNewChat() {
      if (!newChat()) return refuse()
      // Pressed by key, the button would keep the focus that belongs to the text box.
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
      page.close()
    },
    switchTo(conversation: Conversation) {
      const { isTiedUp, conversation: open, loadError } = chat()
      // Who taps the open one wants the list out of the way.
      if (open?.id === conversation.id && !loadError) return page.close()
      if (isTiedUp || composer.store.getState().handingOver) return refuse()
      page.close()
      forgetStart(conversation)
      switchConversation(conversation)
    },
  }
}
