/*
 * Tests the model catalogue through the mock API, on the users' side and in the console. Each test
 * opens its own API over a fresh state, calls it, and then checks the answer, the state behind it,
 * or both. A large table covers refusals, which must leave the state as it was; the tests after it
 * cover what a successful change has to carry along, such as groups, aliases, defaults, key limits
 * and supplier mappings.
 */
import { expect, test } from 'vitest'
import type { AdminModel, ModelInput } from '../../core/api/types'
import type { MockScenarioId } from '../../core/demo/scenarios'
import { createStillClock } from '../engine/clock'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'
import type { DemoState } from '../state/types'

const TURBO = 'gpt-5.6-turbo'
const GEMINI = 'gemini-pro-latest'

/**
 * The state is handed to the API and also returned, so a test can prepare or inspect what the API
 * works on. The still clock gives both the same time, which lets a test predict timestamps
 * exactly.
 */
function open(scenario: MockScenarioId = 'normal') {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  return { clock, state, api: createMockQichuanApi({ getScenario: () => scenario, clock, state }) }
}

type Api = ReturnType<typeof open>['api']
type Refusal = readonly [code: string, status: number, message: string]

/**
 * Saves under the given id with a fixed name and status; change is spread last and so can override
 * both. With an existing id the stored prices stay in force, which is how a save without any price
 * can still be refused for its price.
 */
const asSeeded = (api: Api, id: string, change: Partial<ModelInput> = {}) =>
  api.admin.saveModel(id, { displayName: 'Gemini Pro', status: 'available', ...change }, 'k')

/**
 * Returns a function that waits for the API, because the rows of the table are written before any
 * API is open.
 */
const saveGroup = (id: string, input: Parameters<Api['admin']['saveModelGroup']>[1]) => (api: Api) =>
  api.admin.saveModelGroup(id, input, 'k')

const NO_MODEL: Refusal = ['NOT_FOUND', 404, '模型不存在']
const BAD_ID: Refusal = ['INVALID_MODEL_ID', 400, '模型 ID 需为 1–64 个字符且不含空白']
const BAD_ALIAS: Refusal = ['INVALID_MODEL_ALIAS', 400, '别名需为 1-64 个字符，不含空白与 " \\ 字符']
/**
 * The limits are tested from just outside: 9,999 and 1,000,000,001 are refused here, while a later
 * test saves a group with 10,000.
 */
const BAD_MULTIPLIER: Refusal = ['INVALID_GROUP_MULTIPLIER', 400, '倍率需为大于 0 的数']

