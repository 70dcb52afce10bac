// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { MemoryList } from '../../core/api/types'
import { demoUser } from '../../core/demo/session'
import { createApiError, createNetworkError } from '../../core/errors'
import { setTeenMode } from '../../core/flags/teenMode'
import { laterAnswer, openTestPart, type TestPage } from '../../testing/openTestPart'
import { memory } from '../../testing/records/inbox'
import { MemoryPage } from './MemoryPage'

const LIST: MemoryList = {
  enabled: true,
  auto: true,
  items: ['甲', '乙'].map(content => memory({ id: content, content })),
  max: 100,
  contentMax: 120,
}

const open = (memories: Partial<QichuanApi['memories']> = {}) =>
  openTestPart(<MemoryPage />, { memories: { list: async () => LIST, ...memories } })

const isDisabled = (control: HTMLElement) => (control as HTMLInputElement).disabled

it('never brings back what was deleted, however late an older answer comes', async () => {
  const older = laterAnswer<MemoryList>()
  const newer = laterAnswer<MemoryList>()
  const list = vi
    .fn<QichuanApi['memories']['list']>()
    .mockResolvedValueOnce(LIST)
    .mockReturnValueOnce(older.promise)
    .mockReturnValueOnce(newer.promise)
  const page = await open({
    list,
    remove: async () => {},
    setSettings: async () => ({ enabled: true, auto: false }),
  })
  await page.click('自动整理')
  await page.click('删除')
  await page.click('删除')
  expect(page.text()).not.toContain('甲')
  await page.perform(() => older.resolve(LIST))
  expect(page.text()).not.toContain('甲')
  await page.perform(() => newer.resolve({ ...LIST, items: LIST.items.slice(1), max: 50 }))
  expect(page.text()).toContain('已记 1/50 条')
})

it.each(['清空', '删除'])('asks no more about what is gone without an answer (%s)', async name => {
  const unanswered = () => Promise.reject(createNetworkError())
  const page = await open({ clear: unanswered, remove: unanswered })
  await page.click(name)
  page.replace({ memories: { list: async () => ({ ...LIST, items: [] }) } })
  await page.click(name)
  expect(page.text()).toContain('还没有记忆')
  await page.until(() => !page.has('[role=dialog]'))
  expect(page.toasts()).toEqual([expect.stringContaining('可能已经生效')])
})

it('lets go of words that were saved without an answer', async () => {
  const saved = { ...LIST, items: [memory({ id: '甲', content: '丙' })] }
  const page: TestPage = await open({
    update: async () => {
      page.replace({ memories: { list: async () => saved } })
      throw createNetworkError()
    },
  })
  await page.click('编辑')
  await page.type('textarea', '丙')
  await page.click('保存')
  expect(page.text()).toContain('可能已经生效')
  await page.press('Escape')
  expect(page.has('放弃')).toBe(false)
})

it('lets nothing be switched on in teen mode', async () => {
  setTeenMode(demoUser.id, true)
  const setSettings = vi.fn(async () => ({ enabled: false, auto: false }))
  const page = await open({ list: async () => ({ ...LIST, auto: false }), setSettings })
  expect([isDisabled(page.find('让栖川记住我')), isDisabled(page.find('自动整理'))]).toEqual([false, true])
  await page.click('让栖川记住我')
  expect(setSettings).toHaveBeenCalledWith({ enabled: false })
  expect(page.toasts()).toEqual(['已关闭：聊天不再带入记忆，也不再自动整理'])
})

it('edits an item in a sheet that keeps the text when it cannot be saved', async () => {
  const update = vi
    .fn<QichuanApi['memories']['update']>()
    .mockRejectedValueOnce(createApiError({ code: 'INVALID_MEMORY', message: '太长了' }))
    .mockResolvedValueOnce(memory({ id: '甲', content: '丙' }))
  const page = await open({ update })
  const written = () => (page.find('textarea') as HTMLTextAreaElement).value
  await page.click('编辑')
  await page.type('textarea', '不要了')
  await page.click('取消')
  await page.until(() => !page.has('textarea'))
  await page.click('编辑')
  expect(written()).toBe('甲')
  await page.type('textarea', ' 丙 ')
  await page.click('保存')
  await page.until('太长了')
  await page.click('保存')
  expect(update).toHaveBeenLastCalledWith('甲', '丙')
  await page.until(() => !page.has('textarea'))
})

it.each([
  [createApiError({ code: 'NOT_FOUND', message: 'gone', status: 404 }), '当前版本还没有记忆功能'],
  [createApiError({ code: 'SERVER_ERROR', message: 'broken', status: 500 }), '加载失败'],
])('tells a backend without memories from a broken one', async (error, text) => {
  const page = await open({ list: () => Promise.reject(error) })
  expect(page.text()).toContain(text)
})

it('hides everything from a user whose sign-in has ended', async () => {
  const ended = createApiError({ code: 'SESSION_EXPIRED', message: 'ended', status: 401 })
  const list = vi.fn().mockResolvedValueOnce(LIST).mockRejectedValueOnce(ended)
  const page = await open({ list, clear: async () => ({ deleted: 2 }) })
  await page.click('清空')
  await page.click('清空')
  expect(page.text()).toContain('加载失败')
  expect(page.text()).not.toContain('已记')
})
