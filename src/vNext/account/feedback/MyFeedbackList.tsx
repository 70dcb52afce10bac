import { useEffect } from 'react'
import type { FeedbackItem } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../shell/kit/format'
import { getFeedbackReplyUnread, markRepliesRead } from '../../shell/kit/inbox'
import { CacheStatus, Card, ErrorState, ListFoot, Skeleton } from '../../shell/kit/ui'
import { Letter } from '../inbox/Letter'
import { type InboxList, type InboxSource, useInboxList } from '../inbox/useInboxList'
import { FeedbackScreenshotThumb } from './FeedbackScreenshotThumb'
import './myFeedback.css'

const MY_FEEDBACK: InboxSource<FeedbackItem> = {
  cacheKey: 'me.feedback',
  load: (api, query) => api.feedback.mine(query),
  countUnread: getFeedbackReplyUnread,
  newsOf: items => newestReply(items)?.id ?? items[0]?.id,
  markSeen: api => api.feedback.markSeen(),
  markRead: markRepliesRead,
}

/** It may belong to an older text than the first one that was answered. */
const newestReply = (items: readonly FeedbackItem[]) =>
  items.flatMap(({ replies }) => replies).sort((a, b) => Date.parse(b.createdAt) - Date.parse(a.createdAt))[0]

interface MyFeedbackListProps {
  /** Each new value starts the list anew; 0 is none. */
  readonly refreshSignal?: number
}

/** What the user wrote to the developers, and what they answered. */
export function MyFeedbackList({ refreshSignal = 0 }: MyFeedbackListProps) {
  const { t } = useI18n()
  const list = useInboxList(MY_FEEDBACK)
  const { first, items, isMissing, reset } = list
  const { refresh } = first

  useEffect(() => {
    if (refreshSignal === 0) return
    reset()
    refresh()
  }, [refreshSignal, reset, refresh])

  if (items.length === 0) {
    if (first.status === 'loading') return <Skeleton height={160} radius={16} />
    if (first.status === 'ready' || isMissing) return null
    return (
      <Card title={t('我的反馈')}>
        <ErrorState title={t('反馈记录没加载出来')} error={first.error} onRetry={first.reload} />
      </Card>
    )
  }
  return (
    <div className="qc-letters">
      {!isMissing && <CacheStatus state={first} onRetry={first.refresh} />}
      <Card flush title={t('我的反馈')}>
        {items.map(item => (
          <Feedback key={item.id} item={item} newsRef={list.newsRef} />
        ))}
        <footer className="qc-feedback-foot">
          <ListFoot list={list} end={null} retry="重试加载更多" />
          <p className="qc-hint">{t('开发者回复后这里会出现新消息，「我的」页也会有红点提醒。')}</p>
        </footer>
      </Card>
    </div>
  )
}

interface FeedbackProps extends Pick<InboxList<FeedbackItem>, 'newsRef'> {
  readonly item: FeedbackItem
}

function Feedback({ item, newsRef }: FeedbackProps) {
  const { t } = useI18n()
  const { id, content, hasScreenshot, replies, createdAt } = item
  return (
    <Letter sentAt={createdAt} ref={newsRef(id)}>
      <p className="qc-feedback-text">{content}</p>
      {hasScreenshot && <FeedbackScreenshotThumb feedbackId={id} />}
      {replies.length === 0 && <p className="qc-hint">{t('等待回复中')}</p>}
      {replies.map(reply => (
        <div key={reply.id} ref={newsRef(reply.id)} className="qc-feedback-reply">
          <small>{t('开发者 · {time}', { time: formatDateTime(reply.createdAt) })}</small>
          <p className="qc-feedback-text">{reply.content}</p>
        </div>
      ))}
    </Letter>
  )
}
