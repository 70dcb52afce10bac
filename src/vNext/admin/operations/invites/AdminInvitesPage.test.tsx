// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import { createApiError } from '../../../core/errors'
import { openTestPage } from '../../../testing/openTestPage'
import { invite } from '../../../testing/records/people'
import { AdminInvitesPage } from './AdminInvitesPage'

type Admin = Partial<QichuanApi['admin']>

const open = (admin: Admin = {}) => openTestPage(<AdminInvitesPage />, { replace: { admin } })
const refusal = createApiError({ code: 'CONFLICT', message: '另有一枚生效中的码', status: 409 })

it('shows a new public code once, and the list with it', async () => {
  const page = await open()
  await page.click('新建大众邀请码')
  await page.type('标签（用途备注）', '八月内测批')
  await page.type('自定义码（可选，如活动口令；留空自动生成）', 'AUGUST-2026')
  await page.click('全选')
  await page.click('创建')
  expect((page.find('邀请码') as HTMLInputElement).value).toBe('AUGUST-2026')
  await page.click('我已保存，关闭')
  expect(page.find('tbody tr').textContent).toContain('八月内测批大众')
  expect(page.text()).not.toContain('AUGUST-2026')
})

it('keeps a changed code as the backend answered it, and the question open after a refusal', async () => {
  const code = invite({ label: '甲' })
  const setDisabled = vi.fn<QichuanApi['admin']['setInviteDisabled']>(async () => ({
    ...code,
    disabledAt: code.createdAt,
  }))
  const page = await open({
    invites: async () => ({ items: [code], nextCursor: null }),
    setInviteDisabled: setDisabled,
  })
  await page.click('停用')
  await page.click('停用')
  expect(page.find('tbody tr').textContent).toContain('已停用')

  setDisabled.mockRejectedValueOnce(refusal)
  await page.click('恢复')
  await page.click('恢复')
  expect(setDisabled.mock.calls).toEqual([
    [code.id, true],
    [code.id, false],
  ])
  expect(page.toasts()).toContain('另有一枚生效中的码')
  expect(page.find('[role=dialog]').textContent).toContain('恢复这枚邀请码？')
})

it('saves the campaign anew each time, and repeats only what failed', async () => {
  const save = vi.fn<QichuanApi['admin']['updateReferralConfig']>()
  const page = await open({ updateReferralConfig: save })
  const config = await page.api.admin.referralConfig()
  save.mockRejectedValueOnce(refusal).mockResolvedValue({ ...config, perIpDailyCap: 7 })

  await page.type('受邀注册赠金（元）', '2.5')
  expect(page.find('[aria-label=邀请文案预览]').textContent).toContain('2.5 元')
  await page.type('同一 IP 24 小时发放上限', '5')
  expect(page.text()).toContain('第 4 个真实新用户')
  await page.click('保存配置')
  await page.click('保存配置')
  expect(page.text()).toContain('第 8 个真实新用户')
  expect((page.find('同一 IP 24 小时发放上限') as HTMLInputElement).value).toBe('7')
  await page.click('保存配置')
  const [failed, repeated, next] = save.mock.calls.map(([, key]) => key)
  expect(repeated).toBe(failed)
  expect(next).not.toBe(repeated)
})

it('saves nothing that makes no sense together with what a colleague has changed meanwhile', async () => {
  const page = await open()
  const { admin } = page.api
  const config = await admin.referralConfig()
  await page.type('返利封顶（元，0=关闭返利）', '10')
  const theirs = { ...config, inviterRebateMinMicrounits: 15_000_000, perIpDailyCap: 30 }
  await admin.updateReferralConfig(theirs, 'colleague')
  await page.click('保存配置')
  expect(page.text()).toContain('返利保底不能高于封顶')
  expect(page.find('返利保底（元）')).toMatchObject({ value: '15' })
  await page.type('返利封顶（元，0=关闭返利）', '18')
  await page.click('保存配置')
  expect(await admin.referralConfig()).toMatchObject({
    ...{ inviterRebateMinMicrounits: 15_000_000, inviterRebateMaxMicrounits: 18_000_000 },
    perIpDailyCap: 30,
  })
})

it('shows a refusal instead of the page, and still offers to create', async () => {
  const refused = async () => {
    throw createApiError({ code: 'FORBIDDEN', message: '仅管理员可用', status: 403 })
  }
  const page = await open({ invites: refused, referralConfig: refused })
  expect(page.text()).toContain('仅管理员可用')
  expect(page.text()).not.toContain('邀请活动')
  expect(page.has('新建大众邀请码')).toBe(true)
})
