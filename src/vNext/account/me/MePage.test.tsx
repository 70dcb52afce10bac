// @vitest-environment jsdom
import { afterEach, expect, it, vi } from 'vitest'
import type { Wallet } from '../../core/api/types'
import { demoAuthResult, demoUser } from '../../core/demo/session'
import { createApiError } from '../../core/errors'
import { isTeenMode } from '../../core/flags/teenMode'
import { createMemorySessionStore } from '../../core/session/memory'
import { applyInboxSummary } from '../../shell/kit/inbox'
import { openTestPage } from '../../testing/openTestPage'
import { wallet } from '../../testing/records/wallet'
import { MePage } from './MePage'

afterEach(() => vi.restoreAllMocks())

const MONTH = { since: '', requests: 1286, costMicrounits: 34_780_050, inputTokens: 0, outputTokens: 0 }

const refuse = (code: string, message: string) => async () => {
  throw createApiError({ code, message, status: 500 })
}

it('shows whose page it is, what is left and what is new', async () => {
  const page = await openTestPage(<MePage />, {
    session: createMemorySessionStore({
      ...demoAuthResult,
      user: { ...demoUser, role: 'user', memberNo: null, email: 'me@example.com' },
    }),
  })
  await page.until('86.5000')
  expect(page.text()).toContain('me@example.com')
  expect(page.text()).not.toContain('ID ')
  expect(page.has('管理后台')).toBe(false)
  const userId = page.session.getUser()?.id ?? ''
  await page.perform(() =>
    applyInboxSummary(userId, { feedbackUnread: 1, latestReplyAt: null, noticeUnread: 2 }),
  )
  expect(page.text()).toContain('3 条新消息')
})

it('tells apart what could not be loaded', async () => {
  const get = vi.fn<() => Promise<Wallet>>(refuse('X', 'no wallet'))
  const summary = vi.fn(async () => MONTH)
  const page = await openTestPage(<MePage />, { replace: { wallet: { get }, usage: { summary } } })
  await page.until('余额没取到，请稍后重试')
  expect(page.text()).toContain('本月 1,286 次调用 · ¥34.7801')

  summary.mockImplementation(refuse('X', 'no usage'))
  await page.click('重试')
  await page.until('no wallet')
  expect(page.text()).not.toContain('次调用')

  get.mockImplementation(async () => wallet({ availableMicrounits: -1_234_500_000 }))
  await page.click('重试')
  await page.until('1,234.5000')
  expect(page.has('重试')).toBe(false)

  // A balance that is known does not give way to none.
  get.mockImplementation(refuse('X', 'no wallet'))
  summary.mockImplementation(async () => MONTH)
  await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.until('重试')
  expect(page.text()).toContain('1,234.5000')
})

it('turns teen mode on only once the memory is off and the device has kept it', async () => {
  const setSettings = vi.fn(refuse('SERVER_ERROR', 'memory is busy'))
  const page = await openTestPage(<MePage />, { replace: { memories: { setSettings } } })
  const userId = page.session.getUser()?.id
  await page.click('青少年模式未开启')
  await page.click('开启')
  await page.until('设置未完成，请重试：memory is busy')
  expect(isTeenMode(userId)).toBe(false)

  // A backend without a memory has none to turn off.
  setSettings.mockImplementation(refuse('NOT_FOUND', 'no such service'))
  const blocked = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full')
  })
  await page.click('开启')
  await page.until('无法保存青少年模式设置')
  blocked.mockRestore()
  await page.click('开启')
  await page.until('已开启')
  expect(isTeenMode(userId)).toBe(true)
  expect(setSettings).toHaveBeenLastCalledWith({ enabled: false, auto: false })

  setSettings.mockClear()
  await page.click('青少年模式已开启')
  await page.click('.qc-btn-primary')
  await page.until('未开启')
  expect(setSettings).not.toHaveBeenCalled()
})

it('renames the user, but not for nothing', async () => {
  const page = await openTestPage(<MePage />)
  const updateMe = vi.spyOn(page.api.auth, 'updateMe')
  const open = async () => {
    await page.click('修改昵称')
    await page.until(() => page.has('昵称'))
  }
  await open()
  await page.type('昵称', '   ')
  await page.perform(() => page.find('form').dispatchEvent(new Event('submit', { bubbles: true })))
  expect(document.body.textContent).toContain('昵称需为 1–24 个字符')

  await page.type('昵称', ` ${page.session.getUser()?.displayName} `)
  await page.click('保存')
  expect(updateMe).not.toHaveBeenCalled()

  await open()
  await page.type('昵称', '阿舟')
  await page.click('保存')
  await page.until('昵称已更新')
  expect(page.session.getUser()?.displayName).toBe('阿舟')
  expect(page.text()).toContain('阿舟')
})
