// @vitest-environment jsdom
import { describe, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { WebSearchKeyState, WebSearchQuota } from '../../../core/api/types'
import { createApiError } from '../../../core/errors'
import { laterAnswer } from '../../../testing/laterAnswer'
import { openTestPage } from '../../../testing/openTestPage'
import { AdminWebSearchPage } from './AdminWebSearchPage'
import { officialFacts, quotaBadgeText } from './searchQuota'

type Admin = QichuanApi['admin']

/**
 * Must match the id that SearchKeyForm gives its input.
 */
const BOX = '#admin-web-search-key'
const FAULT = 'API Key 需为 8–512 位且不能包含空格或换行'
/**
 * A key from the server's environment: it counts as configured, so it can be activated, but it was
 * not saved here, so it cannot be deleted.
 */
const FROM_SERVER: WebSearchKeyState = { configured: true, source: 'env', keySuffix: null, updatedAt: null }

const open = (options: Parameters<typeof openTestPage>[1] = {}) =>
  openTestPage(<AdminWebSearchPage />, options)
type Page = Awaited<ReturnType<typeof open>>
const box = (page: Page) => page.find(BOX) as HTMLInputElement
/**
 * The provider on show, which need not be the one that searches. Its textContent joins name and
 * chip without a space, hence "Tavily使用中".
 */
const pressed = (page: Page) => page.find('.qc-search-provider[aria-pressed=true]').textContent
/**
 * Places count from 1: 博查搜索, Tavily, 智谱搜索.
 */
const choose = (page: Page, place: number) => page.click(`.qc-search-provider:nth-child(${place})`)

describe('keys', () => {
  it('a new key makes its provider the active one, and leaves nothing in the box', async () => {
    const saveWebSearchConfig = vi.fn<Admin['saveWebSearchConfig']>()
    const page = await open()
    // The spy passes calls on to the page's own method, so they are recorded and still answered.
    // That method has to be picked up before the spy takes its place.
    saveWebSearchConfig.mockImplementation(page.api.admin.saveWebSearchConfig)
    page.replace({ admin: { saveWebSearchConfig } })
    expect(pressed(page)).toContain('Tavily使用中')

    await choose(page, 3)
    await page.click('显示 API Key')
    // The first key has 7 characters, one too few; the second is long enough but has a space
    // inside.
    for (const key of ['1234567', '1234 5678']) {
      await page.type(BOX, key)
      await page.click('保存并启用')
      expect(page.text()).toContain(FAULT)
    }
    // Both keys were refused before a request was made.
    expect(saveWebSearchConfig).not.toHaveBeenCalled()
    // Spaces around a key are trimmed rather than refused, and the last four characters, 5678,
    // become the suffix on show.
    await page.type(BOX, ' abcd.12345678 ')
    await page.click('保存并启用')
    expect(saveWebSearchConfig.mock.calls).toEqual([[{ provider: 'zhipu', apiKey: 'abcd.12345678' }]])
    expect(pressed(page)).toContain('智谱搜索使用中')
    expect(pressed(page)).toContain('已存 Key · 尾号 5678')
    // The key was made visible above, so the type also proves that saving hides the box again.
    expect([box(page).value, box(page).type]).toEqual(['', 'password'])
    // Spreading turns each storage into a plain object that can be serialised. Looking for the
    // first part alone also catches a key that was cut short.
    expect(JSON.stringify([{ ...localStorage }, { ...sessionStorage }])).not.toContain('abcd.1234')
  })

  it('a deleted key says whether the search goes on', async () => {
    const page = await open({
      prepare: state => {
        state.webSearchProviders.bocha = FROM_SERVER
      },
    })
    // Only keys that were saved here can go.
    await choose(page, 1)
    // The environment key offers no deletion, yet it can be enabled with nothing typed.
    expect(page.has('删除 博查搜索 的 Key')).toBe(false)
    await page.click('启用 博查搜索')
    expect(page.text()).toContain('环境变量已配置')

    await choose(page, 2)
    page.replace({
      admin: {
        // The first click on a delete button only opens the question, so this failure comes with
        // the confirming click.
        clearWebSearchConfig: async () => {
          throw createApiError({ code: 'ANY', message: '稍后再试' })
        },
      },
    })
    await page.click('删除 Tavily 的 Key')
    await page.click('删除')
    // The line under the box lies behind the question.
    expect(page.toasts()).toContain('稍后再试')
    // The question stays open after a failure, and the next click can confirm again without
    // reopening it.
    expect(page.has('[role=dialog]')).toBe(true)
    // Takes the failing method away, so the second attempt succeeds. 博查搜索 was enabled earlier,
    // which is why deleting Tavily's key leaves the current service alone.
    page.replace({ admin: {} })
    await page.click('删除')
    expect(page.toasts()).toContain('已删除 Tavily 的 Key（当前使用的服务不受影响）')
  })
})

it('whichever provider searches comes on show, also the one that did before', async () => {
  const page = await open()
  // Fetched while Tavily still searches. Returned later as the answer to the deletion, it plays a
  // server that falls back to Tavily, and the page has to move there from 博查搜索.
  const before = await page.api.admin.webSearchConfig()
  await choose(page, 1)
  await page.type(BOX, 'sk-12345678')
  await page.click('保存并启用')
  expect(pressed(page)).toContain('博查搜索使用中')
  page.replace({ admin: { clearWebSearchConfig: async () => before } })
  await page.click('删除 博查搜索 的 Key')
  await page.click('删除')
  expect(pressed(page)).toContain('Tavily使用中')
})

describe('what is left', () => {
  // A configured provider of which no count is known; each case changes just the fields it is
  // about.
  const quota = (vary: Partial<WebSearchQuota>): WebSearchQuota => ({
    provider: 'tavily',
    configured: true,
    supportsOfficial: true,
    kind: 'none',
    remaining: null,
    manual: null,
    official: null,
    officialError: null,
    ...vary,
  })

  it('is told as surely as it is known', () => {
    // An official count is stated flatly, a typed one as approximate. A failed query has its own
    // text, different from a count that is merely unknown.
    expect(quotaBadgeText(quota({ kind: 'official', remaining: 7 }))).toBe('剩余 7 次')
    expect(quotaBadgeText(quota({ kind: 'manual', remaining: 7 }))).toBe('剩余约 7 次')
    expect(quotaBadgeText(quota({ officialError: '502' }))).toBe('官方余量查询失败')
    expect(quotaBadgeText(quota({}))).toBe('剩余次数未知')
    // Zeros are real figures and stay in the text, while a null plan adds nothing to it.
    expect(officialFacts({ plan: null, limit: 0, usage: 0 })).toBe('Tavily 官方实时 · 本周期已用 0 / 0')
  })

  it('is typed in as whole numbers, and warns when little remains', async () => {
    const page = await open({
      prepare: state => {
        state.webSearchActive = 'bocha'
        state.webSearchProviders.bocha = FROM_SERVER
      },
    })
    // A sign, a fraction and a ninth digit: each breaks the rule for another reason.
    for (const count of ['-3', '1.5', '123456789']) {
      await page.type('剩余次数', count)
      await page.click('保存剩余次数')
      expect(page.text()).toContain('剩余次数要填 0–99999999 的整数')
    }
    // Going to another provider and back empties the entry, and its complaint goes with it.
    await choose(page, 2)
    await choose(page, 1)
    expect(page.text()).not.toContain('剩余次数要填')
    await page.type('剩余次数', '050')
    await page.click('保存剩余次数')
    // The message repeats the text as typed, "050", while the badge below shows the number 50.
    expect(page.toasts()).toContain('已记录 博查搜索 剩余 050 次，之后按成功调用自动递减')
    // 50 still counts as low and 51 no longer does, which fixes the limit from both sides.
    expect(page.find('.qc-search-left .is-low').textContent).toBe('剩余约 50 次')
    await page.type('剩余次数', '51')
    await page.click('更新录入')
    expect(page.has('.qc-search-left .is-low')).toBe(false)
    await page.click('清除录入')
    // This label belongs to a count that has been recorded, so its absence shows that the record
    // is gone.
    expect(page.has('更新录入')).toBe(false)
  })

  it('a failure reaches the user also when another provider is on show by then', async () => {
    const answer = laterAnswer<WebSearchQuota>()
    const page = await open({
      prepare: state => {
        state.webSearchActive = 'bocha'
        state.webSearchProviders.bocha = FROM_SERVER
      },
      replace: { admin: { saveWebSearchQuota: () => answer.promise } },
    })
    await page.type('剩余次数', '600')
    await page.click('保存剩余次数')
    // The request is still open here; it fails only after Tavily has come on show.
    await choose(page, 2)
    await page.perform(() => answer.reject(createApiError({ code: 'ANY', message: '没有记下' })))
    expect(page.toasts()).toContain('没有记下')
    // The message belongs to 博查搜索, so it must not stand in the card that now shows Tavily.
    // page.text() leaves toasts out, or this would contradict the line before.
    expect(page.text()).not.toContain('没有记下')
  })
})

it('without access there is neither key nor usage', async () => {
  const page = await open({ role: 'operator' })
  expect(page.text()).toContain('无权访问管理后台')
  // The usage card sits outside the part that waits for the keys, so the page has to leave it out
  // separately when access is refused.
  expect(page.text()).not.toContain('用量趋势')
})
