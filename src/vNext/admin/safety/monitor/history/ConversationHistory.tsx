import { useEffect } from 'react'
import { loadMarkdown } from '../../../../chat/LazyMarkdown'
import type { ModeratedConversationItem } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { usePages } from '../../../../shell/kit/data/usePagedList'
import { Choice, FilterRow, ListFoot, Loaded, Skeleton, StateBlock } from '../../../../shell/kit/ui'
import { ConversationText } from './ConversationText'
import type { HistoryPlace } from './useHistoryDrawer'

interface ConversationHistoryProps {
  readonly place: HistoryPlace
  readonly onChoose: (conversationId: string) => void
}

const idOf = ({ id }: ModeratedConversationItem) => id

/** The one that an event belongs to may stand far along the row. */
const bringIntoSight = (choice: HTMLElement | null) =>
  choice?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })

/** A user's conversations, and the full text of one. */
export function ConversationHistory({ place, onChoose }: ConversationHistoryProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const { userId, userLabel, conversationId } = place
  const list = usePages(
    cursor => admin.moderationUserConversations(userId, cursor ? { cursor } : undefined),
    [admin, userId],
    idOf,
  )
  // Answers show formatted at once; where the renderer cannot be fetched now, they ask for it again.
  useEffect(() => void loadMarkdown().catch(() => {}), [])
  const caption = t('{name} 的会话（用户已删除的不在此列）', { name: userLabel })
  return (
    <div className="qc-userlog-part">
      <p className="qc-userlog-caption">{caption}</p>
      <Loaded state={list.first} skeleton={<Skeleton height={34} />}>
        {() =>
          list.items.length === 0 ? (
            <p className="qc-userlog-caption">{t('该用户当前没有会话')}</p>
          ) : (
            <div>
              <FilterRow label={caption}>
                {list.items.map(({ id, title, archived }) => (
                  <Choice
                    key={id}
                    ref={id === conversationId ? bringIntoSight : undefined}
                    className="qc-userlog-title"
                    active={id === conversationId}
                    title={title}
                    onClick={() => onChoose(id)}
                  >
                    <span>{title || t('未命名会话')}</span>
                    {archived && t('（已归档）')}
                  </Choice>
                ))}
              </FilterRow>
              <ListFoot list={list} end={null} />
            </div>
          )
        }
      </Loaded>
      {conversationId ? (
        <ConversationText key={conversationId} conversationId={conversationId} />
      ) : (
        list.items.length > 0 && (
          <StateBlock title={t('选择一个会话查看全文')} hint={t('上方点选该用户的任一会话')} />
        )
      )}
    </div>
  )
}