// Where an input breaks two rules, the first check speaks.
test.each<[string, (api: Api) => Promise<unknown>, Refusal]>([
  [
    'a price below its floor',
    api => asSeeded(api, GEMINI),
    ['PRICE_BELOW_FLOOR', 409, '输入售价 ¥0.9/百万 token 低于保护价 ¥1.05/百万 token（成本 ¥0.7 × 1.5）'],
  ],
  [
    'a late price below cost before an early one below its floor',
    api => asSeeded(api, GEMINI, { ttsPricePerKcharMicrounits: 100_000, ttsCostPerKcharMicrounits: 154_000 }),
    ['PRICE_BELOW_COST', 409, '配音售价 ¥0.1/千字 低于登记成本 ¥0.154/千字——每卖一千字亏 ¥0.054'],
  ],
  [
    'a price that falls below its floor only inside a group',
    api => api.admin.saveModelGroup('premium', { multiplierMicros: 999_999 }, 'k'),
    ['PRICE_BELOW_FLOOR', 409, '分组中 GPT-5.6 Turbo 的最终售价低于保护价，请明确确认后保存'],
  ],
  [
    'a broken token cost before a broken voice cost',
    api => asSeeded(api, 'new', { inputCostPerMillionMicrounits: 0.5, ttsCostPerKcharMicrounits: -1 }),
    ['INVALID_COST', 400, '成本须为 ≥0 的整数微元'],
  ],
  [
    'a broken voice cost',
    api => asSeeded(api, 'new', { ttsCostPerKcharMicrounits: -1 }),
    ['INVALID_TTS_COST', 400, '配音成本 ttsCostPerKcharMicrounits 须为 ≥0 的整数微元'],
  ],
  ['the new name of no model', api => api.admin.renameModel('none', '', 'k'), NO_MODEL],
  ['a name with a blank', api => api.admin.renameModel(TURBO, 'a b', 'k'), BAD_ID],
  ['a name of 65 characters', api => api.admin.renameModel(TURBO, 'a'.repeat(65), 'k'), BAD_ID],
  [
    'the name of another model',
    api => api.admin.renameModel(TURBO, GEMINI, 'k'),
    ['MODEL_ID_TAKEN', 409, '该模型 ID 已被其他模型占用'],
  ],
  ['an alias with a quote', api => api.admin.createModelAlias(TURBO, 'a"b', 'k'), BAD_ALIAS],
  [
    'an alias that is a model',
    api => api.admin.createModelAlias(GEMINI, ` ${TURBO} `, 'k'),
    [
      'MODEL_ALIAS_SHADOWED',
      409,
      `别名「${TURBO}」与现有模型 ID 撞名（解析时精确 ID 优先，该别名永远不会生效），请换一个名字`,
    ],
  ],
  [
    'an alias in use',
    api => api.admin.createModelAlias(GEMINI, 'gpt-5.6', 'k'),
    ['MODEL_ALIAS_TAKEN', 409, `别名「gpt-5.6」已被占用（当前指向 ${TURBO}），先删除旧别名再重建`],
  ],
  [
    'to delete an alias of another model',
    api => api.admin.deleteModelAlias(GEMINI, 'gpt-5.6'),
    ['MODEL_ALIAS_NOT_FOUND', 404, '别名不存在'],
  ],
  [
    'a text model for pictures',
    api => api.admin.setModuleDefaultModel('image', TURBO, 'k'),
    ['MODEL_KIND_MISMATCH', 400, '生图首选模型必须具备生图能力'],
  ],
  [
    'a picture model for role-play',
    api => api.admin.setModuleDefaultModel('roleplay', 'nano-banana', 'k'),
    ['MODEL_NOT_TEXT', 400, '酒馆首选模型必须具备文字对话能力'],
  ],
  [
    'a change of an archived group',
    saveGroup('earlybird', { multiplierMicros: 0 }),
    ['GROUP_ARCHIVED', 409, '该分组已停用，恢复后才能编辑'],
  ],
  [
    'a new group without a name',
    saveGroup('vip', { multiplierMicros: 0 }),
    ['INVALID_GROUP_INPUT', 400, '新建分组必须提供名称与倍率'],
  ],
  ['too small a multiplier', saveGroup('premium', { multiplierMicros: 9_999 }), BAD_MULTIPLIER],
  ['too large a multiplier', saveGroup('premium', { multiplierMicros: 1_000_000_001 }), BAD_MULTIPLIER],
  [
    'to hide the default group',
    saveGroup('standard', { visible: false, models: ['x', 'x'] }),
    ['DEFAULT_GROUP_MUST_BE_VISIBLE', 400, '默认分组必须保持可见'],
  ],
  [
    'a member named twice',
    saveGroup('premium', { models: ['x', 'x'] }),
    ['INVALID_GROUP_MEMBERS', 400, '成员列表不能包含重复模型'],
  ],
  [
    'a member that is no model',
    saveGroup('premium', { models: [GEMINI, 'x'] }),
    ['MODEL_NOT_FOUND', 400, '模型 x 不存在'],
  ],
  [
    'to archive the default group',
    api => api.admin.archiveModelGroup('standard'),
    ['GROUP_IS_DEFAULT', 400, '默认分组不能停用，请先把默认切给其他分组'],
  ],
  [
    'to archive a group in use',
    api => api.admin.archiveModelGroup('premium'),
    ['GROUP_IN_USE', 409, '分组仍被 1 个用户、1 枚邀请码绑定为权限，请先解除绑定'],
  ],
  [
    'an archived default group',
    api => api.admin.setDefaultModelGroup('earlybird', 'k'),
    ['GROUP_NOT_FOUND', 404, '分组不存在或已停用'],
  ],
])('refuses %s and changes nothing', async (_name, call, [code, status, message]) => {
  // Several rows break two rules to fix the order of the checks. The archived group and the
  // nameless new group both send a multiplier of 0, yet neither is refused for it, and hiding the
  // default group is refused before its doubled member is noticed. In the first row the floor is
  // the cost times 1.5: 0.7 × 1.5 = 1.05, above the price of 0.9. A multiplier of 999,999, one
  // millionth under the full price, is already enough to fall below the floor.
  const { api, state } = open()
  // A deep copy is needed: with a mere reference, a change made in place would show on both sides
  // and the comparison below would pass regardless.
  const before = structuredClone(state)
  // The whole refusal is compared, so a changed text fails the test as much as a changed code.
  await expect(call(api)).rejects.toEqual({ code, status, message, retryable: false })
  expect(state).toEqual(before)
})

