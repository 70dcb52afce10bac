// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { CacheWriteBilling, Page, UsageQuery, UsageRecord } from '../../core/api/types'
import { createApiError } from '../../core/errors'
import { navigateTo } from '../../shell/kit/routing/route'
import { openTestPage } from '../../testing/openTestPage'
import { laterAnswer, openTestPart } from '../../testing/openTestPart'
import { model } from '../../testing/records/models'
import { usageRecord } from '../../testing/records/usage'
import { CacheWriteBillingDetails } from '../CacheWriteBillingDetails'
import { UsagePage } from './UsagePage'
import { usageTokenText } from './usageTexts'

const pageOf = (items: UsageRecord[], nextCursor: string | null = null): Page<UsageRecord> => ({
  items,
  nextCursor,
})
const names = (page: { element: HTMLElement }) =>
  [...page.element.querySelectorAll('.qc-usage-name b')].map(name => name.textContent)

it('shows a deleted key as chosen, and everything once it is let go', async () => {
  const list = vi.fn(async (_: UsageQuery = {}) => pageOf([usageRecord()]))
  const page = await openTestPage(<UsagePage />, {
    address: '/usage?apiKeyId=gone',
    replace: { usage: { list } },
  })
  expect(list).toHaveBeenLastCalledWith(expect.objectContaining({ apiKeyId: 'gone' }))
  expect(page.find('指定密钥 ×').getAttribute('aria-pressed')).toBe('true')
  await page.click('指定密钥 ×')
  expect(page.has('指定密钥 ×')).toBe(false)
  expect(list.mock.lastCall?.[0]?.apiKeyId).toBeUndefined()

  await page.perform(() => navigateTo('/usage', { apiKeyId: 'other' }))
  expect(list).toHaveBeenLastCalledWith(expect.objectContaining({ apiKeyId: 'other' }))
})

it('keeps the chip of a model that only records know, and drops a late page of another filter', async () => {
  const late = laterAnswer<Page<UsageRecord>>()
  const old = usageRecord({ model: 'old-model', modelDisplayName: '旧模型' })
  const list = async ({ cursor, model }: UsageQuery = {}) => {
    if (cursor) return late.promise
    return model
      ? pageOf([usageRecord({ requestId: 'a', modelDisplayName: '只有它' })])
      : pageOf([old], 'next')
  }
  const page = await openTestPage(<UsagePage />, { replace: { usage: { list } } })
  await page.until(() => page.has('旧模型'))
  await page.click('加载更多')
  await page.click('GPT-5.6 Turbo')
  await page.until('只有它')
  late.resolve(pageOf([usageRecord({ requestId: 'late', modelDisplayName: '迟到' })]))
  await page.perform(() => {})
  expect(names(page)).toEqual(['只有它'])
  expect(page.has('旧模型')).toBe(true)
})

