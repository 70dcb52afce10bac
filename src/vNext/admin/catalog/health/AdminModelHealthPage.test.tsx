// @vitest-environment jsdom
import { afterEach, describe, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import { createApiError } from '../../../core/errors'
import { laterAnswer } from '../../../testing/laterAnswer'
import { openTestPage } from '../../../testing/openTestPage'
import { AdminModelHealthPage } from './AdminModelHealthPage'
import { statusChangeText } from './healthTexts'
import { HEALTH_VIEW_KEY } from './healthView'

type Admin = QichuanApi['admin']

afterEach(() => vi.useRealTimers())

it('asks for the chosen window, and again while somebody can see the page', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
  const page = await openTestPage(<AdminModelHealthPage />)
  const report = await page.api.admin.modelHealth(60)
  const modelHealth = vi.fn<Admin['modelHealth']>(async () => report)
  page.replace({ admin: { modelHealth } })
  await page.click('24 小时')
  expect(modelHealth.mock.calls).toEqual([[1440]])

  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  await page.perform(() => vi.advanceTimersByTime(30_000))
  expect(modelHealth).toHaveBeenCalledTimes(1)
  hidden.mockReturnValue(false)
  await page.perform(() => vi.advanceTimersByTime(30_000))
  expect(modelHealth).toHaveBeenCalledTimes(2)

  // A slow answer is waited for, but not for ever; whoever presses does not wait at all.
  modelHealth.mockReturnValue(laterAnswer<typeof report>().promise)
  const callsAfter = async (act: () => Promise<void>) => {
    await act()
    return modelHealth.mock.calls.length
  }
  const pass = () => page.perform(() => vi.advanceTimersByTime(30_000))
  expect([await callsAfter(pass), await callsAfter(pass), await callsAfter(pass)]).toEqual([3, 3, 4])
  expect(await callsAfter(() => page.click('刷新'))).toBe(5)
  expect(page.text()).toContain('更新中…')
  expect(page.text()).toContain('克劳德旗舰')

  // Figures of the last window stay, but do not pass for those of the next.
  expect(page.has('[aria-busy]')).toBe(false)
  await page.click('15 分钟')
  expect(page.has('[aria-busy]')).toBe(true)
  hidden.mockRestore()
})

it('whoever comes back to the page is not told that old figures are new', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
  const page = await openTestPage(<AdminModelHealthPage />)
  expect(page.text()).toContain('更新于 刚刚')
  vi.setSystemTime(Date.now() + 2 * 3_600_000)
  await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  expect(page.text()).toContain('更新于 2 小时前')
})

describe('a probe', () => {
  it('runs once per model, after a question, and keeps what it found', async () => {
    const answer = laterAnswer<Awaited<ReturnType<Admin['probeModelHealth']>>>()
    const probeModelHealth = vi.fn<Admin['probeModelHealth']>(() => answer.promise)
    const page = await openTestPage(<AdminModelHealthPage />, { replace: { admin: { probeModelHealth } } })
    await page.click('拨测')
    expect(probeModelHealth).not.toHaveBeenCalled()
    await page.click('button.qc-btn-primary')
    expect(probeModelHealth.mock.calls).toEqual([['m-bad']])
    expect(page.find('tbody .qc-row-acts button').getAttribute('disabled')).not.toBeNull()

    await page.perform(() =>
      answer.resolve({ modelId: 'm-bad', upstreamModel: '', skippedDisabled: 0, items: [] }),
    )
    await page.click('15 分钟')
    expect(page.toasts()).toEqual(['网关上没有该模型的归属渠道'])
    expect(page.find('[aria-label=拨测结果]').textContent).toContain('网关上没有该模型的归属渠道')
    expect(page.text()).not.toContain('条停用渠道')
  })

  it('that fails says so under its model', async () => {
    const page = await openTestPage(<AdminModelHealthPage />)
    page.replace({
      admin: {
        probeModelHealth: async () => {
          throw createApiError({ code: 'ANY', message: '网关没有回应' })
        },
      },
    })
    await page.click('卡片')
    expect(localStorage.getItem(HEALTH_VIEW_KEY)).toBe('card')
    await page.click('拨测')
    await page.click('button.qc-btn-primary')
    expect(page.find('article [role=alert]').textContent).toBe('网关没有回应')
  })
})

it('the automatic check shows in the channels, and its interval as the backend has stored it', async () => {
  const page = await openTestPage(<AdminModelHealthPage />)
  await page.click('开启自动检查')
  await page.type('自动检查间隔', '30')
  await page.until('每 30 分钟只读检查渠道配置')
  expect(page.text()).toContain('自动配置检查：开')
  expect(page.find('tbody tr:nth-child(2) [title^=自动配置检查]').textContent).toContain('主渠道甲 · ')
  await page.click('关闭')
  expect(page.text()).toContain('自动配置检查：关')
})

it('the automatic check is not turned on again by whoever only chooses its interval', async () => {
  const page = await openTestPage(<AdminModelHealthPage />)
  await page.click('开启自动检查')
  await page.api.admin.setModelHealthAutoProbe({ enabled: false, intervalMinutes: 10 })
  await page.type('自动检查间隔', '30')
  await page.until('自动配置检查：关')
  const { autoProbe } = await page.api.admin.modelHealth(60)
  expect(autoProbe).toMatchObject({ enabled: false, intervalMinutes: 30 })
})

it('operators look and change nothing', async () => {
  const models = vi.fn<Admin['models']>()
  const page = await openTestPage(<AdminModelHealthPage />, {
    role: 'operator',
    replace: { admin: { models } },
  })
  expect(page.text()).toContain('DeepSeek V4 Pro')
  expect(page.has('拨测')).toBe(false)
  expect(page.has('开启自动检查')).toBe(false)
  expect(models).not.toHaveBeenCalled()
})

it('who changed the status of a model, when and why', () => {
  const at = new Date(Date.now() - 2 * 3_600_000).toISOString()
  const change = { action: '', at, source: 'model-watch', note: '连红', from: null, to: null }
  expect(statusChangeText(change)).toBe('哨兵自动 · 2 小时前 · 连红')
  expect(statusChangeText({ ...change, source: 'admin', note: null })).toBe('人工 · 2 小时前')
})