test('users see the open groups with their prices, and the shelf even where there is no data', async () => {
  const { api, state } = open()
  const { defaultGroupId, items } = await api.models.groups()
  // The default's id is put before the list, which is why standard appears twice. The archived
  // earlybird group is absent.
  expect([defaultGroupId, ...items.map(({ id }) => id)]).toEqual(['standard', 'standard', 'premium'])
  // Index 1 is premium, by the order checked above; its prices are those after the group's
  // multiplier.
  expect(items[1]?.models.find(({ id }) => id === TURBO)).toMatchObject({
    inputPricePerMillionMicrounits: 3_000_000,
    outputPricePerMillionMicrounits: 24_000_000,
    cachedInputPricePerMillionMicrounits: 300_000,
  })

  // The groups have an empty answer of their own for this scenario, but the model list has none
  // and stays full.
  const empty = open('empty').api
  expect(await empty.models.groups()).toEqual({ defaultGroupId: '', restricted: false, items: [] })
  // This state belongs to the first API, not the empty one; the comparison holds because two fresh
  // states list the same models.
  expect(await empty.models.list()).toMatchObject({ items: state.models, defaultModelId: TURBO })
})

test('a saved model keeps what was not sent, and its change of status is told', async () => {
  const { api, state, clock } = open()
  // Without the const assertion the status would widen to string and no longer fit the input type.
  const price = { imagePriceMicrounits: 400_000, status: 'maintenance' } as const
  // Null and an empty string differ here: the null description leaves the old text in place, while
  // the empty vendor clears the vendor to null. The price is sent as imagePriceMicrounits but
  // comes back as imagePricePerImageMicrounits.
  const saved = await asSeeded(api, 'nano-banana', { ...price, description: null, vendor: '' })
  expect(saved).toMatchObject({
    displayName: 'Gemini Pro',
    description: '一句话生成画面，按次计费',
    vendor: null,
    imagePricePerImageMicrounits: 400_000,
    imageRefSupported: true,
    upstreamModel: 'nano-banana',
    groups: ['standard'],
    lastStatusChange: { at: new Date(clock.now()).toISOString(), from: 'available', to: 'maintenance' },
  } satisfies Partial<Omit<AdminModel, 'lastStatusChange'>> & { lastStatusChange: object })
  // The answer of the save has to equal the entry in the list, so the two cannot drift apart.
  expect(await api.admin.models()).toContainEqual(saved)

  // An unknown id creates a model, and what was not sent is filled in: prices of 0, the id as
  // upstream name, no groups. There was no earlier status, so no change of status is recorded.
  expect(
    await api.admin.saveModel('o3-mini', { displayName: 'o3', status: 'available' }, 'k2'),
  ).toMatchObject({
    vendor: 'GPT',
    provider: 'configured',
    capabilities: ['text'],
    contextWindow: 128_000,
    inputPricePerMillionMicrounits: 0,
    upstreamModel: 'o3-mini',
    groups: [],
    lastStatusChange: null,
  })
  // A new model goes to the end of the shelf, whose order other answers follow.
  expect(state.models.at(-1)?.id).toBe('o3-mini')
})

