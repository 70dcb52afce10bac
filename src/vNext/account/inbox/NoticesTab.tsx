import type { Notice } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { getNoticeUnread, markNoticesRead } from '../../shell/kit/inbox'
import { CacheStatus, Card, ErrorState, ListFoot, Skeleton, StateBlock } from '../../shell/kit/ui'
import { BroadcastImage } from './BroadcastImage'
import { Letter } from './Letter'
import { LinkifiedText } from './LinkifiedText'
import { type InboxSource, useInboxList } from './useInboxList'

const NOTICES: InboxSource<Notice> = {
  cacheKey: 'me.notices',
  load: (api, query) => api.notices.list(query),
  countUnread: getNoticeUnread,
  newsOf: ([newest]) => newest?.id,
  markSeen: api => api.notices.markSeen(),
  markRead: markNoticesRead,
}

export function NoticesTab() {
  const { t } = useI18n()
  const list = useInboxList(NOTICES)
  const { first, items, isMissing } = list
  if (items.length === 0 && !isMissing) {
    if (first.status === 'loading') return <Skeleton height={160} radius={16} />
    if (first.status === 'error') {
      return <ErrorState title={t('通知没加载出来')} error={first.error} onRetry={first.reload} />
    }
  }
  return (
    <div className="qc-letters">
      {!isMissing && <CacheStatus state={first} onRetry={first.refresh} />}
      <Card flush aria-label={t('通知')}>
        {items.length === 0 && (
          <StateBlock title={t('暂无通知')} hint={t('有新通知时会在这里留档，也会推送到通知栏')} />
        )}
        {items.map(({ id, title, content, imageUrl, createdAt }) => (
          <Letter
            key={id}
            ref={list.newsRef(id)}
            title={title || t('acc.noticeFallbackTitle')}
            sentAt={createdAt}
          >
            <BroadcastImage kind="notice" id={id} url={imageUrl} alt={title} />
            <LinkifiedText content={content} />
          </Letter>
        ))}
      </Card>
      <ListFoot list={list} end={null} retry="重试加载更多" />
    </div>
  )
}
