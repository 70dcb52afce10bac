import type {
  AdminAnnouncement,
  AdminFeedbackItem,
  AdminNotice,
  FeedbackItem,
  FeedbackReply,
  Memory,
} from '../../core/api/types'
import { many, pick, textAt, timeAt } from './many'
import { pictureUrl } from './picture'

/** With and without a title or a picture; some hold a link. Users see them without the last two fields. */
export const notice = (vary: Partial<AdminNotice> = {}, index = 0): AdminNotice => ({
  id: `notice-${index}`,
  title: index % 3 === 1 ? null : textAt(index),
  content: index % 3 === 2 ? `详情见 https://example.com/${'a'.repeat(90)} 。` : textAt(index + 1),
  imageUrl: index % 4 === 3 ? pictureUrl(1, 3) : null,
  createdAt: timeAt(index),
  status: index % 5 === 4 ? 'retracted' : 'published',
  updatedAt: timeAt(index),
  ...vary,
})

export const announcement = (vary: Partial<AdminAnnouncement> = {}, index = 0): AdminAnnouncement => ({
  ...notice({}, index),
  id: `announcement-${index}`,
  ackCount: pick([0, 12, 1_234_567], index),
  ...vary,
})
export const announcements = many(announcement)

/** What a user wrote: unanswered, answered once and answered at length. */
export const feedbackItem = (vary: Partial<FeedbackItem> = {}, index = 0): FeedbackItem => ({
  id: `feedback-${index}`,
  content: textAt(index),
  appVersion: index % 3 === 2 ? null : '1.1.23',
  platform: pick(['web', 'android-app', 'ios-app', null], index),
  hasDiag: index % 2 === 1,
  hasScreenshot: index % 4 === 3,
  createdAt: timeAt(index),
  replies: Array.from({ length: index % 3 }, (_, reply) => ({
    id: `reply-${index}-${reply}`,
    content: textAt(reply + 1),
    createdAt: timeAt(index),
  })),
  ...vary,
})
export const feedbackItems = many(feedbackItem)

/** The same as the staff sees it. */
export function adminFeedbackItem(vary: Partial<AdminFeedbackItem> = {}, index = 0): AdminFeedbackItem {
  const { replies, ...item } = feedbackItem({}, index)
  return {
    ...item,
    userId: `user-${index}`,
    userEmail: index % 5 === 4 ? null : `user${index}@example.com`,
    userAgent: index % 3 === 2 ? null : `Mozilla/5.0 ${textAt(3)}`,
    replyCount: replies.length,
    lastReplyAt: replies[0]?.createdAt ?? null,
    ...vary,
  }
}

export const feedbackReply = (vary: Partial<FeedbackReply> = {}, index = 0): FeedbackReply => ({
  id: `reply-${index}`,
  content: textAt(index),
  createdAt: timeAt(index),
  authorEmail: index % 3 === 2 ? null : 'admin@example.com',
  ...vary,
})
export const feedbackReplies = many(feedbackReply)

export const memory = (vary: Partial<Memory> = {}, index = 0): Memory => ({
  id: `memory-${index}`,
  content: textAt(index),
  source: index % 2 === 0 ? 'manual' : 'auto',
  sourceConversationId: index % 2 === 0 ? null : 'conversation-0',
  createdAt: timeAt(index),
  updatedAt: timeAt(index),
  ...vary,
})
