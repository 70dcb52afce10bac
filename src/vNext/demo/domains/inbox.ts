import type { QichuanApi } from '../../core/api/QichuanApi'
import type { AdminFeedbackItem, FeedbackItem, Page } from '../../core/api/types'
import { demoUser } from '../../core/demo/session'
import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import { notFoundError, refusal } from '../engine/errors'
import { randomUuid } from '../engine/ids'
import { compareText, EMPTY_PAGE, newestFirst, pageByOffset } from '../engine/paging'
import { isPublished, pictureOf } from '../shared/broadcasts'
import { announcementView } from '../shared/views'
import { screenshotToBlob } from '../shared/works'
import type { StoredFeedback } from '../state/types'

const MAX_REPLY = 2000
const MAX_SEEN_IDS = 100
const MAX_POLLED_NOTICES = 20

// Users see the same of a notice as of an announcement.
const noticeView = announcementView

const mapPage = <From, To>({ items, nextCursor }: Page<From>, view: (item: From) => To): Page<To> => ({
  items: items.map(view),
  nextCursor,
})

/** What staff tell the users, and what the users tell the staff, seen from both sides. */
export function createInboxDomain(context: DemoContext) {
  const { state, nowText, begin, read, write, writeOnce, adminRead, idempotent } = context

  const repliesTo = (feedbackId: string) => state.feedbackReplies.get(feedbackId) ?? []

  function userView(item: StoredFeedback): FeedbackItem {
    const { id, content, appVersion, platform, hasDiag = false, hasScreenshot = false, createdAt } = item
    const replies = repliesTo(id).map(({ authorEmail, ...reply }) => reply)
    return { id, content, appVersion, platform, hasDiag, hasScreenshot, createdAt, replies }
  }

  function adminView(item: StoredFeedback): AdminFeedbackItem {
    const replies = repliesTo(item.id)
    return { ...item, replyCount: replies.length, lastReplyAt: replies.at(-1)?.createdAt ?? null }
  }

  function checkFeedback(feedbackId: string) {
    if (!state.feedback.some(({ id }) => id === feedbackId)) throw notFoundError('反馈')
  }

  /** What the signed-in administrator has marked seen. */
  const seenByMe = () => state.adminFeedbackReads.get(state.me.id) ?? new Set<string>()

  function countUnread(): number {
    const seen = seenByMe()
    return state.feedback.filter(
      ({ id, createdAt }) => createdAt > state.adminFeedbackSeenAt && !seen.has(id),
    ).length
  }

  const publishedNotices = () => newestFirst(state.notices.filter(isPublished))

  return {
    announcements: {
      list: () =>
        read(() => state.announcements.filter(isPublished).map(announcementView), { emptyValue: [] }),

      unacked: () =>
        read(
          () =>
            state.announcements
              .filter(entry => isPublished(entry) && !state.announcementAcks.has(entry.id))
              .sort((a, b) => compareText(a.createdAt, b.createdAt))
              .map(announcementView),
          { emptyValue: [] },
        ),

      ack: announcementId =>
        write(() => {
          if (!state.announcements.some(({ id }) => id === announcementId)) throw notFoundError('公告')
          if (state.announcementAcks.has(announcementId)) return
          state.announcementAcks.add(announcementId)
          state.announcements = state.announcements.map(entry =>
            entry.id === announcementId ? { ...entry, ackCount: entry.ackCount + 1 } : entry,
          )
        }),

      async imageContent(announcementId) {
        await begin('announcements.imageContent')
        return pictureOf(state.announcements.filter(isPublished), announcementId, '公告')
      },
    },

    notices: {
      list: query =>
        read(() => mapPage(pageByOffset(publishedNotices(), query, 10), noticeView), {
          emptyValue: EMPTY_PAGE,
        }),

      async markSeen() {
        await begin('notices.markSeen')
        state.userNoticesSeenAt = nowText()
      },

      async imageContent(noticeId) {
        await begin('notices.imageContent')
        return pictureOf(state.notices.filter(isPublished), noticeId, '通知')
      },
    },

    feedback: {
      submit: (body, key) =>
        idempotent('feedback.submit', key, body, async () => {
          await begin('feedback.submit')
          const content = body.content.trim()
          if (content === '') throw refusal(400, 'EMPTY_FEEDBACK', '反馈内容不能为空')

          const id = randomUuid()
          const createdAt = nowText()
          if (body.diag) state.feedbackDiag.set(id, body.diag)
          if (body.screenshot) state.feedbackShots.set(id, body.screenshot)
          const item: StoredFeedback = {
            id,
            createdAt,
            userId: demoUser.id,
            userEmail: demoUser.email,
            content,
            appVersion: body.appVersion ?? null,
            platform: body.platform ?? null,
            userAgent: globalThis.navigator?.userAgent ?? null,
            hasDiag: Boolean(body.diag),
            hasScreenshot: Boolean(body.screenshot),
          }
          state.feedback = [item, ...state.feedback]
          return { id, createdAt }
        }),

      mine: query =>
        read(() => mapPage(pageByOffset(state.feedback, query, 10), userView), { emptyValue: EMPTY_PAGE }),

      async markSeen() {
        await begin('feedback.markSeen')
        state.userFeedbackSeenAt = nowText()
      },

      screenshot: feedbackId => read(() => screenshotToBlob(state.feedbackShots.get(feedbackId))),
    },

    inbox: {
      async poll(noticesAfter) {
        await begin('inbox.poll')
        const replyTimes = [...state.feedbackReplies.values()]
          .flat()
          .map(({ createdAt }) => createdAt)
          .filter(time => time > state.userFeedbackSeenAt)
          .sort(compareText)
        const published = publishedNotices()
        const polled = noticesAfter
          ? published
              .filter(({ createdAt }) => createdAt > noticesAfter)
              .reverse()
              .slice(0, MAX_POLLED_NOTICES)
          : published.slice(0, 1)
        return {
          serverTime: nowText(),
          feedbackUnread: replyTimes.length,
          latestReplyAt: replyTimes.at(-1) ?? null,
          noticeUnread: published.filter(({ createdAt }) => createdAt > state.userNoticesSeenAt).length,
          notices: polled.map(noticeView),
        }
      },
    },

    admin: {
      feedbackList: query =>
        adminRead(() => mapPage(pageByOffset(state.feedback, query, 10), adminView), {
          emptyValue: EMPTY_PAGE,
        }),

      feedbackDiag: feedbackId =>
        adminRead(() => {
          const diag = state.feedbackDiag.get(feedbackId)
          if (diag === undefined) throw refusal(404, 'DIAG_NOT_FOUND', '该反馈不存在或未附带诊断')
          return { diag }
        }),

      feedbackScreenshot: feedbackId =>
        adminRead(() => screenshotToBlob(state.feedbackShots.get(feedbackId))),

      feedbackReplies: feedbackId =>
        adminRead(
          () => {
            checkFeedback(feedbackId)
            return repliesTo(feedbackId)
          },
          { emptyValue: [] },
        ),

      createFeedbackReply: (feedbackId, input, key) =>
        writeOnce('admin.feedback.reply.create', key, { feedbackId, input }, () => {
          const content = input.content.trim()
          if (content === '') throw refusal(400, 'EMPTY_REPLY', '回复内容不能为空')
          if (content.length > MAX_REPLY) {
            throw refusal(400, 'REPLY_TOO_LONG', `回复内容最长 ${MAX_REPLY} 字`)
          }
          checkFeedback(feedbackId)
          const reply = { id: randomUuid(), content, createdAt: nowText(), authorEmail: demoUser.email }
          state.feedbackReplies.set(feedbackId, [...repliesTo(feedbackId), reply])
          return { id: reply.id, createdAt: reply.createdAt }
        }),

      feedbackUnreadCount: () => adminRead(() => ({ count: countUnread() }), { emptyValue: { count: 0 } }),

      markFeedbackSeen: ({ ids }) =>
        write(() => {
          const isValid =
            Array.isArray(ids) &&
            ids.length <= MAX_SEEN_IDS &&
            ids.every(id => typeof id === 'string' && id.trim() !== '')
          if (!isValid) throw refusal(400, 'VALIDATION_ERROR', '已读反馈编号无效')
          const known = state.feedback.filter(({ id }) => ids.includes(id)).map(({ id }) => id)
          state.adminFeedbackReads.set(state.me.id, new Set([...seenByMe(), ...known]))
          return { unread: countUnread() }
        }),
    },
  } satisfies Pick<QichuanApi, 'announcements' | 'notices' | 'feedback' | 'inbox'> & ApiPart
}
