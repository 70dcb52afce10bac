import {
  ChevronLeft,
  CircleUserRound,
  PanelLeftOpen,
  Search,
  SlidersHorizontal,
  TextAlignStart,
} from 'lucide-react'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { leaveTavern } from '../../roleplay/tavernDoor'
import { useInboxUnreadTotal } from '../../shell/kit/inbox'
import { routeHref } from '../../shell/kit/routing/route'
import { IconButton, NewChatIcon } from '../../shell/kit/ui'
import { CheckinBadge } from '../../wallet/checkinBadge'
import { useComposerState } from '../composer/composerContext'
import { isChatClosed } from '../rules/conversationRules'
import { useChatPage } from '../state/chatPage'
import { useChat } from '../state/chatState'
import { useStory } from './story/useStory'
import { useConversationNavigation } from './useConversationNavigation'

interface ChatHeaderProps {
  /** Opens the conversations, which are out of sight; null while they stand beside the chat. */
  readonly onShowList: (() => void) | null
  readonly wide: boolean
  /** The pane beside the chat has a button for new chats of its own. */
  readonly hasWorkbench: boolean
}

// The guided tours find the first control and the one link of this row by their places.
export function ChatHeader({ onShowList, wide, hasWorkbench }: ChatHeaderProps) {
  const { t } = useI18n()
  const page = useChatPage()
  const mode = useChat(state => state.mode)
  const isClosed = useChat(isChatClosed)
  const { user } = useSession()
  const { stage, card } = useStory()
  const { startNewChat } = useConversationNavigation()
  const isChat = stage === 'chat'
  return (
    <header className="qc-chat-top">
      {mode === 'tavern' ? (
        <IconButton label={t('返回剧本馆')} onClick={() => user && leaveTavern(user.id, card)}>
          <ChevronLeft size={22} className="qc-icon" />
        </IconButton>
      ) : onShowList ? (
        <IconButton label={t(wide ? '展开侧栏' : '会话列表')} onClick={onShowList}>
          {wide ? (
            <PanelLeftOpen size={19} className="qc-icon" />
          ) : (
            <TextAlignStart size={20} className="qc-icon" />
          )}
        </IconButton>
      ) : (
        <span />
      )}
      <ChatTitle />
      {!isChat && (
        <IconButton label={t('对话设置')} disabled={isClosed} onClick={() => page.open('settings')}>
          <SlidersHorizontal size={19} className="qc-icon" />
        </IconButton>
      )}
      {isChat && !hasWorkbench && (
        <IconButton label={t('新对话')} onClick={startNewChat}>
          <NewChatIcon size={19} />
        </IconButton>
      )}
      {isChat && !hasWorkbench && <CheckinBadge />}
      {isChat && (
        <IconButton label={t('搜索')} onClick={() => page.open('search')}>
          <Search size={19} className="qc-icon" />
        </IconButton>
      )}
      {mode === 'chat' && <MeLink />}
    </header>
  )
}

function ChatTitle() {
  const { t } = useI18n()
  const title = useChat(state => state.conversation?.title)
  const isAnswering = useChat(state => state.phase !== 'idle')
  const isSending = useComposerState(state => state.handingOver)
  const { stage, card } = useStory()
  const played = stage === 'chat' ? null : card
  return (
    <div className="qc-chat-title">
      {played ? (
        <h1 className="tav-title">
          <span className="qc-ellipsis">{played.name}</span>
          <small className="qc-ellipsis">{[...played.tags.slice(0, 2), t('AI 虚构')].join(' · ')}</small>
        </h1>
      ) : (
        <h1 className="qc-ellipsis">{title || t('栖川')}</h1>
      )}
      {(isAnswering || isSending) && <i className="qc-live" title={t('正在回答…')} />}
    </div>
  )
}

function MeLink() {
  const { t } = useI18n()
  const { user } = useSession()
  const hasNews = useInboxUnreadTotal(user?.id) > 0
  const name = t(hasNews ? '我的（有新消息）' : '我的')
  return (
    <a className="qc-iconbtn" href={routeHref('/me')} aria-label={name} title={name}>
      <CircleUserRound size={20} className="qc-icon" />
      {hasNews && <span className="qc-reddot" />}
    </a>
  )
}
