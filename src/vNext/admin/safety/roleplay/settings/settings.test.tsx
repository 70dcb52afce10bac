// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { RoleplaySettings } from '../../../../core/api/types'
import { createApiError } from '../../../../core/errors'
import { openTestPage } from '../../../../testing/openTestPage'
import { adminModel } from '../../../../testing/records/models'
import { RoleplayConfigBoard } from './RoleplayConfigBoard'
import { fusePatch, isStandardAllowed, ttsCostFloorInfo, whitelistPatch } from './settingsForms'

const PRICE = '售价（元/千字）'

async function open(settings: Partial<RoleplaySettings> = {}, admin: Partial<QichuanApi['admin']> = {}) {
  const page = await openTestPage(<RoleplayConfigBoard />, {
    replace: { admin },
    prepare: ({ roleplay }) => void Object.assign(roleplay.settings, settings),
  })
  const save = vi.fn<QichuanApi['admin']['updateRoleplaySettings']>(page.api.admin.updateRoleplaySettings)
  page.replace({ admin: { updateRoleplaySettings: save } })
  await page.until('熔断开关')
  await page.until('默认对话模型')
  const submit = (section: number) =>
    page.perform(() => page.element.querySelectorAll<HTMLElement>('button[type=submit]')[section]?.click())
  return { page, save, submit }
}

it('a price below the floor is saved only when confirmed', async () => {
  const { page, save, submit } = await open()
  await page.type(PRICE, '0.5000001')
  await submit(0)
  expect(page.toasts()).toEqual(['「售价（元/千字）」只能填非负数字，最多 6 位小数'])
  expect(save).not.toHaveBeenCalled()

  await page.type(PRICE, ' 0.05 ')
  await submit(0)
  await page.until('售价低于保护价，仍要保存？')
  // Another failure leaves the question where it is.
  save.mockRejectedValueOnce(createApiError({ code: 'BUSY', message: '忙', status: 503 }))
  await page.click('仍要保存')
  await page.until(() => page.toasts().includes('忙'))
  await page.click('仍要保存')
  await page.until(() => page.toasts().includes('已保存，实时生效'))
  const confirmed = { ttsPricePerKcharMicrounits: 50_000, allowBelowCost: true }
  expect(save.mock.calls).toEqual([[{ ttsPricePerKcharMicrounits: 50_000 }], [confirmed], [confirmed]])
})

it('each section sends its own fields, and the stored settings fill all of them again', async () => {
  const { page, save, submit } = await open()
  await page.type(PRICE, '7')
  await page.click('.qc-rp-models input')
  await page.type('.qc-rp-blurbs input', ' 稳 ')
  await submit(1)
  const { allowedModels } = await page.api.admin.roleplaySettings()
  const [model = ''] = allowedModels
  expect(save.mock.calls).toEqual([
    [{ allowedModels: [model], defaultModel: null, modelBlurbs: { [model]: '稳' } }],
  ])
  expect(page.find(PRICE)).toMatchObject({ value: '0.3' })

  await page.click('熔断开关')
  expect(save.mock.lastCall).toEqual([{ fuseEnabled: false }])
  expect(page.toasts()).toContain('已关闭')
})

it('a model that is not offered now is told from one that is gone, and either can be taken off the list', async () => {
  const models = async () => [adminModel({ id: 'kimi', displayName: 'Kimi', status: 'maintenance' })]
  const { page, save, submit } = await open({ allowedModels: ['gone', 'kimi'] }, { models })
  expect(page.has('Kimi维护中kimi')).toBe(true)
  await page.click('已下线gone')
  await submit(1)
  expect(save.mock.lastCall?.[0]).toMatchObject({ allowedModels: ['kimi'] })
})

it.each([
  ['3', '20', { fuseStrikeThreshold: 3, fuseCardThreshold: 20 }],
  [' 10 ', '1', { fuseStrikeThreshold: 10, fuseCardThreshold: 1 }],
  ['3.5', '3', null],
  ['0', '3', null],
  ['11', '3', null],
  ['3', '21', null],
  ['3', '', null],
])('%j strikes and %j conversations are sent as %j', (strikes, cards, patch) => {
  expect(fusePatch({ strikes, cards })).toEqual(patch)
})

it('the list keeps its order and models that are not offered now; only with a list must the default be on it', () => {
  const form = { allowed: ['gone', 'b', 'a'], standard: 'c', blurbs: { c: 'x', a: ' y ' } }
  expect(whitelistPatch(form)).toEqual({
    allowedModels: ['gone', 'b', 'a'],
    defaultModel: 'c',
    modelBlurbs: { gone: '', b: '', a: 'y' },
  })
  expect(isStandardAllowed(form)).toBe(false)
  expect(isStandardAllowed({ ...form, allowed: [] })).toBe(true)
})

it.each([
  [undefined, 5, 'unknown'],
  [0, 5, 'unknown'],
  [5, null, 'cost-only'],
  [5, 7, 'cost-floor'],
])('a cost of %j with a floor of %j is %s', (cost, floor, kind) => {
  const settings = { ttsCostPerKcharMicrounits: cost ?? null, ttsPriceFloorMicrounits: floor }
  expect(ttsCostFloorInfo(settings).kind).toBe(kind)
})
