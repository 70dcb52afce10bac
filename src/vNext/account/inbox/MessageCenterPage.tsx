import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useKept } from '../../shell/kit/data/useKept'
import { useFeedbackReplyUnread, useNoticeUnread } from '../../shell/kit/inbox'
import { parseHashRoute, routeHref } from '../../shell/kit/routing/route'
import { buttonClass, Card, PageHeader, Screen, SegmentedControl } from '../../shell/kit/ui'
import { MyFeedbackList } from '../feedback/MyFeedbackList'
import { AnnouncementsTab } from './AnnouncementsTab'
import { INBOX_TABS, type InboxTab, inboxTabLabel, inboxTabUnread, normalizeInboxTab } from './inboxTabs'
import { NoticesTab } from './NoticesTab'
import './messageCenter.css'

const TABS = {
  notices: NoticesTab,
  announcements: AnnouncementsTab,
  replies: MyFeedbackList,
} as const satisfies Record<InboxTab, unknown>

const tabInAddress = () => normalizeInboxTab(parseHashRoute(location.hash).query.get('tab'))

/** What the operators sent: notices, announcements and answers to the user's feedback. */
export function MessageCenterPage() {
  const { t } = useI18n()
  const userId = useSession().user?.id
  const [tab, setTab] = useKept('tab', tabInAddress)
  const unread = { notices: useNoticeUnread(userId), replies: useFeedbackReplyUnread(userId) }
  const Tab = TABS[tab]
  return (
    <Screen header={<PageHeader title={t('消息中心')} back="/me" />} width="narrow" keep="page">
      <SegmentedControl
        kind="tabs"
        block
        label={t('消息中心')}
        options={INBOX_TABS.map(value => ({
          value,
          label: t(inboxTabLabel(value)),
          mark: <UnreadDot count={inboxTabUnread(value, unread)} />,
        }))}
        value={tab}
        onChange={setTab}
      />
      <Tab />
      <Card className="qc-inbox-help" aria-label={t('帮助')}>
        <p className="qc-hint">
          {t('使用中遇到问题或有想要的功能，欢迎随时告诉我们，每条反馈都会直达开发者。')}
        </p>
        <a
          className={buttonClass({ variant: 'ghost', small: true })}
          href={routeHref('/feedback', { from: 'me' })}
        >
          {t('去反馈与建议')}
        </a>
      </Card>
    </Screen>
  )
}

function UnreadDot({ count }: { readonly count: number }) {
  const { t } = useI18n()
  if (count === 0) return null
  return <i className="qc-inbox-dot" role="img" aria-label={t('{n} 条新消息', { n: count })} />
}
