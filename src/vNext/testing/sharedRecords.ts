import type { QichuanApi } from '../core/api/QichuanApi'
import { makeIdempotencyKey } from '../core/idempotency'
import type { RoutePath } from '../shell/kit/routing/routeInfo'

/** What several people change, and how one of them does it on the page. */
export interface SharedRecord<Stored> {
  readonly what: string
  readonly at: RoutePath
  /** What must be there before the page is opened. */
  readonly given?: (api: QichuanApi) => Promise<unknown>
  /** One after another, until the field is there; where nothing is typed, this is the change. */
  readonly press?: readonly string[]
  /** The field that takes `mine`. */
  readonly type?: string
  readonly save?: string

  /** The record as the backend has it, or a list that begins with it. */
  read(api: QichuanApi): Promise<Stored | readonly Stored[]>
  write(api: QichuanApi, now: Stored, change: Partial<Stored>): Promise<unknown>

  /** What has been changed on the page. */
  readonly mine: NoInfer<Partial<Stored>>
  /** What a colleague writes meanwhile without contradicting it. */
  readonly besides: NoInfer<Partial<Stored>>
  /** What is to come of these two, where it is more than one beside the other. */
  readonly both?: NoInfer<Partial<Stored>>
  /** What a colleague writes that contradicts it; none where nobody need be asked. */
  readonly theirs?: NoInfer<Partial<Stored>>
  /** Both in the words of the page, where these are not what is stored. */
  readonly words?: Record<Side, string>
  /** Where it is not the usual dialog that asks. */
  readonly question?: Question
}

export type Side = 'mine' | 'theirs'

/** What the two choices begin with, and how they are confirmed. */
export interface Question extends Record<Side, string> {
  readonly agree: readonly string[]
  /** It also comes where there is nothing to choose. */
  readonly isAlways?: true
}

const shared = <Stored extends object>(record: SharedRecord<Stored>): SharedRecord<object> => record

const newKey = () => makeIdempotencyKey('colleague')
const idsOf = (groups: readonly { readonly id: string }[] = []) => groups.map(({ id }) => id)

const PREMIUM = { id: 'premium', name: '尊享' }
const STANDARD = { id: 'standard', name: '标准' }
const EARLY_BIRD = { id: 'earlybird', name: '早鸟内测' }

/** One group is added on the page; a colleague has another in place of the first, which the page has never seen. */
const BINDING = {
  press: ['分组', '标准standard'],
  mine: { modelGroups: [PREMIUM, STANDARD] },
  besides: { modelGroups: [EARLY_BIRD] },
  both: { modelGroups: [STANDARD, EARLY_BIRD] },
  theirs: { modelGroups: [] },
  words: { mine: '标准、尊享', theirs: '不限' },
}
const bringBackEarlyBird = ({ admin }: QichuanApi) =>
  admin.restoreModelGroup(EARLY_BIRD.id, { allowBelowCost: true })

