// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { demoAuthResult, demoUser } from '../../core/demo/session'
import { createApiError } from '../../core/errors'
import { setFeedbackPrefill } from '../../core/flags/handoffs'
import { isPageHeld, leavePage } from '../../shell/kit/routing/leaveGuard'
import { laterAnswer, openTestPart } from '../../testing/openTestPart'
import { feedbackItems } from '../../testing/records/inbox'
import { FeedbackPage } from './FeedbackPage'
import { feedbackFingerprint } from './feedbackSubmission'

type Submit = QichuanApi['feedback']['submit']

function openPage(submit: Submit, rows = 0) {
  const mine = vi.fn(async () => ({ items: feedbackItems(rows), nextCursor: null }))
  const screenshot = async () => new Blob([])
  return openTestPart(<FeedbackPage />, { feedback: { submit, mine, screenshot } }).then(page => ({
    ...page,
    mine,
    written: () => (page.find('反馈内容') as HTMLTextAreaElement).value,
  }))
}

const received = { id: 'f', createdAt: '2026-09-08T00:00:00Z' }
const offline = createApiError({ code: 'NETWORK_ERROR', message: '没有网络', retryable: true })

it('sends the very same feedback again after a failure, and another one once it was changed', async () => {
  const submit = vi.fn<Submit>().mockRejectedValue(offline)
  const page = await openPage(submit)
  await page.click('提交反馈')
  expect(page.text()).toContain('请先写下你的问题或建议')
  expect(submit).not.toHaveBeenCalled()

  await page.type('反馈内容', '按钮点不动')
  await page.click('button[type=submit]')
  await page.type('反馈内容', ' 按钮点不动 ')
  await page.click('附带诊断日志')
  await page.click('附带诊断日志')
  await page.click('重试')
  const [first, second] = submit.mock.calls
  expect(first?.[0]).toMatchObject({ content: '按钮点不动', diag: expect.any(String), platform: 'web' })
  expect(second?.[0]).toBe(first?.[0])
  expect(second?.[1]).toBe(first?.[1])

  await page.type('反馈内容', '按钮点不动！')
  submit.mockResolvedValue(received)
  page.mine.mockClear()
  await page.click('重试')
  expect(submit.mock.calls[2]?.[1]).not.toBe(first?.[1])
  expect([page.written(), page.has('重试')]).toEqual(['', false])
  expect(page.text()).toContain('已收到你的反馈')
  expect(page.mine).toHaveBeenCalledOnce()
})

it('holds the page while something is written, and keeps what is added while it sends', async () => {
  const answer = laterAnswer<typeof received>()
  const page = await openPage(() => answer.promise)
  expect(isPageHeld()).toBe(false)
  await page.type('反馈内容', '第一条')
  expect(isPageHeld()).toBe(true)
  await page.click('button[type=submit]')
  await page.type('反馈内容', '第一条。还有')
  await page.perform(() => answer.resolve(received))
  expect(page.written()).toBe('。还有')
  await page.type('反馈内容', '')
  expect(isPageHeld()).toBe(false)
})

it('lets go of whoever leaves while it is on its way, and keeps the words until they have arrived', async () => {
  const answer = laterAnswer<typeof received>()
  const page = await openPage(() => answer.promise)
  const leave = vi.fn()
  await page.type('反馈内容', '第一条')
  await page.click('button[type=submit]')
  await page.perform(() => leavePage(leave))
  expect([leave.mock.calls.length, page.has('[role=dialog]')]).toEqual([1, false])
  expect(page.toasts()).toEqual([expect.stringContaining('反馈正在送出')])
  await page.show(null)
  await page.perform(() => answer.reject(offline))
  expect(page.toasts()).toHaveLength(2)
  await page.show(<FeedbackPage />)
  expect(page.written()).toBe('第一条')
})

it('takes what has arrived out of a form that was opened meanwhile', async () => {
  const answer = laterAnswer<typeof received>()
  const page = await openPage(() => answer.promise)
  await page.type('反馈内容', '第一条')
  await page.click('button[type=submit]')
  await page.show(null)
  await page.show(<FeedbackPage />)
  await page.type('反馈内容', '第一条。还有')
  await page.perform(() => answer.resolve(received))
  expect(page.written()).toBe('。还有')
})

it('keeps what was written when the sign-in ends by itself, not when the user gives it up', async () => {
  const submit = vi.fn<Submit>().mockRejectedValue(offline)
  const page = await openPage(submit)
  await page.type('反馈内容', '写了十分钟')
  await page.click('button[type=submit]')
  await page.perform(() => page.session.clear())
  await page.perform(() => page.session.save(demoAuthResult))
  expect(page.written()).toBe('写了十分钟')
  // The first one may have arrived.
  await page.click('button[type=submit]')
  expect(submit.mock.calls[1]).toEqual(submit.mock.calls[0])
  await page.show(null)
  await page.show(<FeedbackPage />)
  expect(page.written()).toBe('')
})

it('starts with what another page has written for this user, once', async () => {
  setFeedbackPrefill(demoUser.id, '长'.repeat(2001))
  const page = await openPage(vi.fn(), 3)
  expect([page.written().length, isPageHeld()]).toEqual([2000, false])
  expect(page.element.querySelectorAll('article')).toHaveLength(3)
  await page.show(null)
  await page.show(<FeedbackPage />)
  expect(page.written()).toBe('')
})

it.each([
  [{ text: ' a ' }, true],
  [{ text: 'b' }, false],
  [{ withDiagnostics: false }, false],
  [{ screenshot: 'data:image/jpeg;base64,AAAB' }, false],
])('tells feedback apart by what the user put in: %o', (change, isSame) => {
  const draft = { text: 'a', withDiagnostics: true, screenshot: 'data:image/jpeg;base64,AAAA' }
  expect(feedbackFingerprint({ ...draft, ...change }) === feedbackFingerprint(draft)).toBe(isSame)
})
