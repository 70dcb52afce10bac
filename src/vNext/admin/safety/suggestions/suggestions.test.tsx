// @vitest-environment jsdom
import { describe, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { Suggestion, SuggestionAutogenRun } from '../../../core/api/types'
import { createApiError, createNetworkError } from '../../../core/errors'
import { laterAnswer } from '../../../testing/laterAnswer'
import { openTestPage } from '../../../testing/openTestPage'
import { suggestion } from '../../../testing/records/presets'
import { AdminSuggestionsPage } from './AdminSuggestionsPage'
import { NEW_SUGGESTION, type SuggestionForm, suggestionFault, suggestionInput } from './suggestionForm'

type Admin = QichuanApi['admin']

const open = (admin: Partial<Admin> = {}) =>
  openTestPage(<AdminSuggestionsPage />, { address: '/admin/suggestions', replace: { admin } })

const isDisabled = (button: HTMLElement) => (button as HTMLButtonElement).disabled
const refused = () => createApiError({ code: 'SERVER_ERROR', message: '服务暂时不可用', status: 500 })

describe('a chip is sent only when it can be shown', () => {
  const at = (value: string, isIncomplete = false) => ({ value, isIncomplete })
  const now = new Date('2027-05-01T12:00').getTime()
  it.each<[string | null, Partial<SuggestionForm>]>([
    [null, {}],
    ['按钮文案不能为空', { text: '  ' }],
    ['文生图/视频类必须填写预填提示词', { category: 'video', prompt: ' ' }],
    [
      '生效窗口的结束时间必须晚于开始时间',
      { startsAt: at('2027-06-01T08:00'), endsAt: at('2027-06-01T08:00') },
    ],
    ['生效窗口的结束时间已经过去，请选择将来的时间', { endsAt: at('2027-05-01T12:00') }],
    [null, { startsAt: at('2027-04-01T08:00'), endsAt: at('2027-05-01T12:01') }],
    ['生效时间还没填完整', { endsAt: at('', true) }],
  ])('%s', (fault, change) => {
    expect(suggestionFault({ ...NEW_SUGGESTION, text: '看花', ...change }, now)).toBe(fault)
  })

  it('nothing is sent for what was left empty', () => {
    const form = { ...NEW_SUGGESTION, text: ' 看花 ', prompt: ' ', startsAt: at('2027-06-01T08:00') }
    expect(suggestionInput(form)).toEqual({
      text: '看花',
      category: 'chat',
      startsAt: new Date(2027, 5, 1, 8).toISOString(),
    })
  })
})

it('a chip whose answer was lost keeps its key until something changes', async () => {
  const createSuggestion = vi.fn<Admin['createSuggestion']>().mockRejectedValue(createNetworkError())
  const suggestions = vi.fn(async () => [suggestion()])
  const page = await open({ createSuggestion, suggestions })
  await page.type('按钮文案', '看花')
  await page.click('上架推荐语')
  // It may be in the pool all the same.
  expect(suggestions).toHaveBeenCalledTimes(2)
  await page.click('上架推荐语')
  await page.type('生效开始（选填）', '2099-01-01T08:00')
  // It was: the answer of the first time comes again, before the pool has been read anew.
  createSuggestion.mockResolvedValue(suggestion())
  suggestions.mockReturnValue(laterAnswer<Suggestion[]>().promise)
  await page.click('上架推荐语')
  expect(document.querySelectorAll('tbody tr')).toHaveLength(1)
  const [first, again, later] = createSuggestion.mock.calls
  expect(again).toEqual(first)
  expect(later?.[1]).not.toBe(first?.[1])
  expect(page.toasts()).toEqual(['已保存，2099/1/1 08:00:00 起进入推荐池'])
  expect(page.find('生效开始（选填）')).toMatchObject({ value: '' })
})

it('what is typed while a chip is on its way stays for the next one', async () => {
  const answer = laterAnswer<ReturnType<typeof suggestion>>()
  const page = await open({ createSuggestion: () => answer.promise })
  await page.click('视频')
  await page.type('按钮文案', '看花')
  await page.type('预填提示词（该类别必填）', '  ')
  expect(isDisabled(page.find('上架推荐语'))).toBe(true)
  await page.type('预填提示词（该类别必填）', '春天的山谷')
  await page.click('上架推荐语')
  await page.type('按钮文案', '听雨')
  await page.perform(() => answer.resolve(suggestion({ id: 'new', text: '看花' })))
  expect(page.find('按钮文案')).toMatchObject({ value: '听雨' })
  expect(page.find('预填提示词（该类别必填）')).toMatchObject({ value: '' })
})

it('the generator is switched under one key until the backend has answered', async () => {
  const turn = vi.fn<Admin['setSuggestionAutogenEnabled']>().mockRejectedValueOnce(createNetworkError())
  turn.mockRejectedValueOnce(refused())
  turn.mockImplementation(async enabled => ({ enabled }))
  const reread = laterAnswer<Awaited<ReturnType<Admin['suggestionAutogenStatus']>>>()
  const status = { enabled: true, lastSuccessDay: null, lastAttemptAt: null, autoActiveCount: 3 }
  const page = await open({
    setSuggestionAutogenEnabled: turn,
    suggestionAutogenStatus: vi.fn().mockResolvedValueOnce(status).mockReturnValue(reread.promise),
  })
  for (let press = 0; press < 3; press += 1) await page.click('自动生成推荐语')
  const keys = turn.mock.calls.map(([, key]) => key)
  expect(keys[1]).toBe(keys[0])
  expect(keys[2]).not.toBe(keys[0])
  expect(page.toasts()).toContain('自动生成已关闭')

  // The old state is still shown: a press would mean the opposite of what it says.
  await page.click('自动生成推荐语')
  expect(turn).toHaveBeenCalledTimes(3)
  await page.perform(() => reread.resolve({ ...status, enabled: false }))
  await page.click('自动生成推荐语')
  expect(turn.mock.lastCall?.[0]).toBe(true)
})

it('a run shows what it did, and nothing while another one goes on', async () => {
  const run = vi.fn<Admin['runSuggestionAutogen']>()
  const suggestions = vi.fn(async () => [suggestion()])
  const page = await open({ runSuggestionAutogen: run, suggestions })
  run.mockResolvedValueOnce({ status: 'ran', inserted: 2, filtered: 1, retired: 0 })
  await page.click('立即生成一批')
  expect(page.text()).toContain('新增 2 · 过滤 1 · 下架 0')
  expect(suggestions).toHaveBeenCalledTimes(2)
  run.mockResolvedValueOnce({ status: 'already_running' } satisfies SuggestionAutogenRun)
  await page.click('立即生成一批')
  expect(page.toasts()).toEqual(['已有一轮生成在跑，稍后刷新查看结果'])
  expect(page.text()).not.toContain('新增 2')
  expect(suggestions).toHaveBeenCalledTimes(2)
})

it('a chip that could not be retired is asked about again', async () => {
  const chip = suggestion({ text: '看花' })
  const retireSuggestion = vi.fn<Admin['retireSuggestion']>().mockRejectedValueOnce(refused())
  retireSuggestion.mockResolvedValue({ ...chip, status: 'retired' })
  const page = await open({ retireSuggestion, suggestions: async () => [chip] })
  await page.click('下架')
  await page.click('下架')
  expect(page.find('[role=dialog]').textContent).toContain('「看花」下架后用户端立即不再下发')
  await page.click('下架')
  expect(page.toasts()).toEqual(['服务暂时不可用', '已下架，用户端不再下发这条'])
  await page.until(() => !page.has('[role=dialog]'))
})

it('who may not see the pool gets neither form nor generator', async () => {
  const page = await open({
    suggestions: async () => {
      throw createApiError({ code: 'FORBIDDEN', message: '仅限管理员', status: 403 })
    },
  })
  expect(page.text()).toContain('仅限管理员')
  expect([page.has('按钮文案'), page.has('立即生成一批')]).toEqual([false, false])
})