test('a model below its floor can be taken off the shelf, and saved once that is confirmed', async () => {
  const { api } = open()
  // The same stored price is refused in the table above when the status is available; going
  // offline passes without confirmation.
  expect(await asSeeded(api, GEMINI, { status: 'offline' })).toMatchObject({ status: 'offline' })
  // The confirmation lifts the price check for this one save, so the model returns to the shelf at
  // its old price.
  const confirmed = { displayName: 'Gemini Pro', status: 'available', allowBelowCost: true } as const
  expect(await api.admin.saveModel(GEMINI, confirmed, 'k2')).toMatchObject({ status: 'available' })
})

/** Gives the first developer keys these limits. */
function limitKeys(state: DemoState, ...limits: string[][]) {
  // Keys without a given limit get an empty list, which stands for no limit at all.
  state.apiKeys = state.apiKeys.map((apiKey, index) => ({ ...apiKey, allowedModels: limits[index] ?? [] }))
}

test('everything that offers or prefers a model follows its new name', async () => {
  const { api, state } = open()
  // Chat already prefers this model, so after this step the rename has two defaults to move.
  await api.admin.setModuleDefaultModel('roleplay', TURBO, 'k')
  // Keeps a reference that is read again after the rename, so the rename has to update this
  // settings object itself; a replaced object would leave the old names visible here.
  const { settings } = state.roleplay
  settings.allowedModels = [TURBO]
  settings.modelBlurbs = { [TURBO]: '稳' }
  limitKeys(state, [TURBO])

  // The new name is sent with blanks around it and must be stored trimmed, everywhere it is used.
  const renamed = await api.admin.renameModel(TURBO, ' turbo ', 'k')
  expect(renamed).toMatchObject({ id: 'turbo', groups: ['standard', 'premium'], isDefault: true })
  expect((await api.models.list()).defaultModelIds).toMatchObject({ chat: 'turbo', roleplay: 'turbo' })
  expect(await api.admin.modelAliases('turbo')).toMatchObject([{ alias: 'gpt-5.6' }])
  expect(settings).toMatchObject({ allowedModels: ['turbo'], modelBlurbs: { turbo: '稳' } })
  expect(state.apiKeys[0]?.allowedModels).toEqual(['turbo'])
  // Searching the serialized text finds the old name under any model field, however deeply it is
  // nested in conversations or usage.
  expect(JSON.stringify([state.conversations, state.usage])).not.toContain(`"model":"${TURBO}"`)
  expect(state.supplierModelMappings.filter(mapping => mapping.canonicalModelId === 'turbo')).toHaveLength(3)
})

test('a deleted model leaves groups, defaults and mappings, but opens no limit', async () => {
  const { api, state } = open()
  await api.admin.setModuleDefaultModel('image', 'nano-banana', 'k')
  // The two keys cover both cases: one is limited to the doomed model alone, the other has a
  // second model left. The first must keep its dead entry, since an empty list would open it to
  // every model; the second can simply drop it.
  limitKeys(state, ['nano-banana'], ['nano-banana', GEMINI])
  await api.admin.deleteModel('nano-banana')
  await api.admin.deleteModel(TURBO)

  // Chat loses its default with the second deletion and pictures with the first; no other model
  // moves up in their place.
  expect(await api.admin.defaultModels()).toEqual({ chat: null, image: null, video: null, roleplay: null })
  expect(state.modelGroups.flatMap(({ modelIds }) => modelIds)).not.toContain(TURBO)
  // The alias gpt-5.6 pointed to the deleted text model and goes with it, while an alias of
  // another model stays.
  expect(state.modelAliases.map(({ alias }) => alias)).toEqual(['claude-sonnet'])
  // The mappings are unlinked by setting their model to null.
  expect(state.supplierModelMappings.every(mapping => mapping.canonicalModelId === null)).toBe(true)
  // Without an entry, the keys could use every model.
  expect(state.apiKeys.slice(0, 2).map(({ allowedModels }) => allowedModels)).toEqual([
    ['nano-banana'],
    [GEMINI],
  ])
})

