// @vitest-environment jsdom
import { afterEach, describe, expect, it, vi } from 'vitest'
import { createApiError } from '../../core/errors'
import { getAdminFeedbackUnread, setAdminFeedbackUnread } from '../../shell/kit/inbox'
import { laterAnswer, openTestPart, sessionOf } from '../../testing/openTestPart'
import { AdminLayout } from './AdminLayout'
import { AdminNoAccess, AdminPage } from './AdminPage'
import { ADMIN_NAV_ITEMS } from './navItems'
import { ADMIN_FEEDBACK_POLL_MS } from './useFeedbackPoll'

const ORDER_KEY = 'qc.admin.nav.order.v1'

const codesPage = (
  <AdminLayout active="/admin/codes">
    <AdminPage title="充值码">body</AdminPage>
  </AdminLayout>
)
const openCodes = (
  feedbackUnreadCount: () => Promise<{ count: number }>,
  role: 'admin' | 'operator' = 'admin',
) =>
  openTestPart(
    codesPage,
    { admin: { feedbackUnreadCount } },
    { session: sessionOf(role), address: '/admin/codes?from=me&scenario=slow' },
  )
const shownPaths = (element: HTMLElement) =>
  [...element.querySelectorAll('aside nav a')].map(link => link.getAttribute('href')?.split('?')[0])

it('shows operators their rows alone, in the order that an administrator has given all of them', async () => {
  const reversed = ADMIN_NAV_ITEMS.map(({ path }) => path).toReversed()
  localStorage.setItem(ORDER_KEY, JSON.stringify(reversed))
  const { element } = await openCodes(async () => ({ count: 0 }), 'operator')
  expect(shownPaths(element)).toEqual([
    '#/admin/anomalies',
    '#/admin/ledger',
    '#/admin/usage',
    '#/admin/feedback',
    '#/admin/users',
    '#/admin/model-health',
    '#/admin',
  ])
  expect(element.querySelector('aside nav a')?.getAttribute('href')).toContain('?scenario=slow&from=me')
})

it('opens a page in place of the present one, and with a modifier key in the way of the browser', async () => {
  const page = await openCodes(async () => ({ count: 0 }))
  const steps = history.length
  const link = page.find('使用明细')
  const isLeftToBrowser = link.dispatchEvent(
    new MouseEvent('click', { ctrlKey: true, bubbles: true, cancelable: true }),
  )
  expect([isLeftToBrowser, location.hash]).toEqual([true, '#/admin/codes?from=me&scenario=slow'])
  await page.click('使用明细')
  expect([location.hash, history.length]).toEqual(['#/admin/usage?scenario=slow&from=me', steps])
})

it('names the page in the bar of a phone, and leads from it to the first page of the console', async () => {
  const { element } = await openCodes(async () => ({ count: 0 }))
  const bar = element.querySelector('.qc-admin-top')
  expect(bar?.textContent).toBe('充值码')
  expect(bar?.querySelector('a')?.getAttribute('href')).toBe('#/admin?scenario=slow&from=me')
})

describe('unread feedback', () => {
  afterEach(() => vi.useRealTimers())

  it('is asked for at once, every minute and when the page is seen again; a failure counts as none', async () => {
    vi.useFakeTimers()
    const count = vi.fn(async () => ({ count: 100 }))
    const page = await openCodes(count)
    expect(page.find('.qc-count').textContent).toBe('99+')
    expect(page.has('100 条未读反馈')).toBe(true)
    expect(page.has('.qc-admin-top .qc-reddot')).toBe(true)

    count.mockRejectedValueOnce(createApiError({ code: 'NETWORK_ERROR', message: '' }))
    await page.perform(() => vi.advanceTimersByTime(ADMIN_FEEDBACK_POLL_MS))
    expect([count.mock.calls.length, page.has('.qc-count'), page.has('.qc-reddot')]).toEqual([
      2,
      false,
      false,
    ])

    await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
    expect([count.mock.calls.length, page.has('.qc-count')]).toEqual([3, true])
    await page.close()
    vi.advanceTimersByTime(2 * ADMIN_FEEDBACK_POLL_MS)
    expect(count).toHaveBeenCalledTimes(3)
  })

  it('is not told by an answer that comes after the page is gone', async () => {
    const answer = laterAnswer<{ count: number }>()
    const page = await openCodes(() => answer.promise)
    const userId = page.session.getUser()?.id ?? ''
    await page.perform(() => setAdminFeedbackUnread(userId, 7))
    await page.show(null)
    await page.perform(() => answer.resolve({ count: 9 }))
    expect(getAdminFeedbackUnread(userId)).toBe(7)
  })
})

it('says with the backend why a page is refused', async () => {
  const { element } = await openTestPart(
    <AdminNoAccess error={createApiError({ code: 'FORBIDDEN', message: '仅管理员可用' })} />,
  )
  expect(element.querySelector('[role=alert]')?.textContent).toBe(
    '无权访问管理后台仅管理员可用（权限由服务端校验，前端仅作提示）',
  )
})
