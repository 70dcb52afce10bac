// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { RoleplayOverview } from '../../../../core/api/types'
import { demoAuthResult } from '../../../../core/demo/session'
import { createApiError } from '../../../../core/errors'
import { laterAnswer } from '../../../../testing/laterAnswer'
import { openTestPage } from '../../../../testing/openTestPage'
import { frozenConversations, publishRequests } from '../../../../testing/records/roleCards'
import { AdminRoleplayPage } from '../AdminRoleplayPage'
import { roleplayKpiTiles } from './figures'

type Admin = Partial<QichuanApi['admin']>

const open = (admin: Admin = {}) =>
  openTestPage(<AdminRoleplayPage />, { address: '/admin/roleplay', replace: { admin } })

const overview = {
  characters: { published: 1, hidden: 2 },
  scripts: { published: 3, hidden: 4, ugc: 5 },
  pendingRequests: 0,
  attestedUsers: 6,
  moderation7d: { flagged: 7, blocked: 1 },
  tts: { count: 8, revenueMicrounits: 0 },
} as RoleplayOverview

it.each([
  [0, '¥0'],
  [1_234_567, '¥1.23'],
  [1_500_000, '¥1.5'],
  [10_000_000, '¥10'],
])('a revenue of %i reads %s', (revenueMicrounits, text) => {
  const tiles = roleplayKpiTiles({ ...overview, tts: { count: 1, revenueMicrounits } })
  expect(tiles[5]?.value).toBe(text)
})

it('a backend without a fuse has nothing frozen', () => {
  const tiles = roleplayKpiTiles(overview)
  expect(tiles.at(-1)).toMatchObject({ value: '0', sub: '冻结会话 · 24h 下架 0', highlight: false })
  expect(tiles.filter(({ highlight }) => highlight).map(({ label }) => label)).toEqual(['7 天命中'])
})

it('a gate turns only when asked twice, and alone', async () => {
  const update = vi.fn<QichuanApi['admin']['updateRoleplaySettings']>()
  const page = await open({ updateRoleplaySettings: update })
  await page.until('模块总闸')
  const settings = await page.api.admin.roleplaySettings()
  update.mockResolvedValue(settings)
  const master = () => page.find('.qc-gate')

  await page.perform(() => master().click())
  expect(page.find('[role=dialog]').textContent).toContain('翻键实时生效，可随时再翻回来。')
  expect(update).not.toHaveBeenCalled()
  await page.click('关闸')
  expect(update.mock.calls).toEqual([[{ enabled: false }]])

  page.replace({
    admin: {
      updateRoleplaySettings: update,
      roleplayOverview: async () => ({ ...overview, settings: { ...settings, enabled: false } }),
    },
  })
  await page.click('内容库')
  await page.click('运营台')
  await page.perform(() => master().click())
  expect(page.find('[role=dialog]').textContent).toContain('请确认备案与合规安排已到位')
  expect(page.find('开闸').className).toContain('danger')
})

it('conversations are let go side by side', async () => {
  const answers = [laterAnswer<void>(), laterAnswer<void>()]
  const unfreeze = vi.fn((id: string) => answers[Number(id.at(-1))]?.promise ?? Promise.resolve())
  const page = await open({
    roleplayFrozenConversations: async () => frozenConversations(3),
    unfreezeRoleplayConversation: unfreeze,
  })
  await page.until('（卡已删）')
  await page.click('解冻')
  await page.perform(() => page.element.querySelectorAll<HTMLElement>('.qc-row-acts button')[1]?.click())
  expect(unfreeze.mock.calls).toEqual([['conversation-0'], ['conversation-1']])
  page.replace({ admin: { roleplayFrozenConversations: async () => frozenConversations(3).slice(2) } })
  await page.perform(() => answers[0]?.resolve())
  expect(page.toasts()).toEqual(['已解冻'])
  expect(page.element.querySelectorAll('tbody tr')).toHaveLength(1)
})

it('a list that could not be read is not taken for an empty one', async () => {
  const fuse = { frozenConversations: 2, frozen24h: 2, cardsHidden24h: 0 }
  const roleplayFrozenConversations = vi.fn(async () => frozenConversations(0))
  roleplayFrozenConversations.mockRejectedValue(createApiError({ code: 'BUSY', message: '忙', status: 503 }))
  const page = await open()
  const settings = await page.api.admin.roleplaySettings()
  page.replace({
    admin: { roleplayFrozenConversations, roleplayOverview: async () => ({ ...overview, settings, fuse }) },
  })
  await page.click('配置')
  await page.click('运营台')
  await page.until('忙')
  roleplayFrozenConversations.mockResolvedValue(frozenConversations(1))
  await page.click('重试')
  await page.until('解冻')
})

it('the open tab, pressed again, keeps what was typed in it', async () => {
  const page = await open({ roleplayPublishRequests: async () => publishRequests(1) })
  await page.click('复核台')
  await page.type('textarea', '结尾太短')
  await page.click('复核台')
  expect(page.find('textarea')).toMatchObject({ value: '结尾太短' })
})

it('what was being written opens again after a sign-in that ran out', async () => {
  const page = await open({ roleplayPublishRequests: async () => publishRequests(2) })
  const signInAgain = async () => {
    await page.perform(() => page.session.clear())
    await page.perform(() => page.session.save(demoAuthResult))
  }
  const story = '雾'.repeat(50_000)
  await page.click('内容库')
  await page.click('剧本')
  await page.click('新建剧本')
  await page.type('剧本正文（≤5 万字）', story)
  await signInAgain()
  expect(page.find('剧本正文（≤5 万字）')).toMatchObject({ value: story })
  await page.click('关闭')
  await page.click('放弃')

  await page.click('世界书')
  await page.click('添加条目')
  await page.type('条目名', '灯塔')
  await signInAgain()
  expect(page.find('条目名')).toMatchObject({ value: '灯塔' })
  await page.click('取消')
  await page.click('关闭')

  await page.click('复核台')
  await page.click('跳过这条')
  await page.type('textarea', '结尾太短')
  await signInAgain()
  expect(page.find('textarea')).toMatchObject({ value: '结尾太短' })
  expect(page.text()).toContain('第 2 / 2 条')
})

it('a refusal, be it by its status alone, takes the place of the page', async () => {
  const page = await open({
    roleplayOverview: async () => {
      throw createApiError({ code: 'ADMIN_ONLY', message: '仅管理员可用', status: 403 })
    },
  })
  expect(page.text()).toContain('仅管理员可用')
  expect(page.has('[role=tab]')).toBe(false)
})