test('a module takes a fitting model as its default, or none', async () => {
  const { api, state } = open()
  expect(await api.admin.setModuleDefaultModel('image', 'nano-banana', 'k')).toMatchObject({
    image: 'nano-banana',
  })
  // Null is a valid choice and clears the default.
  expect(await api.admin.setModuleDefaultModel('chat', null, 'k2')).toMatchObject({ chat: null })

  // Role-play has its own list of allowed models, so a text model that would otherwise fit is
  // refused as its default.
  state.roleplay.settings.allowedModels = [GEMINI]
  await expect(api.admin.setModuleDefaultModel('roleplay', TURBO, 'k3')).rejects.toMatchObject({
    code: 'ROLEPLAY_DEFAULT_NOT_ALLOWED',
  })
  // The price is set to 0 directly in the state, past the checks of a save, to show that a picture
  // model without a price cannot be a default. The condition is there for the type, as find may
  // return undefined.
  const painter = state.models.find(({ id }) => id === 'nano-banana')
  if (painter) painter.imagePricePerImageMicrounits = 0
  await expect(api.admin.setModuleDefaultModel('image', 'nano-banana', 'k4')).rejects.toMatchObject({
    code: 'MODEL_NOT_PRICED',
  })
})

test('a restored group comes back hidden, as it was, and cannot be the default', async () => {
  const { api } = open()
  // The group is archived from the start, so this also shows that archiving it again is no error.
  await api.admin.archiveModelGroup('earlybird')
  await api.admin.restoreModelGroup('earlybird')
  expect((await api.admin.modelGroups()).map(({ id }) => id)).toEqual(['standard', 'premium', 'earlybird'])
  // The console lists three groups but users still get two, because the restored group is hidden.
  expect((await api.models.groups()).items).toHaveLength(2)
  // While archived, the same group is refused as not found, as in the table above; once restored
  // it is found, and being hidden is what stops it.
  await expect(api.admin.setDefaultModelGroup('earlybird', 'k')).rejects.toMatchObject({
    code: 'DEFAULT_GROUP_MUST_BE_VISIBLE',
  })
  await api.admin.setDefaultModelGroup('premium', 'k')
  expect(await api.models.groups()).toMatchObject({ defaultGroupId: 'premium' })
})

test('a new group takes its trimmed id and lists its models in the order of the shelf', async () => {
  const { api } = open()
  // The multiplier of 10,000 is the smallest accepted and brings the price below cost. The models
  // are named in the reverse of their shelf order, so the result shows whether they were sorted.
  const input = { name: '学生', multiplierMicros: 10_000, description: ' 半价 ', models: [TURBO, 'glm-5.2'] }
  await expect(saveGroup(' student ', input)(api)).rejects.toMatchObject({ code: 'PRICE_BELOW_COST' })
  // The refused attempt above used the same key, so a refusal must not use the key up.
  const saved = await api.admin.saveModelGroup(' student ', { ...input, allowBelowCost: true }, 'k')
  expect(saved).toMatchObject({
    id: 'student',
    description: '半价',
    visible: true,
    isDefault: false,
    models: [{ id: 'glm-5.2', displayName: 'GLM-5.2' }, { id: TURBO }],
  })
  expect(await api.admin.modelGroups()).toContainEqual(saved)
  // An empty description clears it to null. The confirmation is sent again, as the multiplier and
  // the low prices it gives are unchanged.
  const emptied = { description: '', allowBelowCost: true }
  expect(await api.admin.saveModelGroup('student', emptied, 'k2')).toMatchObject({ description: null })
})

test('the gateway offers its own models beside those on the shelf', async () => {
  const { api } = open()
  // Id and upstream name differ on purpose: the answer has to show a1 and not mine.
  await api.admin.saveModel('mine', { displayName: 'Mine', status: 'available', upstreamModel: 'a1' }, 'k')
  // Names come sorted, and each has an entry in channels. The whole answer is compared, so one
  // name too many fails as well.
  expect(await api.admin.upstreamModels()).toEqual({
    names: ['a1', 'deepseek-v4-flash', 'deepseek-v4-pro', 'kimi-k2.7-code'],
    channels: {
      a1: ['kkai满血ccmax', 'free-claude'],
      'deepseek-v4-flash': ['DeepSeek'],
      'deepseek-v4-pro': ['DeepSeek'],
      'kimi-k2.7-code': ['kimi（已停用）'],
    },
  })
})
