import { describe, expect, it } from 'vitest'
import type { AdminModel } from '../../../core/api/types'
import { adminModel } from '../../../testing/records/models'
import { changesOf } from './changesOf'
import { formOf, type ModelEditorForm } from './modelForm'
import { putsOnSale, sendsAllowBelowCost, validateModelForm } from './validateModelForm'

const CHAT = adminModel({
  id: 'chat',
  upstreamModel: '',
  capabilities: ['text', 'vision', 'image'],
  cachedInputPricePerMillionMicrounits: 0,
  cachedInputCostPerMillionMicrounits: 200_000,
})
const VIDEO = adminModel({ id: 'video', capabilities: ['video', 'video-image-ref'] }, 2)
const VOICE = adminModel({ id: 'voice', capabilities: ['tts'], ttsCostPerKcharMicrounits: 154_000 }, 3)
const IDS = ['chat', 'video', 'voice']

interface Try {
  readonly model?: AdminModel | null
  readonly opened?: AdminModel
  readonly edit?: Partial<ModelEditorForm>
  readonly ids?: readonly string[]
}

function check({ model = CHAT, opened, edit, ids = IDS }: Try) {
  const checked = validateModelForm({ ...formOf(model), ...edit }, { model, opened, existingIds: ids })
  if ('fault' in checked) return { fault: checked.fault, field: checked.field, body: undefined }
  return { fault: undefined, field: undefined, body: checked.body }
}

const bits = (edit: Partial<ModelEditorForm>): Try => ({ model: VIDEO, edit })
const NEW = { id: 'new', displayName: 'New', inputYuan: '1', outputYuan: '2', contextWindow: '8000' }

describe('the form refuses', () => {
  it.each<[string, Try, string]>([
    ['no name', { edit: { displayName: ' ' } }, '模型 ID 与展示名称为必填'],
    ['a wide space in the id', { edit: { id: 'a\u3000b' } }, '模型 ID 需为 1–64 个字符且不含空白字符'],
    ['a long id', { edit: { id: 'a'.repeat(65) } }, '模型 ID 需为 1–64 个字符且不含空白字符'],
    ['a new model with a known id', { model: null, edit: { ...NEW, id: 'chat' } }, '该模型 ID 已在货架上'],
    ['the id of another', { edit: { id: 'video' } }, '该模型 ID 已被其他模型占用'],
    ['seven decimals', { edit: { inputYuan: '0.1234567' } }, '请输入有效的价格'],
    ['an exponent', { edit: { outputYuan: '1e3' } }, '请输入有效的价格'],
    ['a cached price', { edit: { cachedYuan: '.5' } }, '缓存命中价无效'],
    ['half a token', { edit: { contextWindow: '12.5' } }, '上下文窗口需为正整数'],
    ['no tokens', { edit: { contextWindow: '0' } }, '上下文窗口需为正整数'],
    ['a cost', { edit: { cacheWriteCostYuan: '-1' } }, '缓存写入成本无效'],
    [
      'pictures for nothing',
      { edit: { priceMode: 'image', imageYuan: '0' } },
      '按次计费请输入有效的每张价格',
    ],
    ['voices without a price', { model: VOICE, edit: { ttsYuan: '' } }, '按千字计费请输入有效的配音价格'],
    ['two shortest lengths', bits({ secondsMin: '5,6' }), '最短时长需为 4–15 的单个整数'],
    ['a length of 16', bits({ secondsOnly: '16' }), '时长枚举需为 4–15 的整数'],
    ['a default that is too short', bits({ secondsMin: '5', secondsDefault: '4' }), '默认时长不能低于'],
    ['an offer that is too short', bits({ secondsMin: '6', secondsOnly: '5,10' }), '时长枚举里不能有低于'],
    ['a default not offered', bits({ secondsDefault: '8', secondsOnly: '5,10' }), '默认时长必须落在'],
    ['a model on no shelf', { model: VIDEO, edit: { providesSide: false } }, '取消生视频能力后这条模型'],
  ])('%s', (_, attempt, fault) => expect(check(attempt).fault).toContain(fault))

  it.each<[keyof ModelEditorForm, Try]>([
    ['id', { edit: { id: '', displayName: '' } }],
    ['displayName', { edit: { displayName: '' } }],
    ['outputYuan', { edit: { outputYuan: '' } }],
    ['cachedCostYuan', { edit: { cachedCostYuan: 'x' } }],
    ['videoYuan', bits({ videoYuan: '0' })],
    ['secondsDefault', bits({ secondsMin: '5', secondsDefault: '4' })],
  ])('and marks %s', (field, attempt) => expect(check(attempt).field).toBe(field))
})

