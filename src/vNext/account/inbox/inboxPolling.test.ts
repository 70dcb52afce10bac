// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { InboxPollResult, Notice } from '../../core/api/types'
import { beginBusy, endBusy } from '../../core/flags/busy'
import { clearInboxCounters, getNoticeUnread, markNoticesRead, readNoticesAfter } from '../../shell/kit/inbox'
import { laterAnswer } from '../../testing/laterAnswer'
import { INBOX_POLL_HIDDEN_MS, INBOX_POLL_VISIBLE_MS, NOTICE_TOAST_MS, pollInbox } from './inboxPolling'

const notice = (id: string, createdAt: string): Notice => ({
  id,
  title: id,
  content: '',
  imageUrl: null,
  createdAt,
})
const news = (changes: Partial<InboxPollResult> = {}): InboxPollResult => ({
  serverTime: '2026-09-08T00:00:00Z',
  feedbackUnread: 0,
  latestReplyAt: null,
  noticeUnread: 0,
  notices: [],
  ...changes,
})

const toast = vi.fn()
const poll = vi.fn<QichuanApi['inbox']['poll']>()
const api = { inbox: { poll } } as unknown as QichuanApi
const stops: (() => void)[] = []
const start = () => stops.push(pollInbox({ api, userId: 'u1', toast }))

const see = (isVisible: boolean) => {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(isVisible ? 'visible' : 'hidden')
  document.dispatchEvent(new Event('visibilitychange'))
}
const wait = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

beforeEach(() => {
  vi.useFakeTimers()
  see(true)
  poll.mockReset().mockResolvedValue(news())
  toast.mockReset()
})
afterEach(() => {
  for (const stop of stops.splice(0)) stop()
  clearInboxCounters()
  localStorage.clear()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

it('tells a new device of the newest notice alone and goes on from the time of the server', async () => {
  poll.mockResolvedValueOnce(news({ notices: [notice('old', '2026-09-01T00:00:00Z')] }))
  start()
  await wait()
  expect(poll).toHaveBeenLastCalledWith(undefined)
  expect(toast.mock.calls).toEqual([['收到通知：old', NOTICE_TOAST_MS]])
  expect(readNoticesAfter()).toBe('2026-09-08T00:00:00Z')

  const notices = [notice('a', '2026-09-08T01:00:00Z'), notice('b', '2026-09-08T02:00:00Z')]
  poll.mockResolvedValueOnce(news({ notices }))
  await wait(INBOX_POLL_VISIBLE_MS)
  expect(poll).toHaveBeenLastCalledWith('2026-09-08T00:00:00Z')
  expect(toast).toHaveBeenCalledTimes(3)
  expect(readNoticesAfter()).toBe('2026-09-08T02:00:00Z')
})

it('leaves the word to dialogs, also to the next one of a row', async () => {
  poll.mockResolvedValueOnce(news({ notices: [notice('a', '2026-09-01T00:00:00Z')] }))
  beginBusy()
  start()
  await wait(10_000)
  endBusy()
  await wait(1000)
  beginBusy()
  await wait(10_000)
  expect(toast).not.toHaveBeenCalled()
  endBusy()
  await wait(3000)
  expect(toast).toHaveBeenCalledOnce()
})

it('asks at once when the page comes back into sight, and less often out of it', async () => {
  start()
  await wait()
  see(false)
  await wait(INBOX_POLL_HIDDEN_MS - 1)
  expect(poll).toHaveBeenCalledTimes(1)
  await wait(1)
  expect(poll).toHaveBeenCalledTimes(2)
  see(true)
  await wait()
  expect(poll).toHaveBeenCalledTimes(3)
})

it('lives through a failure and keeps the counts', async () => {
  poll.mockResolvedValueOnce(news({ noticeUnread: 2 })).mockRejectedValueOnce(new Error('offline'))
  start()
  await wait(INBOX_POLL_VISIBLE_MS)
  expect(getNoticeUnread('u1')).toBe(2)
  await wait(INBOX_POLL_VISIBLE_MS)
  expect(getNoticeUnread('u1')).toBe(0)
})

it('counts nothing as unread again that was read while it asked, and nothing after it has stopped', async () => {
  poll.mockResolvedValueOnce(news({ noticeUnread: 2 }))
  start()
  await wait()
  const answers = [laterAnswer<InboxPollResult>(), laterAnswer<InboxPollResult>()] as const
  for (const { promise } of answers) poll.mockReturnValueOnce(promise)
  await wait(INBOX_POLL_VISIBLE_MS)
  markNoticesRead('u1')
  answers[0].resolve(news({ noticeUnread: 2 }))
  await wait()
  expect(getNoticeUnread('u1')).toBe(0)

  await wait(INBOX_POLL_VISIBLE_MS)
  for (const stop of stops.splice(0)) stop()
  answers[1].resolve(news({ noticeUnread: 2, notices: [notice('late', '2026-09-09T00:00:00Z')] }))
  await wait()
  expect([getNoticeUnread('u1'), toast.mock.calls.length]).toEqual([0, 0])
})
