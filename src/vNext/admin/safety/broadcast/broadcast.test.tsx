// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import { demoAuthResult } from '../../../core/demo/session'
import { createApiError, createNetworkError } from '../../../core/errors'
import { compressImageToDataUrl } from '../../../shell/kit/device/compressImage'
import { laterAnswer } from '../../../testing/laterAnswer'
import { openTestPage } from '../../../testing/openTestPage'
import { announcement, notice } from '../../../testing/records/inbox'
import { AdminAnnouncementsPage } from './AdminAnnouncementsPage'
import { AdminNoticesPage } from './AdminNoticesPage'

vi.mock('../../../shell/kit/device/compressImage', async original => ({
  ...(await original<typeof import('../../../shell/kit/device/compressImage')>()),
  compressImageToDataUrl: vi.fn(),
}))
const compress = vi.mocked(compressImageToDataUrl)

type Admin = QichuanApi['admin']

const openNotices = (admin: Partial<Admin> = {}) =>
  openTestPage(<AdminNoticesPage />, { address: '/admin/notices', replace: { admin } })

type OpenPage = Awaited<ReturnType<typeof openNotices>>

async function publish(page: OpenPage) {
  await page.click('发布通知')
  await page.click('发布')
}

function choose(page: OpenPage, name: string) {
  const input = page.find('[type=file]')
  return page.perform(() => {
    Object.defineProperty(input, 'files', { value: [new File([name], name)], configurable: true })
    Object.defineProperty(input, 'value', { value: '', writable: true, configurable: true })
    input.dispatchEvent(new Event('change', { bubbles: true }))
  })
}

it('sends a notice whose answer was lost under the same key, and any other under a new one', async () => {
  const createNotice = vi.fn<Admin['createNotice']>().mockRejectedValue(createNetworkError())
  const notices = vi.fn(async () => [notice()])
  const page = await openNotices({ createNotice, notices })
  await page.type('通知内容', '   ')
  expect((page.find('发布通知') as HTMLButtonElement).disabled).toBe(true)
  await page.type('标题（选填）', '  ')
  await page.type('通知内容', ' 今晚维护 ')
  await publish(page)
  expect(page.has('[role=alert]')).toBe(true)
  // It may have been published all the same.
  expect(notices).toHaveBeenCalledTimes(2)

  await publish(page)
  await page.type('标题（选填）', '维护')
  createNotice.mockResolvedValue(notice({ id: 'new', title: '刚刚发布' }))
  await publish(page)
  expect(page.toasts()).toEqual(['通知已发布，在线用户几分钟内会收到'])
  await page.type('标题（选填）', '维护')
  await page.type('通知内容', '今晚维护')
  await publish(page)
  const [lost, again, titled, repeated] = createNotice.mock.calls
  expect(lost?.[0]).toEqual({ content: '今晚维护' })
  expect(again).toEqual(lost)
  expect(repeated?.[0]).toEqual(titled?.[0])
  expect(new Set([lost, titled, repeated].map(call => call?.[1])).size).toBe(3)
})

it('publishes the picture that was chosen last, and none that was refused', async () => {
  const slow = laterAnswer<string>()
  const createNotice = vi.fn<Admin['createNotice']>(async () => notice())
  const page = await openNotices({ createNotice })
  const isReady = () => !(page.find('发布通知') as HTMLButtonElement).disabled
  await page.type('通知内容', '新模型')
  compress.mockReturnValueOnce(slow.promise)
  await choose(page, 'first.png')
  expect([page.text().includes('图片处理中…'), isReady()]).toEqual([true, false])
  compress.mockResolvedValueOnce(`data:image/jpeg;base64,${'A'.repeat(2 * 1024 * 1024 * 1.4)}`)
  await choose(page, 'huge.png')
  await page.perform(() => slow.resolve('data:image/jpeg;base64,first'))
  expect(page.text()).toContain('这张图压缩后仍超过 2MB')
  expect([page.has('img[alt=已选配图]'), isReady()]).toEqual([false, false])
  await page.click('移除配图')
  expect(isReady()).toBe(true)

  compress.mockResolvedValueOnce('data:image/jpeg;base64,last')
  await choose(page, 'last.png')
  await publish(page)
  expect(createNotice.mock.calls[0]?.[0]).toEqual({ content: '新模型', image: 'data:image/jpeg;base64,last' })
})

it('publishes nothing twice when the sign-in runs out, and misses the picture', async () => {
  const createNotice = vi.fn<Admin['createNotice']>().mockRejectedValue(createNetworkError())
  const page = await openNotices({ createNotice })
  compress.mockResolvedValue('data:image/jpeg;base64,poster')
  await page.type('通知内容', '新模型')
  await choose(page, 'poster.png')
  // The picture's digest is made elsewhere, and takes a busy machine some time.
  const sent = (times: number) => vi.waitFor(() => expect(createNotice).toHaveBeenCalledTimes(times))
  await publish(page)
  await sent(1)
  await page.perform(() => page.session.clear())
  await page.perform(() => page.session.save(demoAuthResult))
  expect(page.find('通知内容')).toMatchObject({ value: '新模型' })
  expect(page.text()).toContain('配图没能保留')
  expect(page.find('发布通知')).toMatchObject({ disabled: true })
  await choose(page, 'poster.png')
  await publish(page)
  await sent(2)
  expect(createNotice.mock.calls[1]).toEqual(createNotice.mock.calls[0])

  // Who leaves the page by themselves begins anew.
  await page.show(null)
  await page.show(<AdminNoticesPage />)
  expect(page.find('通知内容')).toMatchObject({ value: '' })
})

it('asks again when an announcement could not be taken back', async () => {
  const shown = announcement({ id: 'a' })
  const retractAnnouncement = vi
    .fn<Admin['retractAnnouncement']>()
    .mockRejectedValueOnce(createNetworkError())
  retractAnnouncement.mockResolvedValue({ ...shown, status: 'retracted' })
  let isRefused = false
  const page = await openTestPage(<AdminAnnouncementsPage />, {
    address: '/admin/announcements',
    replace: {
      admin: {
        announcements: async () => {
          if (isRefused) throw createApiError({ code: 'FORBIDDEN', message: '仅限管理员', status: 403 })
          return [shown]
        },
        retractAnnouncement,
      },
    },
  })
  await page.click('撤下')
  await page.click('撤下')
  expect(page.toasts()).toHaveLength(1)
  isRefused = true
  await page.click('撤下')
  expect(retractAnnouncement.mock.calls).toEqual([['a'], ['a']])
  expect(page.toasts()).toContain('公告已撤下')
  // Whoever lost the right in between sees the records no more.
  expect([page.text().includes('仅限管理员'), page.has('table'), page.has('公告内容')]).toEqual([
    true,
    false,
    true,
  ])
})
