// @vitest-environment jsdom
import { describe, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminModelGroup } from '../../../core/api/types'
import { createApiError } from '../../../core/errors'
import { openTestPart } from '../../../testing/openTestPart'
import { adminModel, modelGroup } from '../../../testing/records/models'
import { AdminModelGroupsPage } from './AdminModelGroupsPage'
import { groupFault, groupFormOf, groupInputOf } from './groupForm'

type Admin = QichuanApi['admin']

const MODELS = ['a', 'b', 'c'].map(id => adminModel({ id, displayName: id }))
const STANDARD = modelGroup({ id: 'standard', name: '标准', isDefault: true, models: [] })
const PREMIUM = modelGroup({
  id: 'premium',
  name: '尊享',
  isDefault: false,
  multiplierMicros: 1_500_000,
  models: MODELS.slice(0, 2),
})
const ARCHIVED = modelGroup({ id: 'old', name: '旧组', isDefault: false, archivedAt: '2026-07-01T00:00:00Z' })
const MULTIPLIER = '倍率（倍数）'
const failure = (code: string, status?: number) => createApiError({ code, message: `${code}!`, status })

/** The page over groups that others may change. */
async function openGroups(...groups: AdminModelGroup[]) {
  const stored = new Map(groups.map(group => [group.id, group]))
  const saveModelGroup = vi.fn<Admin['saveModelGroup']>(async (id, { models: _, ...body }) => {
    const saved = { ...(stored.get(id) ?? PREMIUM), ...body, id }
    stored.set(id, saved)
    return saved
  })
  const models = vi.fn<Admin['models']>(async () => MODELS)
  const restoreModelGroup = vi.fn<Admin['restoreModelGroup']>()
  const setDefaultModelGroup = vi.fn<Admin['setDefaultModelGroup']>()
  const page = await openTestPart(<AdminModelGroupsPage />, {
    admin: {
      feedbackUnreadCount: async () => ({ count: 0 }),
      models,
      modelGroups: async withArchived =>
        [...stored.values()].filter(({ archivedAt }) => withArchived || !archivedAt),
      saveModelGroup,
      restoreModelGroup,
      setDefaultModelGroup,
    },
  })
  return { ...page, stored, models, saveModelGroup, restoreModelGroup, setDefaultModelGroup }
}

describe('the form', () => {
  const FORM = { ...groupFormOf(PREMIUM), id: ' vip ', description: ' ' }
  const input = (form: Partial<typeof FORM>, group: AdminModelGroup | null = null) =>
    groupInputOf({ ...FORM, ...form }, group)

  const NO_MULTIPLIER = '倍率需为大于 0 的数（如 2 或 1.5，最多 6 位小数）'
  const SORT_ORDER = '排序需为整数（数字小的靠前）'
  it.each<[Partial<typeof FORM>, string | null]>([
    [{ name: ' ' }, '分组 ID 与名称为必填'],
    [{ id: 'v　ip' }, '分组 ID 需为 1–64 个字符且不含空白字符'],
    [{ id: 'v'.repeat(65) }, '分组 ID 需为 1–64 个字符且不含空白字符'],
    [{ id: 'premium' }, '该分组 ID 已存在；要改它请从列表「编辑」进入，要新建请换一个 ID'],
    [{ multiplier: '0' }, NO_MULTIPLIER],
    [{ multiplier: '0.0000001' }, NO_MULTIPLIER],
    [{ multiplier: '1e2' }, NO_MULTIPLIER],
    [{ sortOrder: '' }, SORT_ORDER],
    [{ sortOrder: '1.5' }, SORT_ORDER],
    [{ sortOrder: '+3' }, SORT_ORDER],
    [{}, null],
  ])('%j: %s', (form, fault) => {
    expect(groupFault({ ...FORM, ...form }, { group: null, existingIds: ['premium'] })).toBe(fault)
  })

  it('becomes the whole group; only for a stored one an empty description says something', () => {
    expect(input({ multiplier: '0.000001', sortOrder: ' -3 ', members: ['b', 'a'] })).toEqual({
      ...{ name: '尊享', multiplierMicros: 1, visible: true, sortOrder: -3, models: ['b', 'a'] },
    })
    expect(input({ visible: false }, STANDARD)).toMatchObject({ description: '', visible: true })
  })
})