export const SHARED_RECORDS = [
  shared({
    what: 'a model',
    at: '/admin/models',
    press: ['编辑'],
    type: '展示名称',
    read: ({ admin }) => admin.models(),
    write: ({ admin }, { id, displayName, status }, change) =>
      admin.saveModel(id, { displayName, status, ...change }, newKey()),
    mine: { displayName: 'DeepSeek 正式版' },
    theirs: { displayName: 'DeepSeek 新版' },
    besides: { inputPricePerMillionMicrounits: 9_000_000 },
  }),
  shared({
    what: 'a price group',
    at: '/admin/model-groups',
    // Otherwise the price guard would ask as well.
    given: ({ admin }) => admin.saveModelGroup(STANDARD.id, { multiplierMicros: 2_000_000 }, newKey()),
    press: ['编辑'],
    type: '名称',
    read: ({ admin }) => admin.modelGroups(),
    write: ({ admin }, { id }, { models: _, ...change }) => admin.saveModelGroup(id, change, newKey()),
    mine: { name: '日常' },
    theirs: { name: '经济' },
    besides: { multiplierMicros: 3_000_000 },
  }),
  shared({
    what: 'the members of a price group',
    at: '/admin/model-groups',
    given: ({ admin }) => admin.saveModelGroup(STANDARD.id, { models: ['gpt-5.6-turbo'] }, newKey()),
    press: ['编辑', 'GLM-5.2glm-5.2'],
    read: async ({ admin }) => ({ models: idsOf((await admin.modelGroups())[0]?.models) }),
    write: ({ admin }, _, { models }) => admin.saveModelGroup(STANDARD.id, { models }, newKey()),
    mine: { models: ['gpt-5.6-turbo', 'glm-5.2'] },
    besides: { models: ['deepseek-v3.2'] },
    both: { models: ['deepseek-v3.2', 'glm-5.2'] },
  }),
  shared({
    what: 'a developer key',
    at: '/keys',
    press: ['编辑'],
    type: '名称',
    read: ({ apiKeys }) => apiKeys.list(),
    write: ({ apiKeys }, { id }, { name, rpmLimit }) =>
      apiKeys.update(id, { ...(name && { name }), ...(rpmLimit && { rpmLimit }) }),
    mine: { name: '书房' },
    theirs: { name: '客厅' },
    besides: { rpmLimit: 30 },
  }),
  shared({
    what: 'a memory',
    at: '/me/memory',
    press: ['编辑'],
    type: 'textarea',
    read: async ({ memories }) => {
      const { items, auto } = await memories.list()
      return { id: items[0]?.id ?? '', content: items[0]?.content ?? '', auto }
    },
    write: ({ memories }, { id }, { content, auto }) =>
      content ? memories.update(id, content) : memories.setSettings({ auto }),
    mine: { content: '住在河边' },
    theirs: { content: '住在山上' },
    besides: { auto: false },
  }),
  shared({
    what: 'the campaign',
    at: '/admin/invites',
    type: '首充返利比例（%）',
    save: '保存配置',
    read: ({ admin }) => admin.referralConfig(),
    write: ({ admin }, now, change) => admin.updateReferralConfig({ ...now, ...change }, newKey()),
    mine: { inviterRebatePercent: 15 },
    theirs: { inviterRebatePercent: 20 },
    besides: { perIpDailyCap: 9 },
  }),
  shared({
    what: 'the categories that are always blocked',
    at: '/admin/content-monitor',
    press: ['硬拦「涉政」'],
    save: '设为硬拦',
    read: ({ admin }) => admin.moderationSettings(),
    write: ({ admin }, _, change) => admin.updateModerationSettings(change),
    mine: { hardBlockCategories: ['涉政'] },
    besides: { hardBlockCategories: ['伪造'] },
    both: { hardBlockCategories: ['伪造', '涉政'] },
  }),
  shared({
    what: 'the terms of a category',
    at: '/admin/content-monitor',
    press: ['查看/编辑「伪造」的词条', '删除词条「假钞」'],
    save: '保存词条',
    read: async ({ admin }) =>
      (await admin.moderationBlocklist()).categories.filter(({ category }) => category === '伪造'),
    write: ({ admin }, list, change) => admin.updateModerationBlocklistCategory({ ...list, ...change }),
    mine: { entries: ['假证', '假章'] },
    besides: { entries: ['假钞', '假证', '假币'] },
    both: { entries: ['假证', '假币'] },
  }),
  shared({
    what: 'the models of the tavern',
    at: '/admin/roleplay',
    given: ({ admin }) => admin.updateRoleplaySettings({ allowedModels: ['gpt-5.6-turbo'] }),
    press: ['配置', 'GLM-5.2glm-5.2'],
    save: '.qc-rp-white [type=submit]',
    read: ({ admin }) => admin.roleplaySettings(),
    write: ({ admin }, _, change) => admin.updateRoleplaySettings(change),
    mine: { allowedModels: ['gpt-5.6-turbo', 'glm-5.2'] },
    besides: { allowedModels: ['deepseek-v3.2'] },
    both: { allowedModels: ['glm-5.2', 'deepseek-v3.2'] },
    // None at all allows every model.
    theirs: { allowedModels: [] },
    words: { mine: 'GPT-5.6 Turbo、GLM-5.2', theirs: '不限' },
  }),
  shared({
    what: 'the price of voices',
    at: '/admin/roleplay',
    press: ['配置'],
    type: '售价（元/千字）',
    read: ({ admin }) => admin.roleplaySettings(),
    write: ({ admin }, _, change) => admin.updateRoleplaySettings(change),
    mine: { ttsPricePerKcharMicrounits: 5_000_000 },
    theirs: { ttsPricePerKcharMicrounits: 6_000_000 },
    besides: { fuseStrikeThreshold: 5 },
    words: { mine: '5', theirs: '6' },
  }),
  shared({
    what: 'when stories are stopped by themselves',
    at: '/admin/roleplay',
    press: ['配置'],
    type: '会话冻结阈值（连击 1-10）',
    save: '.qc-rp-save',
    read: ({ admin }) => admin.roleplaySettings(),
    write: ({ admin }, _, change) => admin.updateRoleplaySettings(change),
    mine: { fuseStrikeThreshold: 5 },
    theirs: { fuseStrikeThreshold: 7 },
    besides: { fuseCardThreshold: 9 },
  }),
  shared({
    what: 'a role card',
    at: '/admin/roleplay',
    press: ['内容库', '编辑'],
    type: '名字',
    read: async ({ admin }) => (await admin.roleplayCards('character')).items,
    write: ({ admin }, { id }, change) => admin.updateRoleplayCard(id, change),
    mine: { name: '沈船家' },
    theirs: { name: '老沈' },
    besides: { firstMes: '末班了。' },
  }),
  shared({
    what: 'an entry of a card’s world book',
    at: '/admin/roleplay',
    given: ({ admin }) =>
      admin.createRoleplayLore('rp-demo-01', { name: '渡口', content: '雾大', mode: 'constant' }),
    press: ['内容库', '世界书', '编辑'],
    type: '条目名',
    save: '保存（先过机审）',
    read: ({ admin }) => admin.roleplayLore('rp-demo-01'),
    write: ({ admin }, entry, change) =>
      admin.updateRoleplayLore('rp-demo-01', entry.id, { ...entry, ...change }),
    mine: { name: '青石渡' },
    theirs: { name: '老渡口' },
    besides: { content: '末班船在酉时' },
  }),
  shared({
    what: 'an official preset',
    at: '/admin/presets',
    press: ['编辑'],
    type: '名字',
    read: ({ admin }) => admin.presets(),
    write: ({ admin }, { id }, change) => admin.updatePreset(id, change),
    mine: { name: '直译' },
    theirs: { name: '意译' },
    besides: { intro: '给同事' },
  }),
  shared({
    what: 'the note about a user',
    at: '/admin/users',
    press: ['添加备注'],
    type: '内部备注 · 内测用户 01',
    save: 'Enter',
    read: async ({ admin }) => (await admin.users()).items,
    write: ({ admin }, { id }, { status, adminNote }) =>
      status ? admin.updateUserStatus(id, status) : admin.setUserNote(id, adminNote ?? ''),
    mine: { adminNote: '走微信' },
    theirs: { adminNote: '打电话' },
    besides: { status: 'suspended' },
  }),
  shared({
    what: 'the check-in',
    at: '/admin/checkin',
    type: '第 7 天倍数',
    read: ({ admin }) => admin.checkinConfig(),
    write: ({ admin }, { revision: expectedRevision }, change) =>
      admin.updateCheckinConfig({ expectedRevision, ...change }),
    mine: { day7Multiplier: 5 },
    theirs: { day7Multiplier: 7 },
    besides: { perIpDailyCap: 9 },
  }),
  shared({
    what: 'a video sample',
    at: '/admin/video-samples',
    press: ['编辑'],
    type: '标题',
    read: ({ admin }) => admin.videoSamples(),
    write: ({ admin }, { id }, change) => admin.updateVideoSample(id, change),
    mine: { title: '河上黄昏' },
    theirs: { title: '落日' },
    besides: { prompt: '水面浮着碎金' },
  }),
  shared({
    what: 'an upstream account',
    at: '/admin/ledger',
    press: ['管理', '编辑'],
    type: '名称',
    read: ({ admin }) => admin.upstreamBalances(),
    write: ({ admin }, { id }, change) => admin.updateUpstreamBalance(id, change, newKey()),
    mine: { name: '甲站' },
    theirs: { name: '乙站' },
    besides: { note: '月结' },
  }),
  shared({
    what: 'the groups of a user',
    at: '/admin/users',
    given: ({ admin }) => admin.setUserModelGroups('u-demo-01', [PREMIUM.id]),
    read: async ({ admin }) => (await admin.users()).items,
    write: async (api, { id }, { modelGroups }) => {
      await bringBackEarlyBird(api)
      await api.admin.setUserModelGroups(id, idsOf(modelGroups))
    },
    ...BINDING,
  }),
  shared({
    what: 'the groups of an invitation',
    at: '/admin/invites',
    read: async ({ admin }) => (await admin.invites()).items,
    write: async (api, { id }, { modelGroups }) => {
      await bringBackEarlyBird(api)
      await api.admin.setInviteModelGroups(id, idsOf(modelGroups))
    },
    ...BINDING,
  }),
  shared({
    what: 'what is left of web searches',
    at: '/admin/web-search',
    given: async ({ admin }) => {
      for (const provider of ['zhipu', 'bocha'] as const) {
        await admin.saveWebSearchConfig({ provider, apiKey: 'sk-12345' })
      }
    },
    type: '剩余次数',
    save: '保存剩余次数',
    read: async ({ admin }) => {
      const { items } = await admin.webSearchQuota()
      const leftAt = (id: string) => items.find(({ provider }) => provider === id)?.remaining ?? 0
      return { bocha: leftAt('bocha'), zhipu: leftAt('zhipu') }
    },
    write: ({ admin }, _, { zhipu = 0 }) => admin.saveWebSearchQuota({ provider: 'zhipu', remaining: zhipu }),
    mine: { bocha: 600 },
    besides: { zhipu: 30 },
  }),
  shared({
    what: 'one’s own character',
    at: '/roles',
    given: async ({ roleplay }) => {
      await roleplay.attest()
      await roleplay.createCharacter({ name: '阿宁', description: '守灯人', firstMes: '你来了。' })
    },
    press: ['角色空间', '我的角色', '编辑'],
    type: '名字（≤24 字）',
    save: '保存（先过机审）',
    read: ({ roleplay }) => roleplay.mine('character'),
    write: ({ roleplay }, { id }, change) => roleplay.update(id, change),
    mine: { name: '小宁' },
    theirs: { name: '宁宁' },
    besides: { description: '守塔人' },
  }),
  shared({
    what: 'one’s own script',
    at: '/roles',
    given: async ({ roleplay }) => {
      await roleplay.attest()
      await roleplay.createScript({ name: '雪夜', scriptText: '雪' })
    },
    press: ['编辑'],
    type: '剧本名',
    save: '保存（先过机审）',
    read: ({ roleplay }) => roleplay.mine('script'),
    write: ({ roleplay }, { id }, change) => roleplay.update(id, change),
    mine: { name: '雨夜' },
    theirs: { name: '风雪夜' },
    besides: { scriptText: '雪停了' },
  }),
  shared({
    what: 'an entry of one’s own world book',
    at: '/roles',
    given: async ({ roleplay }) => {
      await roleplay.attest()
      const { id } = await roleplay.createScript({ name: '雪夜', scriptText: '雪' })
      await roleplay.createLore(id, { name: '灯塔', content: '亮着', mode: 'constant' })
    },
    press: ['世界书', '.qc-lore button'],
    type: '条目名（≤24 字）',
    save: '保存（先过机审）',
    read: async ({ roleplay }) => {
      const [script] = await roleplay.mine('script')
      return roleplay.lore(script?.id ?? '')
    },
    write: ({ roleplay }, entry, change) =>
      roleplay.updateLore(entry.characterId, entry.id, { ...entry, ...change }),
    mine: { name: '老灯塔' },
    theirs: { name: '白塔' },
    besides: { content: '灭了' },
  }),
  shared({
    what: 'one’s own preset',
    at: '/scenes',
    given: ({ presets }) => presets.create({ kind: 'scene', name: '翻译', body: '逐句翻译' }, newKey()),
    press: ['编辑'],
    type: '名字',
    question: {
      mine: '保留我的修改',
      theirs: '使用云端修改',
      agree: ['合并并继续编辑', '保存'],
      isAlways: true,
    },
    read: async ({ presets }) => (await presets.list()).items.filter(({ official }) => !official),
    write: ({ presets }, { id, updatedAt }, change) =>
      presets.update(id, { ...change, expectedUpdatedAt: updatedAt }),
    mine: { name: '直译' },
    theirs: { name: '意译' },
    besides: { body: '只给译文' },
  }),
]
