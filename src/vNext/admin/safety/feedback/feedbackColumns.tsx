import type { AdminFeedbackItem } from '../../../core/api/types'
import { formatDateTime } from '../../../shell/kit/format'
import type { Column } from '../../../shell/kit/ui'
import { type FeedbackDoors, FeedbackEntry } from './FeedbackEntry'
import { platformName } from './feedbackWords'

export const feedbackColumns = (doors: FeedbackDoors): readonly Column<AdminFeedbackItem>[] => [
  {
    id: 'content',
    label: '内容',
    wrap: true,
    place: 'title',
    cell: item => <FeedbackEntry item={item} {...doors} />,
    words: ({ content }) => content,
  },
  {
    id: 'user',
    label: 'act.thUser',
    place: 'sub',
    cell: ({ userEmail }) =>
      userEmail && (
        <span className="qc-inbox-user" title={userEmail}>
          {userEmail}
        </span>
      ),
  },
  {
    id: 'origin',
    label: '版本 / 来源',
    place: 'sub',
    cell: item => (
      <>
        {item.appVersion ?? '—'}
        <span className="qc-muted"> · {platformName(item)}</span>
      </>
    ),
  },
  {
    id: 'time',
    label: '提交时间',
    place: 'sub',
    cell: ({ createdAt }) => <span className="qc-num">{formatDateTime(createdAt)}</span>,
  },
]
