import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { usePages } from '../../../../shell/kit/data/usePagedList'
import { formatDateTime } from '../../../../shell/kit/format'
import { Chip, ListFoot, Loaded, Skeleton, StateBlock } from '../../../../shell/kit/ui'
import { EventContent } from '../EventContent'
import { eventId } from '../useMonitorFeed'
import { VerdictChip } from '../VerdictChip'

const PAGE_SIZE = 20

/** What a user asked the picture models for, and what is left of the pictures. */
export function ImageHistory({ userId }: { readonly userId: string }) {
  const { t } = useI18n()
  const { admin } = useApi()
  const list = usePages(
    cursor => admin.moderationEvents({ userId, kind: 'imggen', limit: PAGE_SIZE, cursor }),
    [admin, userId],
    eventId,
  )
  return (
    <div className="qc-userlog-part">
      <Loaded state={list.first} skeleton={<Skeleton height={240} radius={12} />}>
        {() => (
          <>
            {list.items.length === 0 && (
              <StateBlock
                title={t('该用户没有文生图记录')}
                hint={t('近 90 天内没有文生图请求；聊天里的改图在「聊天」页签的会话原文里看')}
              />
            )}
            {list.items.map(event => (
              <article key={event.id} className="qc-userlog-entry">
                <header>
                  <time>{formatDateTime(event.createdAt)}</time>
                  {event.modelId && <span>{event.modelId}</span>}
                  <VerdictChip action={event.action} />
                </header>
                <EventContent
                  event={event}
                  note={
                    event.action !== 'block' &&
                    event.images.length === 0 && <Chip tone="neutral">{t('图已过期或未生成')}</Chip>
                  }
                />
              </article>
            ))}
            <ListFoot list={list} end={null} />
          </>
        )}
      </Loaded>
      <p className="qc-userlog-caption">
        {t('提示词底账保留 90 天，用户删除不影响；成品图服务器副本 1~3 天过期，过期后仅剩提示词。')}
      </p>
    </div>
  )
}