describe('the form sends', () => {
  it('of the costs only what changed, and none of the other prices', () => {
    const edit = { cachedCostYuan: '', outputCostYuan: '9', vendor: '', priceMode: 'token' } as const
    expect(check({ edit }).body).toEqual({
      displayName: CHAT.displayName,
      vendor: '',
      description: CHAT.description,
      capabilities: ['text', 'vision', 'image'],
      inputPricePerMillionMicrounits: 1_500_000,
      outputPricePerMillionMicrounits: 12_000_000,
      cachedInputPricePerMillionMicrounits: 0,
      cacheWritePricePerMillionMicrounits: null,
      contextWindow: 400_000,
      outputCostPerMillionMicrounits: 9_000_000,
      cachedInputCostPerMillionMicrounits: null,
      status: 'available',
    })
  })

  it('a new model without what was left empty', () => {
    expect(Object.keys(check({ model: null, edit: { ...NEW, inputYuan: '0' } }).body ?? {})).toEqual([
      'displayName',
      'capabilities',
      'inputPricePerMillionMicrounits',
      'outputPricePerMillionMicrounits',
      'cachedInputPricePerMillionMicrounits',
      'cacheWritePricePerMillionMicrounits',
      'contextWindow',
      'status',
    ])
  })

  it('no price when a model leaves its shelf', () => {
    const { body } = check({ model: VIDEO, edit: { providesSide: false, keepsChat: true, videoYuan: 'x' } })
    expect(body).toMatchObject({ capabilities: ['video-image-ref', 'text'] })
    expect(Object.keys(body ?? {}).filter(field => /Microunits|contextWindow/.test(field))).toEqual([])
  })

  it('the id that a lost answer already gave', () => {
    expect(check({ edit: { id: 'renamed' }, ids: ['renamed'] }).fault).toBeUndefined()
  })
})

describe('a save', () => {
  const changes = (attempt: Try, model = CHAT) => {
    const { body } = check({ ...attempt, model })
    return body && changesOf(model, body)
  }

  it('names only what it changes', () => {
    expect(changes({})).toBeNull()
    const shuffled = { ...CHAT, capabilities: CHAT.capabilities.toReversed() }
    expect(changes({ edit: { description: ' 新描述 ' } }, shuffled)).toEqual({
      displayName: CHAT.displayName,
      status: 'available',
      description: '新描述',
    })
  })

  it('writes the price of a shelf that a colleague has left, and does not go back there', () => {
    const model: AdminModel = { ...CHAT, capabilities: ['image'], imagePricePerImageMicrounits: 300_000 }
    const edit = { priceMode: 'token', outputYuan: '13' } as const
    expect(changes({ opened: CHAT, edit }, model)).toEqual({
      displayName: CHAT.displayName,
      status: 'available',
      outputPricePerMillionMicrounits: 13_000_000,
    })
    expect(changes({ edit }, model)).toMatchObject({ capabilities: ['image', 'text'] })
  })
})

const leaving = { priceMode: 'video', providesSide: false, keepsChat: true } as const
const SOLD: AdminModel = { ...VIDEO, status: 'available' }
const BOTH: AdminModel = { ...SOLD, capabilities: ['text', 'video'] }
it.each<[string, AdminModel, Partial<ModelEditorForm>, boolean]>([
  ['it only leaves a shelf', BOTH, {}, true],
  ['it is not sold', SOLD, { status: 'offline' }, true],
  ['it goes on sale', { ...BOTH, status: 'offline' }, { status: 'available' }, false],
  ['it comes to the chat shelf', SOLD, {}, false],
])('a model below cost passes unasked where %s', (_, model, edit, passes) => {
  const { body } = check({ model, edit: { ...leaving, ...edit } })
  expect(body && sendsAllowBelowCost(false, true, putsOnSale(model, body))).toBe(passes)
})
