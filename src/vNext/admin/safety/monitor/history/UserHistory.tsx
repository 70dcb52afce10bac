import { Film, Image, MessagesSquare } from 'lucide-react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { SegmentedControl } from '../../../../shell/kit/ui'
import { HISTORY_TABS, MODERATION_KIND_LABELS } from '../moderationTables'
import { ConversationHistory } from './ConversationHistory'
import './history.css'
import { ImageHistory } from './ImageHistory'
import type { HistoryPlace } from './useHistoryDrawer'
import { VideoHistory } from './VideoHistory'

const TAB_ICONS = { chat: MessagesSquare, imggen: Image, video: Film } as const

interface UserHistoryProps {
  readonly place: HistoryPlace
  readonly onGo: (next: Partial<HistoryPlace>) => void
}

/** What one user wrote, drew and filmed. */
export function UserHistory({ place, onGo }: UserHistoryProps) {
  const { t } = useI18n()
  const { userId, tab } = place
  return (
    <div className="qc-userlog">
      <div className="qc-userlog-tabs">
        <SegmentedControl
          kind="tabs"
          block
          label={t('聊天、文生图与视频页签')}
          options={HISTORY_TABS.map(value => {
            const Icon = TAB_ICONS[value]
            return {
              value,
              label: t(MODERATION_KIND_LABELS[value]),
              icon: <Icon size={15} className="qc-icon" />,
            }
          })}
          value={tab}
          onChange={tab => onGo({ tab })}
        />
      </div>
      {/* Stays while another tab is in sight: a long conversation is not fetched twice */}
      <div hidden={tab !== 'chat'}>
        <ConversationHistory place={place} onChoose={conversationId => onGo({ conversationId })} />
      </div>
      {tab === 'imggen' && <ImageHistory userId={userId} />}
      {tab === 'video' && <VideoHistory userId={userId} />}
    </div>
  )
}
