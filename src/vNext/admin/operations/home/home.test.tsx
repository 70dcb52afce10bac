// @vitest-environment jsdom
import { describe, expect, it, vi } from 'vitest'
import type { AdminOverview, OpsAlert } from '../../../core/api/types'
import { createApiError } from '../../../core/errors'
import { openTestPage } from '../../../testing/openTestPage'
import { laterAnswer } from '../../../testing/openTestPart'
import { adminModel } from '../../../testing/records/models'
import { AdminHomePage } from './AdminHomePage'
import { homeAlerts } from './homeAlerts'
import { keyFigures } from './keyFigures'
import type { AdminHome } from './loadAdminHome'

const QUIET: AdminOverview = {
  activeUsers24h: 1284,
  requests24h: 18_630,
  spentMicrounits24h: 2_165_404_000,
  upstreamCostMicrounits24h: null,
  errorRate24h: 0.0099,
  unhealthyChannels: 0,
  singleRouteModels: [],
}

const homeOf = (overview: Partial<AdminOverview>, home: Partial<AdminHome> = {}): AdminHome => ({
  ...{ models: [], batches: [], opsAlerts: [], areAlertsUnknown: false, isAdmin: true },
  overview: { ...QUIET, ...overview },
  ...home,
})

const figures = (home: AdminHome) =>
  keyFigures(home).map(({ label, value, isDanger }) => `${label} ${value}${isDanger ? '!' : ''}`)
const findings = (home: AdminHome) =>
  homeAlerts(home).map(alert => (alert.kind === 'finding' ? alert.text : alert.kind))

describe('key figures', () => {
  it('leave out what the backend does not know', () => {
    expect(figures(homeOf({ cashInflowMicrounits24h: null, rechargeMicrounits24h: null }))).toEqual([
      '活跃用户 1,284',
      '模型请求数 18,630',
      '用户消费 ¥2,165.40',
      '上游成本 未接入',
      '错误率 1.0%',
      '运营警报 0',
    ])
    expect(figures(homeOf({ rechargeMicrounits24h: 4_120_000_000 }))).toContain('今日收入 ¥4,120.00')
  })

  it('take an unread list of alerts neither for none nor, with operators, for any', () => {
    expect(figures(homeOf({}, { areAlertsUnknown: true }))).toContain('运营警报 —')
    expect(figures(homeOf({}, { isAdmin: false })).join()).not.toContain('运营警报')
  })

  it('hurt from an error rate of 5 % on', () => {
    expect(figures(homeOf({ errorRate24h: 0.0499 }))).toContain('错误率 5.0%')
    expect(figures(homeOf({ errorRate24h: 0.05 }))).toContain('错误率 5.0%!')
  })
})

describe('alerts', () => {
  const routeless = { singleRouteModels: ['glm', 'gone'] }
  const glm = adminModel({ id: 'glm', displayName: 'GLM', provider: '智谱', status: 'maintenance' })

  it.each([
    ['nothing to report', homeOf({}), []],
    ['alerts that could not be read', homeOf({}, { areAlertsUnknown: true }), ['unknown']],
    [
      'models with one route',
      homeOf(routeless, { models: [glm] }),
      ['2 款在售模型路由不足 2 条（单路由或已无路由）：GLM、gone'],
    ],
    ['suppliers known to be enough', homeOf({ ...routeless, singleSupplierModels: [] }), []],
    [
      'a failing model, and errors',
      homeOf({ errorRate24h: 0.01, unhealthyChannels: 2 }, { models: [{ ...glm, status: 'offline' }] }),
      ['2 个渠道健康检查未通过，相关模型可能降级', 'GLM（智谱）当前状态：已下线', '近 24 小时错误率 1.0%'],
    ],
  ])('%s', (_, home, expected) => expect(findings(home)).toEqual(expected))
})

const opsAlert = (id: string): OpsAlert => ({
  ...{ id, code: 'X', message: `警报 ${id}`, hits: 4, status: 'open' },
  ...{
    firstSeenAt: '',
    lastSeenAt: '',
    resolvedAt: null,
    resolvedByUserId: null,
    createdAt: '',
    updatedAt: '',
  },
})

it('lets one alert be dealt with at a time, until the page has been read again', async () => {
  const answer = laterAnswer<OpsAlert>()
  const reread = laterAnswer<{ items: OpsAlert[] }>()
  const opsAlerts = vi
    .fn()
    .mockResolvedValueOnce({
      items: [opsAlert('a'), opsAlert('b'), { ...opsAlert('c'), status: 'resolved' }],
    })
    .mockReturnValueOnce(reread.promise)
  const resolveOpsAlert = vi.fn(() => answer.promise)
  const page = await openTestPage(<AdminHomePage />, { replace: { admin: { opsAlerts, resolveOpsAlert } } })
  await page.until('警报 a')
  expect(page.text()).not.toContain('警报 c')
  const isFree = () =>
    [...page.element.querySelectorAll<HTMLButtonElement>('.is-action')].some(button => !button.disabled)

  await page.click('标记已处理')
  expect(resolveOpsAlert).toHaveBeenCalledExactlyOnceWith('a')
  expect(page.has('处理中…')).toBe(true)
  expect(isFree()).toBe(false)
  await page.perform(() => answer.resolve(opsAlert('a')))
  expect(isFree()).toBe(false)
  await page.perform(() => reread.resolve({ items: [opsAlert('b')] }))
  await page.until(() => !page.text().includes('警报 a'))
  expect(isFree()).toBe(true)
})

it('shows what has happened while nobody looked', async () => {
  const overview = vi.fn(async () => QUIET)
  const page = await openTestPage(<AdminHomePage />, { replace: { admin: { overview } } })
  await page.until('1,284')
  overview.mockResolvedValue({ ...QUIET, activeUsers24h: 7 })
  await page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  expect(page.text()).toContain('活跃用户7')
})

it('shows the figures without the alerts when those cannot be read', async () => {
  const opsAlerts = async () => Promise.reject(createApiError({ code: 'INTERNAL_ERROR', message: '坏了' }))
  const page = await openTestPage(<AdminHomePage />, { replace: { admin: { opsAlerts } } })
  await page.until('运营警报 · 暂无可靠统计')
  expect(page.text()).not.toContain('暂无异常')
})

it('reads the overview alone for operators, and offers them their pages', async () => {
  const others = {
    models: vi.fn(),
    rechargeCodeBatches: vi.fn(),
    opsAlerts: vi.fn(),
    moderationSummary: vi.fn(),
  }
  const page = await openTestPage(<AdminHomePage />, { role: 'operator', replace: { admin: others } })
  await page.until('管理入口')
  const links = [...page.element.querySelectorAll('.qc-entries a')].map(link => link.textContent)
  expect(links).toEqual(['用户与余额', '使用明细', '模型监控', '反馈', '账单流水', '异常请求'])
  for (const read of Object.values(others)) expect(read).not.toHaveBeenCalled()
})

it('opens what lies behind a figure, and opens it again after "back"', async () => {
  const page = await openTestPage(<AdminHomePage />)
  await page.until('活跃用户')
  await page.click('.qc-kpi-btn')
  await page.until('内测用户 03 · 已停用')
  await page.show(null)
  await page.show(<AdminHomePage />)
  await page.until('近 24 小时活跃用户')
})
