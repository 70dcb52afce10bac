// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import { demoAuthResult } from '../../../core/demo/session'
import { createNetworkError } from '../../../core/errors'
import { forgetViews } from '../../../shell/kit/data/keptViews'
import { laterAnswer } from '../../../testing/laterAnswer'
import { openTestPage } from '../../../testing/openTestPage'
import { adminFeedbackItem, feedbackReplies } from '../../../testing/records/inbox'
import { AdminLayout } from '../../frame/AdminLayout'
import { AdminFeedbackPage } from './AdminFeedbackPage'

type Admin = QichuanApi['admin']

const PAGES = {
  first: { items: [adminFeedbackItem({ id: 'a', replyCount: 0 })], nextCursor: 'second' },
  second: { items: [adminFeedbackItem({ id: 'b', replyCount: 5 })], nextCursor: null },
}

function openInbox(admin: Partial<Admin> = {}) {
  const page = (
    <AdminLayout active="/admin/feedback">
      <AdminFeedbackPage />
    </AdminLayout>
  )
  return openTestPage(page, {
    address: '/admin/feedback',
    replace: {
      admin: {
        feedbackList: async query => (query?.cursor ? PAGES.second : PAGES.first),
        feedbackUnreadCount: async () => ({ count: 7 }),
        ...admin,
      },
    },
  })
}

it('counts as read what is on the page, also what comes while the backend is being told', async () => {
  const answer = laterAnswer<{ unread: number }>()
  const markFeedbackSeen = vi.fn<Admin['markFeedbackSeen']>().mockReturnValueOnce(answer.promise)
  markFeedbackSeen.mockRejectedValueOnce(createNetworkError()).mockResolvedValue({ unread: 2 })
  const page = await openInbox({ markFeedbackSeen })
  await page.click('加载更多')
  await page.perform(() => answer.resolve({ unread: 6 }))
  await page.until('反馈已展示，但标记已读失败')
  expect(page.has('7 条未读反馈')).toBe(true)
  await page.click('重试')
  expect(markFeedbackSeen.mock.calls).toEqual([
    [{ ids: ['a'] }],
    [{ ids: ['a', 'b'] }],
    [{ ids: ['a', 'b'] }],
  ])
  expect(page.has('2 条未读反馈')).toBe(true)
  expect(page.text()).not.toContain('标记已读失败')
})

it('an older count does not bring back what was read meanwhile', async () => {
  const count = laterAnswer<{ count: number }>()
  const page = await openInbox({
    feedbackUnreadCount: () => count.promise,
    markFeedbackSeen: async () => ({ unread: 0 }),
  })
  await page.perform(() => count.resolve({ count: 7 }))
  expect(page.has('7 条未读反馈')).toBe(false)
})

it('a reply whose answer was lost waits for its own user, and reaches them once', async () => {
  const createFeedbackReply = vi.fn<Admin['createFeedbackReply']>().mockRejectedValue(createNetworkError())
  let sentCount = 0
  const page = await openInbox({
    createFeedbackReply,
    feedbackReplies: async id => feedbackReplies(id === 'b' ? 5 : sentCount),
  })
  const written = () => (page.find('textarea') as HTMLTextAreaElement).value
  await page.click('加载更多')
  await page.click('回复')
  await page.type('textarea', ' 已修好 ')
  await page.click('发送回复')
  expect(page.has('[role=alert]')).toBe(true)
  await page.click('关闭')

  await page.click('回复（已回 5 条）')
  expect([written(), page.has('[role=alert]')]).toEqual(['', false])
  await page.click('关闭')

  await page.click('回复')
  expect(written()).toBe(' 已修好 ')
  createFeedbackReply.mockImplementation(async () => {
    sentCount += 1
    return { id: 'r', createdAt: '2026-09-15T00:00:00Z' }
  })
  await page.click('发送回复')
  expect(page.toasts()).toEqual(['回复已发送，用户端会出现红点提醒'])
  expect(written()).toBe('')
  await page.type('textarea', '已修好')
  await page.click('发送回复')
  const [lost, again, another] = createFeedbackReply.mock.calls
  expect(again).toEqual(lost)
  expect(lost?.slice(0, 2)).toEqual(['a', { content: '已修好' }])
  expect(another?.[2]).not.toBe(lost?.[2])
  await page.click('关闭')
  expect(page.has('回复（已回 2 条）')).toBe(true)
})

it('opens a reply again that the end of the sign-in has interrupted', async () => {
  const page = await openInbox()
  await page.click('回复')
  await page.type('textarea', '已修好')
  await page.perform(() => page.session.clear())
  // The way through the sign-in is another step of the history.
  forgetViews()
  await page.perform(() => page.session.save(demoAuthResult))
  expect(page.find('textarea')).toMatchObject({ value: '已修好' })
})
