import { useEffect, useRef } from 'react'
import { useSession } from '../../core/contexts'
import { setChatHandoff, takeReturnToDrawer, takeSignupBonus } from '../../core/flags/handoffs'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatMoney } from '../../shell/kit/format'
import { whenPageIsFree } from '../../shell/kit/guides/freePage'
import { navigateTo } from '../../shell/kit/routing/route'
import { useToast } from '../../shell/kit/ui'
import { useChatPage } from '../state/chatPage'
import { useChat } from '../state/chatState'
import { useStory } from './story/useStory'

/** What waits for the user who comes to the chat. */
export function useArrival(): void {
  const { t } = useI18n()
  const toast = useToast()
  const page = useChatPage()
  const userId = useSession().user?.id
  const mode = useChat(state => state.mode)
  const conversation = useChat(state => state.conversation)
  const { stage, card } = useStory()
  const hasArrived = useRef(false)

  useEffect(() => {
    if (hasArrived.current) return
    hasArrived.current = true
    const bonus = takeSignupBonus()
    if (bonus !== null && userId) {
      const news = t('注册礼金 {amount} 已到账，祝你用得开心', { amount: formatMoney(bonus) })
      whenPageIsFree(userId, () => toast(news))
    }
    if (takeReturnToDrawer()) page.open('conversations')
  }, [page, toast, t, userId])

  // A story is played in the tavern.
  const isMisplaced = mode === 'chat' && stage !== 'chat' && card !== null
  useEffect(() => {
    if (!isMisplaced || !userId || !conversation) return
    setChatHandoff(userId, { conversation })
    navigateTo('/tavern')
  }, [isMisplaced, userId, conversation])
}
