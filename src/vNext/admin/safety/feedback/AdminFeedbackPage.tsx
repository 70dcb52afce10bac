import { useMemo } from 'react'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { usePages } from '../../../shell/kit/data/usePagedList'
import { Banner, LeaveGuard, StateBlock, useNarrow } from '../../../shell/kit/ui'
import { AdminPage } from '../../frame/AdminPage'
import { AdminTable } from '../../frame/AdminTable'
import { FeedbackDiagSheet } from './FeedbackDiagSheet'
import { FeedbackReplySheet } from './FeedbackReplySheet'
import { FeedbackScreenshotSheet } from './FeedbackScreenshotSheet'
import { feedbackColumns } from './feedbackColumns'
import './feedback.css'
import { useFeedbackSeen } from './useFeedbackSeen'
import { useFeedbackSheet } from './useFeedbackSheet'
import { useReplyDrafts } from './useReplyDrafts'

/** What users write to the developers, with what they attached, and the answers to it. */
export function AdminFeedbackPage() {
  const { t } = useI18n()
  const api = useApi()
  const isNarrow = useNarrow()
  const list = usePages(
    cursor => api.admin.feedbackList(cursor ? { cursor } : undefined),
    [api],
    ({ id }) => id,
    { keep: 'feedback' },
  )
  const { items } = list
  const seen = useFeedbackSeen(items)

  const drafts = useReplyDrafts(feedbackId => {
    const answered = items.find(({ id }) => id === feedbackId)
    if (answered) list.replace({ ...answered, replyCount: answered.replyCount + 1 })
  })
  const { clearError } = drafts

  const diagnostics = useFeedbackSheet('diagnostics', items)
  const screenshot = useFeedbackSheet('screenshot', items)
  const reply = useFeedbackSheet('reply', items, drafts.unsentId)
  const columns = useMemo(
    () =>
      feedbackColumns({
        openDiagnostics: diagnostics.open,
        openScreenshot: screenshot.open,
        openReply: id => {
          clearError()
          reply.open(id)
        },
      }),
    [diagnostics.open, screenshot.open, reply.open, clearError],
  )

  return (
    <AdminPage title={t('用户反馈')}>
      {seen.error && (
        <Banner
          tone="danger"
          action={
            <button type="button" className="is-action" onClick={seen.retry}>
              {t('重试')}
            </button>
          }
        >
          {t('反馈已展示，但标记已读失败')} · {seen.error.message}
        </Banner>
      )}
      <AdminTable
        label={t(isNarrow ? '反馈列表（卡片）' : '反馈列表')}
        list={list}
        idOf={({ id }) => id}
        columns={columns}
        className="is-top"
        rowHeight={92}
        cardClass="qc-inbox"
        cardLabel={t('反馈列表')}
        note={[
          t('反馈随请求附带应用版本与使用端；展开单条可见浏览器环境（userAgent），便于复现环境相关问题。'),
          t('回复会出现在用户的「我的 → 反馈与建议」里并带红点提醒。'),
        ].join(' ')}
        empty={
          <StateBlock title={t('还没有收到反馈')} hint={t('用户在「我的 → 反馈与建议」提交后会出现在这里')} />
        }
      />
      {diagnostics.item && (
        <FeedbackDiagSheet
          key={`diagnostics ${diagnostics.item.id}`}
          item={diagnostics.item}
          {...diagnostics.props}
        />
      )}
      {screenshot.item && (
        <FeedbackScreenshotSheet
          key={`screenshot ${screenshot.item.id}`}
          item={screenshot.item}
          {...screenshot.props}
        />
      )}
      {reply.item && (
        <FeedbackReplySheet
          key={`reply ${reply.item.id}`}
          item={reply.item}
          {...reply.props}
          drafts={drafts}
          onCounted={list.replace}
        />
      )}
      <LeaveGuard held={drafts.unsentId !== null} isSending={drafts.busy} />
    </AdminPage>
  )
}
