import { PanelLeftClose } from 'lucide-react'
import type { ReactNode } from 'react'
import type { Conversation } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { IconButton, NewChatIcon, SideDrawer } from '../../shell/kit/ui'
import { findActiveModel } from '../rules/activeModel'
import { useChat } from '../state/chatState'
import { BatchBar } from './BatchBar'
import { ConversationGroups } from './ConversationGroups'
import './conversationList.css'
import { ConversationSearch } from './ConversationSearch'
import { ModuleCards, ModuleFooter } from './ModuleEntries'
import { useConversationRows } from './useConversationRows'

export interface ConversationListProps {
  /** Over the chat on narrow screens, beside it on wide ones. */
  readonly variant?: 'drawer' | 'pane'
  /** A pane is always open. */
  readonly open?: boolean
  readonly onClose?: () => void
  /** With module cards and time groups; without it the list is the plain classic one. */
  readonly workbench: boolean
  readonly hideModules?: boolean
  /** The conversation on the screen receives an answer. */
  readonly activeLive?: boolean
  readonly onSwitch: (conversation: Conversation) => void
  readonly onNewChat: () => void
  /** Folds the workbench pane away. */
  readonly onCollapse?: () => void
  /** Stands in the top row of the workbench pane. */
  readonly checkinBadge?: ReactNode
}

const noop = () => {}

/** The user's conversations: to open, search, rename, pin and remove them. */
export function ConversationList({
  variant = 'drawer',
  open = true,
  onClose = noop,
  workbench,
  hideModules = false,
  activeLive = false,
  onSwitch,
  onNewChat,
  onCollapse,
  checkinBadge,
}: ConversationListProps) {
  const { t } = useI18n()
  const isPane = variant === 'pane'
  const rows = useConversationRows({ open: isPane || open, isPane, onSwitch })

  const search = <ConversationSearch query={rows.query} onChange={rows.setQuery} small={isPane} />
  const groups = (
    <ConversationGroups
      rows={rows}
      workbench={workbench}
      showsModels={workbench && isPane}
      activeLive={activeLive}
    />
  )
  const newChat = <NewChatButton onNewChat={onNewChat} />
  const batchBar = rows.selected && <BatchBar rows={rows} />

  if (!isPane) {
    return (
      <SideDrawer
        open={open}
        onClose={onClose}
        title={t('会话')}
        footer={
          batchBar ??
          (workbench ? undefined : <ModuleFooter origin="drawer" onFollow={onClose} onNewChat={onNewChat} />)
        }
      >
        {search}
        {workbench && newChat}
        {workbench && !hideModules && (
          <ModuleCards className="qc-conv-modgrid" origin="drawer" onFollow={onClose} />
        )}
        {groups}
      </SideDrawer>
    )
  }
  return (
    <aside className="qc-conv" aria-label={t('会话')}>
      {workbench ? (
        <>
          <div className="qc-wb-top">
            {search}
            {checkinBadge}
            <IconButton label={t('收起侧栏')} onClick={onCollapse}>
              <PanelLeftClose size={18} className="qc-icon" />
            </IconButton>
          </div>
          <div className="qc-conv-new">
            {newChat}
            {!hideModules && <ModuleCards className="qc-conv-modgrid" origin="chat" />}
          </div>
          <h2 className={hideModules ? 'qc-sr' : 'qc-conv-label'}>{t('会话')}</h2>
        </>
      ) : (
        <div className="qc-conv-head">
          <h2>{t('会话')}</h2>
          {search}
        </div>
      )}
      <div className="qc-conv-scroll">{groups}</div>
      {(batchBar || !workbench) && (
        <div className="qc-conv-foot">
          {batchBar ?? <ModuleFooter origin="chat" onFollow={onClose} onNewChat={onNewChat} />}
        </div>
      )}
    </aside>
  )
}

function NewChatButton({ onNewChat }: { onNewChat: () => void }) {
  const { t } = useI18n()
  const modelName = useChat(state => findActiveModel(state)?.displayName)
  return (
    <button type="button" className="qc-wb-new" onClick={onNewChat}>
      <NewChatIcon />
      {t('新对话')}
      {modelName && <small>{modelName}</small>}
    </button>
  )
}
