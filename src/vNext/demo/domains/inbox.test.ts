import { expect, test } from 'vitest'
import { createStillClock } from '../engine/clock'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'

function open() {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  return { clock, state, api: createMockQichuanApi({ clock, state }) }
}

const ids = (items: readonly { id: string }[]) => items.map(({ id }) => id)

test('an announcement is acknowledged once, a retracted one too', async () => {
  const { api, state } = open()
  expect(ids(await api.announcements.list())).toEqual(['ann-demo-2', 'ann-demo-1'])
  expect(ids(await api.announcements.unacked())).toEqual(['ann-demo-2'])
  for (const id of ['ann-demo-2', 'ann-demo-2', 'ann-demo-0']) await api.announcements.ack(id)
  expect(await api.announcements.unacked()).toEqual([])
  expect(state.announcements.map(({ ackCount }) => ackCount)).toEqual([3, 5, 6])
  await expect(api.announcements.ack('gone')).rejects.toMatchObject({ message: '公告不存在' })
})

test('pictures come only with what is published', async () => {
  const { api, state } = open()
  expect((await api.announcements.imageContent('ann-demo-2')).type).toBe('image/jpeg')
  expect((await api.notices.imageContent('nt-demo-001')).type).toBe('image/jpeg')
  await expect(api.announcements.imageContent('ann-demo-1')).rejects.toMatchObject({ code: 'NOT_FOUND' })
  state.notices = state.notices.map(notice => ({ ...notice, status: 'retracted' }))
  await expect(api.notices.imageContent('nt-demo-001')).rejects.toMatchObject({ message: '通知不存在' })
})

test('the poll counts what is new and hands over the notices since the last one', async () => {
  const { api } = open()
  const first = await api.inbox.poll()
  expect(first).toMatchObject({
    feedbackUnread: 1,
    latestReplyAt: '2026-07-30T10:00:00.000Z',
    noticeUnread: 3,
  })
  expect(ids(first.notices ?? [])).toEqual(['nt-demo-001'])
  const later = await api.inbox.poll('2026-08-03T09:12:00+08:00')
  expect(ids(later.notices ?? [])).toEqual(['nt-demo-002', 'nt-demo-001'])

  await api.notices.markSeen()
  await api.feedback.markSeen()
  expect(await api.inbox.poll()).toMatchObject({ feedbackUnread: 0, latestReplyAt: null, noticeUnread: 0 })
})

test('notices are paged without the retracted ones', async () => {
  const { api } = open()
  const { items, nextCursor } = await api.notices.list({ limit: 2 })
  expect([ids(items), nextCursor]).toEqual([['nt-demo-001', 'nt-demo-002'], '2'])
  const rest = await api.notices.list({ limit: 2, cursor: '2' })
  expect([ids(rest.items), rest.nextCursor]).toEqual([['nt-demo-003'], null])
})

test('feedback travels to the staff and its answer back', async () => {
  const { api, clock } = open()
  await api.feedback.markSeen()
  const { count } = await api.admin.feedbackUnreadCount()
  const { id } = await api.feedback.submit({ content: ' 很好用 ', diag: '{"a":1}' }, 'k')

  expect((await api.admin.feedbackList()).items[0]).toMatchObject({ id, content: '很好用', replyCount: 0 })
  expect(await api.admin.feedbackDiag(id)).toEqual({ diag: '{"a":1}' })
  expect(await api.admin.feedbackUnreadCount()).toEqual({ count: count + 1 })
  expect(await api.admin.markFeedbackSeen({ ids: [id, 'gone'] })).toEqual({ unread: count })

  clock.advance(1000)
  const reply = await api.admin.createFeedbackReply(id, { content: '谢谢！' }, 'k')
  const [mine] = (await api.feedback.mine()).items
  expect(mine).toMatchObject({ id, hasDiag: true, hasScreenshot: false })
  expect(mine?.replies).toEqual([{ ...reply, content: '谢谢！' }])
  expect((await api.admin.feedbackList()).items[0]?.lastReplyAt).toBe(reply.createdAt)
  expect(await api.inbox.poll()).toMatchObject({ feedbackUnread: 1, latestReplyAt: reply.createdAt })
})

type Api = ReturnType<typeof open>['api']

test.each<[string, (api: Api) => Promise<unknown>, code: string]>([
  ['blank feedback', api => api.feedback.submit({ content: '  ' }, 'k'), 'EMPTY_FEEDBACK'],
  [
    'a blank reply to nothing',
    api => api.admin.createFeedbackReply('gone', { content: ' ' }, 'k'),
    'EMPTY_REPLY',
  ],
  [
    'a long reply to nothing',
    api => api.admin.createFeedbackReply('gone', { content: 'x'.repeat(2001) }, 'k'),
    'REPLY_TOO_LONG',
  ],
  [
    'a reply to nothing',
    api => api.admin.createFeedbackReply('gone', { content: 'x'.repeat(2000) }, 'k'),
    'NOT_FOUND',
  ],
  ['a blank id', api => api.admin.markFeedbackSeen({ ids: ['fb-demo-001', ' '] }), 'VALIDATION_ERROR'],
  ['101 ids', api => api.admin.markFeedbackSeen({ ids: Array(101).fill('x') }), 'VALIDATION_ERROR'],
  ['a missing screenshot', api => api.feedback.screenshot('fb-demo-001'), 'SCREENSHOT_NOT_FOUND'],
  ['a missing report', api => api.admin.feedbackDiag('fb-demo-002'), 'DIAG_NOT_FOUND'],
])('refuses %s', async (_name, call, code) => {
  const { api, state } = open()
  const before = structuredClone([state.feedback, state.feedbackReplies, state.adminFeedbackReads])
  await expect(call(api)).rejects.toMatchObject({ code })
  expect([state.feedback, state.feedbackReplies, state.adminFeedbackReads]).toEqual(before)
})
