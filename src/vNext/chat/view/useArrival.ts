import { useEffect, useRef } from 'react'
import { useSession } from '../../core/contexts'
import { setChatHandoff, takeReturnToDrawer, takeSignupBonus } from '../../core/flags/handoffs'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatMoney } from '../../shell/kit/format'
import { whenPageIsFree } from '../../shell/kit/guides/freePage'
import { navigateTo } from '../../shell/kit/routing/route'
import { useToast } from '../../shell/kit/ui'
import { useComposer, useComposerState } from '../composer/composerContext'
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

/** An answer that could not search tells that nobody can: the composer stops offering it. */
export function useClosedWebSearch(): void {
  const { t } = useI18n()
  const toast = useToast()
  const composer = useComposer()
  const isKnown = useComposerState(state => state.searchClosed)
  const isClosed = useChat(
    ({ items, itemsFromCache }) =>
      !isKnown && !itemsFromCache && items.some(item => item.searchStatus === 'unconfigured'),
  )
  useEffect(() => {
    if (!isClosed) return
    composer.closeWebSearch()
    toast(t('联网搜索暂未开通，已为本次对话关闭；开通前提问不会联网'))
  }, [isClosed, composer, toast, t])
}
