// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { ModerationEvent, ModerationSettings } from '../../../core/api/types'
import { createApiError } from '../../../core/errors'
import { laterAnswer } from '../../../testing/laterAnswer'
import { openTestPage } from '../../../testing/openTestPage'
import { moderationEvent } from '../../../testing/records/safety'
import { AdminContentMonitorPage } from './AdminContentMonitorPage'

type Admin = Partial<QichuanApi['admin']>
type Events = QichuanApi['admin']['moderationEvents']

const open = (admin: Admin = {}) => openTestPage(<AdminContentMonitorPage />, { replace: { admin } })
const forbidden = createApiError({ code: 'FORBIDDEN', message: '没有权限', status: 403 })
const offline = createApiError({ code: 'NETWORK_ERROR', message: '没有网络', retryable: true })

const event = (content: string, vary: Partial<ModerationEvent> = {}) =>
  moderationEvent({ id: content, content, matched: [], images: [], ...vary })
const pageOf = (nextCursor: string | null, ...contents: string[]) => ({
  items: contents.map(content => event(content)),
  nextCursor,
})
const asked = (events: ReturnType<typeof vi.fn<Events>>) =>
  Object.fromEntries(Object.entries(events.mock.lastCall?.[0] ?? {}).filter(([, value]) => value))

it('asks for what is searched, chosen and pressed', async () => {
  const author = { id: 'u-1', memberNo: null, email: 'lin@example.com', displayName: null }
  const events = vi.fn<Events>(async () => ({ items: [event('一', { user: author })], nextCursor: null }))
  const page = await open({ moderationEvents: events })
  expect(page.text()).not.toContain('#')
  await page.type('搜索', '  渡口 ')
  expect(events).toHaveBeenCalledTimes(1)
  await page.press('Enter', { isComposing: true })
  expect(events).toHaveBeenCalledTimes(1)
  await page.press('Enter')
  expect(asked(events)).toEqual({ query: '渡口' })
  await page.type('按处置筛选', 'attention')
  await page.click('只看此人')
  expect(asked(events)).toEqual({ query: '渡口', action: 'attention', userId: 'u-1' })
  expect(page.find('清除用户筛选').textContent).toBe('lin@example.com')
  await page.click('清除用户筛选')
  await page.type('搜索', ' ')
  await page.press('Enter')
  expect(asked(events)).toEqual({ action: 'attention' })
})

it('reads the list anew every half minute, unless somebody reads on', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  try {
    const events = vi.fn<Events>(async query =>
      query?.cursor ? pageOf(null, '二') : pageOf('further', '一'),
    )
    const summary = vi.fn(async () => {
      throw offline
    })
    const page = await open({ moderationEvents: events, moderationSummary: summary })
    const calls = async (seconds: number) => {
      await page.perform(() => vi.advanceTimersByTime(seconds * 1000))
      return events.mock.calls.length
    }
    expect(await calls(29)).toBe(1)
    expect(await calls(1)).toBe(2)
    expect(summary).toHaveBeenCalledTimes(2)

    await page.click('查看记录')
    expect(await calls(30)).toBe(2)
    await page.press('Escape')
    expect(await calls(30)).toBe(3)

    await page.click('加载更多')
    expect(page.text()).toContain('二')
    expect(await calls(60)).toBe(4)

    await page.click('立即刷新')
    expect(page.text()).not.toContain('二')
    await page.click('30 秒自动刷新')
    expect(await calls(60)).toBe(5)
  } finally {
    vi.useRealTimers()
  }
})

it('drops a further page that comes after a refresh', async () => {
  const late = laterAnswer<Awaited<ReturnType<Events>>>()
  const events = vi.fn<Events>(async query => (query?.cursor ? late.promise : pageOf('further', '一')))
  const page = await open({ moderationEvents: events })
  await page.click('加载更多')
  await page.click('立即刷新')
  await page.perform(() => late.resolve(pageOf(null, '迟到')))
  expect(page.text()).not.toContain('迟到')
  expect(page.has('加载更多')).toBe(true)
})

it('keeps old events in sight, and says so', async () => {
  const events = vi.fn<Events>(async () => pageOf(null, '一'))
  const page = await open({ moderationEvents: events })
  events.mockRejectedValue(offline)
  await page.click('立即刷新')
  expect(page.text()).toContain('刷新失败，显示的是上次成功加载的数据（没有网络）')
  expect(page.text()).toContain('一')
  expect(page.has('[aria-busy]')).toBe(false)
  // These are not the events of this user alone.
  await page.click('只看此人')
  expect(page.has('[aria-busy]')).toBe(true)
  events.mockRejectedValue(forbidden)
  await page.click('重试')
  expect(page.text()).toContain('无权访问管理后台')
  expect(page.has('查看记录')).toBe(false)
})

it('leaves out the switches for whoever may not see them', async () => {
  const refuse = async () => Promise.reject(forbidden)
  const page = await open({ moderationSettings: refuse, moderationEvents: async () => pageOf(null, '一') })
  expect(page.has('提示词拦截')).toBe(false)
  expect(page.has('查看记录')).toBe(true)
})

it('asks before a switch, and moves it only when the backend has', async () => {
  const update = vi.fn<QichuanApi['admin']['updateModerationSettings']>()
  update.mockRejectedValueOnce(offline)
  const page = await openTestPage(<AdminContentMonitorPage />, {
    prepare: state => {
      state.hardBlockCategories = ['毒品', '涉政']
    },
    replace: { admin: { updateModerationSettings: update } },
  })
  const isOn = (name: string) => (page.find(name) as HTMLInputElement).checked

  await page.click('提示词拦截')
  expect(page.find('[role=dialog]').textContent).toContain('开启后全站生效')
  await page.click('开启')
  expect(update).toHaveBeenLastCalledWith({ promptBlockEnabled: true })
  expect(page.toasts()).toEqual(['没有等到回复，可能已经生效；请先核对，再决定要不要重试'])
  expect(isOn('input[aria-label=提示词拦截]')).toBe(false)

  await page.click('硬拦「毒品」')
  expect(page.find('[role=dialog]').textContent).toContain('取消「毒品」的硬拦？')
  await page.click('取消硬拦')
  expect(update).toHaveBeenLastCalledWith({ hardBlockCategories: ['涉政'] })
  await page.click('硬拦「伪造」')
  await page.click('设为硬拦')
  expect(update).toHaveBeenLastCalledWith({ hardBlockCategories: ['毒品', '涉政', '伪造'] })
  expect(page.toasts()).toContain('「伪造」已设为硬拦，无视总开关直接拦截')
})

it('still turns the master switch while the settings cannot be read anew', async () => {
  const before: ModerationSettings = {
    promptBlockEnabled: false,
    hardBlockCategories: [],
    blockCategories: [{ category: '伪造', termCount: 3 }],
  }
  const answer = laterAnswer<ModerationSettings>()
  const update = vi.fn(() => answer.promise)
  const read = vi.fn<QichuanApi['admin']['moderationSettings']>().mockRejectedValue(offline)
  const page = await open({
    moderationSettings: read.mockResolvedValueOnce(before),
    updateModerationSettings: update,
  })
  await page.click('硬拦「伪造」')
  await page.click('设为硬拦')
  await page.click('提示词拦截')
  await page.perform(() => answer.resolve(before))
  await page.click('开启')
  expect(update).toHaveBeenLastCalledWith({ promptBlockEnabled: true })
})