it('is renewed for who looks at it again, but never takes a long list away', async () => {
  const newest = usageRecord({ requestId: 'a', modelDisplayName: '昨天' })
  const older = laterAnswer<Page<UsageRecord>>()
  const list = async ({ cursor }: UsageQuery = {}) => (cursor ? older.promise : pageOf([newest], 'next'))
  const page = await openTestPage(<UsagePage />, { replace: { usage: { list } } })
  const comeBack = () => page.perform(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.until(() => names(page).includes('昨天'))
  newest.modelDisplayName = '今天'
  await comeBack()
  await page.until(() => names(page).includes('今天'))
  await page.click('加载更多')
  await comeBack()
  older.resolve(pageOf([usageRecord({ requestId: 'b', modelDisplayName: '更早' })]))
  await page.until(() => names(page).includes('更早'))
  await comeBack()
  expect(names(page)).toEqual(['今天', '更早'])
})

it('tells what was charged, by whom, and how far a key went over its limit', async () => {
  const free = { costMicrounits: 0, inputTokens: 0, outputTokens: 0 }
  const items = [
    usageRecord({ ...free, requestId: 'a', status: 'failed' }),
    usageRecord({ ...free, requestId: 'b', status: 'succeeded' }),
    usageRecord({ requestId: 'c', user: { id: 'someone', name: '林舟', memberNo: '00042' } }),
    usageRecord({ requestId: 'd', status: 'refunded', keyLimitOverrunMicrounits: 80_000 }),
  ]
  const page = await openTestPage(<UsagePage />, { replace: { usage: { list: async () => pageOf(items) } } })
  await page.until('超出密钥限额 ¥0.08（发起时仅剩 ¥0.00')
  const entries = [...page.element.querySelectorAll('.qc-usage')].map(entry => entry.textContent)
  expect(entries[0]).toContain('失败未扣费未记录 Token 用量')
  expect(entries[1]).toContain('¥0.00')
  expect(entries[2]).toContain('林舟 · 编号 00042')
  expect(entries[3]).toContain('已退款¥1.20')
})

it('shows model ids when no names can be had, and no keys to choose from, and asks for the names again', async () => {
  const fail = async () => Promise.reject(createApiError({ code: 'INTERNAL_ERROR', message: '坏了' }))
  const record = usageRecord({ model: 'gpt-5.6-turbo', modelDisplayName: '' })
  const page = await openTestPage(<UsagePage />, {
    replace: {
      usage: { list: async () => pageOf([record]) },
      models: { groups: fail, list: fail },
      apiKeys: { list: fail },
    },
  })
  await page.until('模型名称暂时取不到')
  expect(page.has('全部来源')).toBe(false)
  expect(names(page)).toEqual(['gpt-5.6-turbo'])
  const items = [model({ id: 'gpt-5.6-turbo', displayName: 'GPT-5.6 Turbo' })]
  const defaultModelIds = { chat: null, image: null, video: null, roleplay: null }
  page.replace({ models: { list: async () => ({ items, defaultModelId: null, defaultModelIds }) } })
  await page.click('重试')
  await page.until(() => names(page)[0] === 'GPT-5.6 Turbo')
})

const tokens = { inputTokens: 0, outputTokens: 0, cachedInputTokens: 0 }

it('leaves out only the counts that say nothing', () => {
  expect(usageTokenText({ ...tokens, cachedInputTokens: 1200 })).toBe('0 输入 / 0 输出 / 缓存 1,200 tokens')
  expect(usageTokenText({ ...tokens, cacheWriteTokens: 9 })).toBe('0 输入 / 0 输出 / 缓存写入 9 tokens')
  expect(usageTokenText(tokens)).toBe('未记录 Token 用量')
})

const billing: CacheWriteBilling = {
  explicit1h: false,
  billedDefaultTokens: 36_000,
  billed1hTokens: 0,
  defaultPricePerMillionMicrounits: 5_500_000,
  oneHourPricePerMillionMicrounits: null,
  unclassifiedTokens: 0,
}

it.each([
  [{ cacheWriteTokens: 0 }, []],
  [
    { cacheWriteTokens: 512 },
    ['报告的写入时长：5分钟 未知 / 1小时 未知 tokens', '历史缓存计费档未记录，不推定为5分钟或1小时'],
  ],
  [
    { cacheWrite5mTokens: 36_000, cacheWrite1hTokens: 0, cacheWriteBilling: billing },
    ['报告的写入时长：5分钟 36,000 / 1小时 0 tokens', '本次选择：默认缓存档'].concat(
      '默认档计费 36,000 tokens · ¥5.50 / 百万',
    ),
  ],
  [
    {
      cacheWriteBilling: {
        ...{ ...billing, explicit1h: true, billedDefaultTokens: 0, unclassifiedTokens: 7 },
        warning: 'DURATION_UNKNOWN' as const,
      },
    },
    [
      '报告的写入时长：5分钟 未知 / 1小时 未知 tokens',
      '本次选择：1小时缓存',
      '默认档计费 0 tokens · ¥5.50 / 百万',
      '1小时档计费 0 tokens · 未知',
      '未说明时长：7 tokens',
      '缓存写入时长未完整记录，请以本条计费档为准',
    ],
  ],
])('explains the cache writes of %j', async (usage, lines) => {
  const { element } = await openTestPart(<CacheWriteBillingDetails usage={usage} />)
  expect([...element.querySelectorAll('li')].map(line => line.textContent)).toEqual(lines)
})
