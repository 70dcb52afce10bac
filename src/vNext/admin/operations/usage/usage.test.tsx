// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { AdminUsageQuery, AdminUsageRecord, Page } from '../../../core/api/types'
import { navigateTo } from '../../../shell/kit/routing/route'
import { openTestPage } from '../../../testing/openTestPage'
import { adminUsageRecord, billingAudit } from '../../../testing/records/usage'
import { AdminUsagePage } from './AdminUsagePage'
import { auditEvidence, purchaseLines } from './purchaseAudit'

const usageOf = (items: AdminUsageRecord[]) =>
  vi.fn(async (_?: AdminUsageQuery): Promise<Page<AdminUsageRecord>> => ({ items, nextCursor: null }))

/** The filters of the latest request. */
const asked = (usage: ReturnType<typeof usageOf>) =>
  Object.fromEntries(
    Object.entries(usage.mock.lastCall?.[0] ?? {}).filter(([, value]) => value !== undefined),
  )

const search = '搜索用户'

it('begins with the user of the address, until another search or address lets go of them', async () => {
  const usage = usageOf([adminUsageRecord()])
  const page = await openTestPage(<AdminUsagePage />, {
    address: '/admin/usage?userId=u-1&userLabel=lin@example.com&user=ignored',
    replace: { admin: { usage } },
  })
  await page.until('当前仅查看用户：lin@example.com')
  expect(asked(usage)).toEqual({ userId: 'u-1' })

  // What was typed and taken back is no search: it would drop the further pages.
  const { length } = usage.mock.calls
  await page.type(search, '林')
  await page.click('清空')
  expect(usage).toHaveBeenCalledTimes(length)

  await page.type(search, ' 林 ')
  await page.press('Enter', { isComposing: true })
  expect(asked(usage)).toEqual({ userId: 'u-1' })
  await page.press('Enter')
  expect(asked(usage)).toEqual({ query: '林' })
  expect(page.text()).not.toContain('当前仅查看')

  await page.perform(() => navigateTo('/admin/usage', { user: 'zhou@example.com' }))
  expect(asked(usage)).toEqual({ query: 'zhou@example.com' })
  expect(page.find(search)).toHaveProperty('value', 'zhou@example.com')

  await page.perform(() => navigateTo('/admin/usage', { userId: 'u-2' }))
  await page.until('当前仅查看用户：u-2')
  await page.click('查看全部用户')
  expect(asked(usage)).toEqual({})
})

it('is as it was left when one comes back', async () => {
  const usage = usageOf([adminUsageRecord({ billingAudit: billingAudit() })])
  const page = await openTestPage(<AdminUsagePage />, {
    address: '/admin/usage?userId=u-1',
    replace: { admin: { usage } },
  })
  await page.until('采购实付未知 · 查看证据（3项提醒）')
  await page.type('按状态筛选', 'failed')
  await page.click('查看全部用户')
  await page.click('.qc-audit-toggle')
  await page.show(null)
  await page.show(<AdminUsagePage />)
  expect(asked(usage)).toEqual({ status: 'failed' })
  await page.until('供应商实际扣费尚未核实')
})

it('shows codes that it does not know as they are, and to operators no purchase', async () => {
  const record = adminUsageRecord({ status: 'refunded', costMicrounits: 0, billingAudit: billingAudit() })
  const replace = { admin: { usage: usageOf([record, adminUsageRecord({ billingAudit: null }, 1)]) } }
  const page = await openTestPage(<AdminUsagePage />, { replace })
  await page.until('历史采购证据未记录')
  expect(page.text()).toContain('refunded')
  expect(page.element.querySelectorAll('th')).toHaveLength(11)
  await page.click('.qc-audit-toggle')
  expect(page.text()).toContain('A_CODE_OF_TOMORROW')
  await page.close()

  const operators = await openTestPage(<AdminUsagePage />, { role: 'operator', replace })
  await operators.until('refunded')
  expect(operators.element.querySelectorAll('th')).toHaveLength(10)
  expect(operators.text()).not.toContain('采购实付')
})

it('tells what is known of a purchase, and what is not', () => {
  expect(purchaseLines(billingAudit({ upstream: { requestId: null, supplierGroup: 'vip' } }))).toEqual([
    '交付部分采购估算：¥0.61；不是全部尝试的总费用',
    '用量来源：仅部分上报',
    '供应商：未知 · 渠道：未知 · 网关计费组：未知',
    '供应商计费组：vip',
    '上游模型：未知',
    '上游请求编号：缺失（供关联日志，仍需与供应商账单核对）',
    '缓存写入：5min 2,048 / 1h 未知 tokens',
  ])
  const { usage } = billingAudit()
  expect(JSON.parse(auditEvidence(billingAudit({ upstream: { requestId: null } })))).toEqual({
    usage: usage.raw,
  })
})
