import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Skeleton, StaleDataNotice } from '../../../shell/kit/ui'
import { AdminPage } from '../../frame/AdminPage'
import { PromptBlockCard } from './blocking/PromptBlockCard'
import { EventFeed } from './EventFeed'
import { userLabel } from './eventColumns'
import { FeedSummary } from './FeedSummary'
import { FeedToolbar } from './FeedToolbar'
import { UserHistoryDrawer } from './history/UserHistoryDrawer'
import { useHistoryDrawer } from './history/useHistoryDrawer'
import { historyTabOf } from './moderationTables'
import { useMonitorFeed } from './useMonitorFeed'

/** What users write and draw, as the content filter judged it, and the filter's own switches. */
export function AdminContentMonitorPage() {
  const { t } = useI18n()
  const history = useHistoryDrawer()
  const feed = useMonitorFeed(history.isOpen)
  const { first, summary } = feed
  const isFeedOld = first.status === 'error' && first.data !== undefined

  return (
    <AdminPage title={t('内容监控')}>
      <PromptBlockCard />
      <StaleDataNotice state={{ ...(isFeedOld ? first : summary), reload: feed.refresh }} align="flush" />
      {summary.data ? (
        <FeedSummary summary={summary.data} />
      ) : (
        summary.status === 'loading' && <Skeleton height={26} narrowHeight={49} radius={8} />
      )}
      <FeedToolbar feed={feed} />
      <EventFeed
        feed={feed}
        onlyUser={({ user }) => feed.narrow({ userId: user.id, userLabel: userLabel(user) })}
        openHistory={({ user, conversationId, kind }) =>
          history.open({
            userId: user.id,
            userLabel: userLabel(user),
            conversationId: conversationId ?? '',
            tab: historyTabOf(kind),
          })
        }
      />
      <UserHistoryDrawer history={history} />
    </AdminPage>
  )
}
