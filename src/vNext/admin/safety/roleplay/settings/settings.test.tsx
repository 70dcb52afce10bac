// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { RoleplaySettings } from '../../../../core/api/types'
import { demoAuthResult } from '../../../../core/demo/session'
import { createApiError } from '../../../../core/errors'
import { mergeChanges } from '../../../../shell/kit/data/mergeChanges'
import { openTestPage } from '../../../../testing/openTestPage'
import { adminModel } from '../../../../testing/records/models'
import { RoleplayConfigBoard } from './RoleplayConfigBoard'
import { checkFuse, ttsCostFloorInfo } from './settingsForms'
import { checkWhitelist, whitelistFields, whitelistForm } from './whitelistForm'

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

it('a yes to a low price is none to another that a colleague has saved meanwhile', async () => {
  const { page, save, submit } = await open()
  await page.type(PRICE, '0.05')
  await submit(0)
  await page.api.admin.updateRoleplaySettings({ ttsPricePerKcharMicrounits: 60_000, allowBelowCost: true })
  save.mockClear()
  await page.click('仍要保存')
  await page.until('¥0.06')
  await page.click('现在的¥0.06')
  await page.click('保存')
  expect(save.mock.calls).toEqual([[{ ttsPricePerKcharMicrounits: 60_000 }]])
})

it('each section sends what was changed in it, and leaves alone what is typed in the others', async () => {
  const { page, save, submit } = await open()
  await page.type(PRICE, '7')
  await page.click('.qc-rp-models input')
  await page.type('.qc-rp-blurbs input', ' 稳 ')
  await submit(1)
  const { allowedModels } = await page.api.admin.roleplaySettings()
  const [model = ''] = allowedModels
  expect(save.mock.calls).toEqual([[{ allowedModels: [model], modelBlurbs: { [model]: '稳' } }]])
  expect(page.find(PRICE)).toMatchObject({ value: '7' })

  await page.click('熔断开关')
  expect(save.mock.lastCall).toEqual([{ fuseEnabled: false }])
  expect(page.toasts()).toContain('已关闭')
  expect(page.find(PRICE)).toMatchObject({ value: '7' })
})

it('what was typed goes with a page that is left, and stays through a sign-in that ran out', async () => {
  const { page } = await open()
  await page.type(PRICE, '7')
  await page.show(null)
  await page.show(<RoleplayConfigBoard />)
  expect(page.find(PRICE)).toMatchObject({ value: '0.3' })
  await page.type(PRICE, '7')
  await page.perform(() => page.session.clear())
  await page.perform(() => page.session.save(demoAuthResult))
  expect(page.find(PRICE)).toMatchObject({ value: '7' })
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
  ['3.5', '3', undefined],
  ['0', '3', undefined],
  ['11', '3', undefined],
  ['3', '21', undefined],
  ['3', '', undefined],
])('%j strikes and %j conversations are sent as %j', (strikes, cards, input) => {
  expect(checkFuse({ strikes, cards }).input).toEqual(input)
})

it('the list keeps its order and models that are not offered now; only with a list must the default be on it', () => {
  const form = { allowed: ['gone', 'b', 'a'], standard: '', 'blurb of a': ' y ', 'blurb of c': 'x' }
  expect(checkWhitelist(form).input).toEqual({
    allowedModels: ['gone', 'b', 'a'],
    defaultModel: null,
    modelBlurbs: { gone: '', b: '', a: 'y' },
  })
  expect(checkWhitelist({ ...form, standard: 'c' }).fault).toBe('默认模型必须在白名单内')
  expect(checkWhitelist({ ...form, standard: 'c', allowed: [] }).fault).toBeUndefined()
})

/** An empty list allows every model. */
it.each([
  ['a b', 'a b c', 'b', 'b c'],
  ['a b', 'a', 'b', 'ask'],
  ['a b', '', 'a b c', 'ask'],
  ['a b', 'a', '', 'ask'],
  ['', 'a', 'b', 'ask'],
  ['', 'a b', 'b', 'ask'],
  ['', 'a b', 'b a', 'a b'],
  ['', 'a', '', 'a'],
  ['a', '', 'a', ''],
])('allowed were [%s], here [%s], by a colleague [%s]: [%s]', (before, mine, theirs, expected) => {
  const formOf = (list: string) => ({ allowed: list.split(' ').filter(id => id !== ''), standard: '' })
  const { merged, conflicts } = mergeChanges(
    whitelistFields([]),
    formOf(before),
    formOf(mine),
    formOf(theirs),
  )
  expect(conflicts.length > 0 ? 'ask' : merged.allowed.join(' ')).toBe(expected)
})

it('what two people write about two models stands side by side', () => {
  const models = [adminModel({ id: 'a' }), adminModel({ id: 'b' })]
  const formOf = (modelBlurbs: Record<string, string>) =>
    whitelistForm({ allowedModels: ['a', 'b'], defaultModel: null, modelBlurbs }, models)
  const { merged } = mergeChanges(
    whitelistFields(models),
    formOf({}),
    formOf({ a: '稳' }),
    formOf({ b: '快' }),
  )
  expect(checkWhitelist(merged).input?.modelBlurbs).toEqual({ a: '稳', b: '快' })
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
