// @vitest-environment jsdom
import { afterEach, expect, it, vi } from 'vitest'
import type { Notice, PageQuery } from '../../core/api/types'
import { demoUser } from '../../core/demo/session'
import { createApiError } from '../../core/errors'
import { writePageCache } from '../../shell/kit/data/pageCache'
import { applyInboxSummary, clearInboxCounters, getNoticeUnread } from '../../shell/kit/inbox'
import { type Answer, laterAnswer, openTestPart } from '../../testing/openTestPart'
import { announcements, feedbackItem, notice } from '../../testing/records/inbox'
import { MessageCenterPage } from './MessageCenterPage'

type NoticePage = { items: Notice[]; nextCursor: string | null }
const pageOf = (...titles: string[]): NoticePage => ({
  items: titles.map(title => notice({ id: title, title })),
  nextCursor: null,
})
const count = (noticeUnread: number) =>
  applyInboxSummary(demoUser.id, { feedbackUnread: 0, latestReplyAt: null, noticeUnread })

/** Stands in for the browser's word on whether an element can be seen. */
function stubSight() {
  let watched: Element | null = null
  let tell: (entries: object[]) => void = () => {}
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(report: typeof tell) {
        tell = report
      }
      observe(element: Element) {
        watched = element
      }
      disconnect() {}
    },
  )
  return {
    watched: () => watched?.textContent,
    show: (isIntersecting: boolean) => tell([{ isIntersecting }]),
  }
}
afterEach(() => void vi.unstubAllGlobals())

it('marks as seen only what it shows', async () => {
  clearInboxCounters()
  const asked: Answer<NoticePage>[] = []
  const list = vi.fn(() => {
    const answer = laterAnswer<NoticePage>()
    asked.push(answer)
    return answer.promise
  })
  const markSeen = vi.fn(async () => {})
  const page = await openTestPart(<MessageCenterPage />, { notices: { list, markSeen } })
  await page.perform(() => asked[0]?.resolve(pageOf('first')))
  expect(markSeen).not.toHaveBeenCalled()

  // It came after the list.
  await page.perform(() => count(1))
  expect(list).toHaveBeenCalledTimes(2)
  expect(markSeen).not.toHaveBeenCalled()
  await page.perform(() => asked[1]?.resolve(pageOf('second', 'first')))
  expect(page.text()).toContain('second')
  expect(markSeen).toHaveBeenCalledTimes(1)
  expect(getNoticeUnread(demoUser.id)).toBe(0)

  // Nobody looks.
  const see = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.perform(() => count(1))
  expect(list).toHaveBeenCalledTimes(2)
  see.mockRestore()
  await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  expect(list).toHaveBeenCalledTimes(3)
})

it('marks nothing as seen while the newest is out of view, and renews no list that is read further down', async () => {
  clearInboxCounters()
  const sight = stubSight()
  const list = vi.fn(
    async (query?: PageQuery): Promise<NoticePage> =>
      query?.cursor ? pageOf('older') : { ...pageOf('first'), nextCursor: 'older' },
  )
  const markSeen = vi.fn(async () => {})
  const page = await openTestPart(<MessageCenterPage />, { notices: { list, markSeen } })
  await page.perform(() => count(1))
  expect(markSeen).not.toHaveBeenCalled()
  await page.perform(() => sight.show(true))
  expect(markSeen).toHaveBeenCalledOnce()

  await page.click('加载更多')
  await page.perform(() => sight.show(false))
  await page.perform(() => count(1))
  expect(page.text()).toContain('older')

  list.mockResolvedValue(pageOf('second', 'first'))
  await page.perform(() => sight.show(true))
  expect(page.text()).toContain('second')
  expect(markSeen).toHaveBeenCalledOnce()
  expect(sight.watched()).toContain('second')
  await page.perform(() => sight.show(true))
  expect(markSeen).toHaveBeenCalledTimes(2)
})

it('takes the newest reply for what the user came to see, whichever text it answers', async () => {
  const sight = stubSight()
  const reply = (id: string, createdAt: string) => ({ id, content: id, createdAt })
  const items = [
    feedbackItem({ id: 'a', replies: [reply('old reply', '2026-09-01T00:00:00Z')] }),
    feedbackItem({
      id: 'b',
      replies: [reply('older reply', '2026-08-01T00:00:00Z'), reply('new reply', '2026-09-02T00:00:00Z')],
    }),
  ]
  await openTestPart(
    <MessageCenterPage />,
    { feedback: { mine: async () => ({ items, nextCursor: null }) } },
    {
      address: '/announcements?tab=replies',
    },
  )
  expect(sight.watched()).toMatch(/new reply$/)
})

it('does not ask again and again when it cannot mark anything seen, though another tab renews the list', async () => {
  clearInboxCounters()
  const list = vi.fn(async () => pageOf('first'))
  const markSeen = vi.fn().mockRejectedValue(new Error('offline'))
  const page = await openTestPart(<MessageCenterPage />, { notices: { list, markSeen } })
  await page.perform(() => count(1))
  expect(list).toHaveBeenCalledTimes(2)
  for (const title of ['second', 'third']) {
    await page.perform(() => writePageCache(demoUser.id, 'me.notices', pageOf(title)))
    expect(page.text()).toContain(title)
  }
  expect(list).toHaveBeenCalledTimes(2)
  expect(getNoticeUnread(demoUser.id)).toBe(1)
})

it('opens on the tab in its address, and takes a backend without notices for one without news', async () => {
  const notFound = createApiError({ code: 'NOT_FOUND', message: 'gone', status: 404 })
  const page = await openTestPart(
    <MessageCenterPage />,
    {
      announcements: { list: async () => announcements(2) },
      notices: { list: () => Promise.reject(notFound) },
    },
    { address: '/announcements?tab=announcements' },
  )
  expect(page.find('[aria-selected=true]').textContent).toBe('公告')
  expect(page.element.querySelectorAll('article')).toHaveLength(2)
  await page.click('通知')
  expect(page.text()).toContain('暂无通知')
})