describe('saving', () => {
  it('asks before prices fall below cost, and sends the answer under a key of its own', async () => {
    const { click, type, until, has, saveModelGroup, toasts } = await openGroups(PREMIUM)
    saveModelGroup.mockRejectedValueOnce(failure('PRICE_BELOW_COST', 409))
    await click('编辑')
    await type(MULTIPLIER, '0.5')
    await click('保存')
    await until('PRICE_BELOW_COST!')
    await click('确认按当前价格保存')
    await until(() => toasts().includes('分组已保存'))
    const [refused, confirmed] = saveModelGroup.mock.calls
    expect(refused?.[1]).toEqual({ multiplierMicros: 500_000 })
    expect(confirmed?.[1]).toEqual({ ...refused?.[1], allowBelowCost: true })
    expect(confirmed?.[2]).not.toBe(refused?.[2])
    expect(has('[role=dialog]:not(.is-closing)')).toBe(false)
  })

  it('keeps those first that were ticked first, and forgets a refusal with the next change', async () => {
    const { click, until, has, saveModelGroup } = await openGroups(STANDARD)
    await click('编辑')
    await click('cc')
    await click('全选')
    saveModelGroup.mockRejectedValueOnce(failure('PRICE_BELOW_FLOOR', 409))
    await click('保存')
    await until('PRICE_BELOW_FLOOR!')
    expect(saveModelGroup.mock.calls[0]?.[1].models).toEqual(['c', 'a', 'b'])
    await click('清空')
    expect(has('确认按当前价格保存')).toBe(false)
  })

  it('merges the members by what was added and removed', async () => {
    const { click, until, stored, saveModelGroup } = await openGroups(PREMIUM)
    await click('编辑')
    await click('aa')
    stored.set('premium', { ...PREMIUM, models: MODELS })
    await click('保存')
    await until(() => saveModelGroup.mock.calls.length === 1)
    expect(saveModelGroup.mock.calls[0]?.[1]).toEqual({ models: ['b', 'c'] })
  })

  it('leaves out who was ticked and then deleted, also after a reload, and says so', async () => {
    const { click, until, show, models, saveModelGroup, toasts } = await openGroups(PREMIUM)
    await click('编辑')
    await click('aa')
    await click('cc')
    models.mockResolvedValue(MODELS.slice(0, 2))
    await show(null)
    await show(<AdminModelGroupsPage />)
    await until('已选 1 个')
    await click('保存')
    await until(() => saveModelGroup.mock.calls.length === 1)
    expect(saveModelGroup.mock.calls[0]?.[1]).toEqual({ models: ['b'] })
    await until(() => toasts().includes('分组已保存，但不含已不在货架上的 c'))
  })

  it('offers the models as they are called now, not as the page has found them', async () => {
    const { click, until, models } = await openGroups(PREMIUM)
    models.mockResolvedValue([...MODELS, adminModel({ id: 'd', displayName: 'renamed' })])
    await click('编辑')
    await until('renamed')
    // Without a line, those found last.
    models.mockRejectedValue(failure('UNAVAILABLE', 503))
    await click('取消')
    await click('编辑')
    await until('renamed')
  })

  it('a new group replaces none made meanwhile, but its own lost answer is no obstacle', async () => {
    const { click, type, until, show, stored, saveModelGroup, toasts } = await openGroups(STANDARD)
    await click('新建分组')
    await type('分组 ID', 'premium')
    await type('名称', '尊享')
    await type(MULTIPLIER, '2')
    stored.set('premium', PREMIUM)
    await click('保存')
    await until('该分组 ID 已存在')
    stored.delete('premium')
    saveModelGroup.mockImplementationOnce(async (id, { models: _, ...input }) => {
      stored.set('premium', { ...PREMIUM, ...input, id, description: null, models: [] })
      throw failure('NETWORK_ERROR')
    })
    await click('保存')
    await until('可能已经生效')
    await show(null)
    await show(<AdminModelGroupsPage />)
    await click('保存')
    await until(() => toasts().includes('分组已保存'))
    expect(saveModelGroup).toHaveBeenCalledOnce()
  })
})

it('a group is restored below its cost only when that is confirmed', async () => {
  const { click, until, restoreModelGroup, toasts } = await openGroups(STANDARD, ARCHIVED)
  await click('显示已停用分组')
  restoreModelGroup.mockRejectedValueOnce(failure('PRICE_BELOW_COST', 409))
  await click('恢复')
  await until('确认低于保护价')
  await click('确认按当前价格恢复')
  await until(() => toasts().includes('分组已恢复'))
  expect(restoreModelGroup.mock.calls).toEqual([['old'], ['old', { allowBelowCost: true }]])
})

it('a new default is sent again under its key only while nobody has answered', async () => {
  const { click, setDefaultModelGroup } = await openGroups(STANDARD, PREMIUM)
  setDefaultModelGroup.mockRejectedValueOnce(failure('NETWORK_ERROR'))
  setDefaultModelGroup.mockRejectedValueOnce(failure('CONFLICT', 409))
  await click('设为默认')
  for (let attempt = 0; attempt < 3; attempt += 1) await click('设为默认')
  const [lost, refused, done] = setDefaultModelGroup.mock.calls.map(([, key]) => key)
  expect(refused).toBe(lost)
  expect(done).not.toBe(lost)
})
