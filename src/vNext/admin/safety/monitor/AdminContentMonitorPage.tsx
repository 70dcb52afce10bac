import { useI18n } from '../../../core/i18n/LanguageProvider'
import { StaleDataNotice } from '../../../shell/kit/ui'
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
      {summary.data && <FeedSummary summary={summary.data} />}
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
