// @vitest-environment jsdom
import { describe, expect, it, vi } from 'vitest'
import type { AdminModel, ModelInput } from '../../../core/api/types'
import { createApiError } from '../../../core/errors'
import { openTestPage } from '../../../testing/openTestPage'
import { openTestPart } from '../../../testing/openTestPart'
import { adminModel } from '../../../testing/records/models'
import { AdminModelsPage } from '../models/AdminModelsPage'
import { ModelEditor } from './ModelEditor'
import { MODEL_FIELDS } from './modelFields'
import type { ModelEditorProps } from './useModelEditor'

const MODEL = adminModel({ id: 'gemini', displayName: 'Gemini' })
const WITHOUT_COSTS = adminModel({
  inputCostPerMillionMicrounits: null,
  outputCostPerMillionMicrounits: null,
})
const UPSTREAM: ModelEditorProps['upstream'] = {
  status: 'ready',
  data: { names: ['gemini-3'], channels: {} },
  reload: vi.fn(),
}
const refusal = (code: string, status?: number) => createApiError({ code, message: `${code}!`, status })

/** The editor over a shelf that keeps what is saved, and that others may change. */
async function openEditor(model: AdminModel | null, presetUpstream?: string) {
  const shelf = new Map([MODEL, adminModel({ id: 'other' }, 4)].map(item => [item.id, item]))
  const keep = (id: string, change: Partial<AdminModel>) => {
    const saved = { ...(shelf.get(id) ?? WITHOUT_COSTS), id, ...change }
    shelf.delete(id)
    shelf.set(saved.id, saved)
    return saved
  }
  const saveModel = vi.fn(async (id: string, input: ModelInput, _key: string) =>
    keep(id, input as Partial<AdminModel>),
  )
  const renameModel = vi.fn(async (id: string, newId: string, _key: string) => keep(id, { id: newId }))
  const calls = { onClose: vi.fn(), onSaved: vi.fn(), reloadList: vi.fn() }
  const page = await openTestPart(
    <ModelEditor
      model={model}
      presetUpstream={presetUpstream}
      existingIds={[...shelf.keys()]}
      upstream={UPSTREAM}
      markupMicros={2_000_000}
      {...calls}
    />,
    {
      admin: {
        models: async () => [...shelf.values()],
        modelAliases: async () => [],
        saveModel,
        renameModel,
      },
    },
  )
  return { ...page, ...calls, shelf, saveModel, renameModel, keep }
}

const OUTPUT = '输出价（元/百万）'
const MAY_BE_DONE = '没有等到回复，可能已经生效'

describe('the price guard', () => {
  it('asks before a price below its floor is saved, and sends the answer under a key of its own', async () => {
    const { click, type, until, has, saveModel, onSaved } = await openEditor(MODEL)
    await type(OUTPUT, '9')
    saveModel.mockRejectedValueOnce(refusal('PRICE_BELOW_FLOOR', 409))
    await click('保存')
    await until('PRICE_BELOW_FLOOR!')
    await click('回去改价')
    expect(has('.qc-admin-guard')).toBe(false)

    saveModel.mockRejectedValueOnce(refusal('PRICE_BELOW_FLOOR', 400))
    await click('保存')
    await until('PRICE_BELOW_FLOOR!')
    await click('明知低于保护价（成本 ×2），仍要保存')
    await until(() => onSaved.mock.calls.length === 1)
    const [refused, again, confirmed] = saveModel.mock.calls
    expect(again).toEqual(refused)
    expect(confirmed?.[1]).toEqual({ ...refused?.[1], allowBelowCost: true })
    expect(confirmed?.[2]).not.toBe(refused?.[2])
  })

  it('leads back to the price that it refused', async () => {
    const { click, type, until, find, saveModel } = await openEditor(MODEL)
    await type('输入价 · 缓存命中（元/百万，选填）', '0.5')
    await type('输入成本 · 缓存命中', '0.9')
    saveModel.mockRejectedValueOnce(refusal('PRICE_BELOW_COST', 409))
    await click('保存')
    await until('PRICE_BELOW_COST!')
    await click('回去改价')
    expect(document.activeElement).toBe(find('输入价 · 缓存命中（元/百万，选填）'))
  })

  it('leads to a price of the chat from where the model leaves another shelf', async () => {
    const both = adminModel({
      id: 'gemini',
      capabilities: ['image', 'text'],
      outputCostPerMillionMicrounits: 90_000_000,
    })
    const { click, until, find, keep, saveModel } = await openEditor(both)
    keep(both.id, both)
    await click('按次 · 每张图')
    await click('提供生图能力')
    saveModel.mockRejectedValueOnce(refusal('PRICE_BELOW_COST', 409))
    await click('保存')
    await until('PRICE_BELOW_COST!')
    await click('回去改价')
    expect(document.activeElement).toBe(find(OUTPUT))
  })

  it('lets nothing pass but the prices that it asked about', async () => {
    const { click, type, until, keep, saveModel } = await openEditor(MODEL)
    await type(OUTPUT, '9')
    saveModel.mockRejectedValue(refusal('PRICE_BELOW_FLOOR', 409))
    await click('保存')
    await until('PRICE_BELOW_FLOOR!')
    const insist = async (times: number) => {
      await click('明知低于保护价（成本 ×2），仍要保存')
      await until(() => saveModel.mock.calls.length === times)
    }
    await type(OUTPUT, '0.01')
    await insist(2)
    keep(MODEL.id, { inputPricePerMillionMicrounits: 1 })
    await insist(3)
    await insist(4)
    expect(saveModel.mock.calls.map(([, body]) => body.allowBelowCost)).toEqual([
      undefined,
      undefined,
      undefined,
      true,
    ])
  })
})

describe('a new name', () => {
  it('that fails after the rest was saved is tried again with its key, and the rest is not', async () => {
    const { click, type, until, saveModel, renameModel, onSaved, reloadList } = await openEditor(MODEL)
    renameModel.mockRejectedValueOnce(refusal('SERVER_ERROR', 500))
    await type('模型 ID（对外暴露的调用名）', 'gemini-pro')
    await type(OUTPUT, '9')
    await click('保存')
    await until('其余修改已保存，改名失败：SERVER_ERROR!')
    expect([reloadList.mock.calls.length, onSaved.mock.calls.length]).toEqual([1, 0])

    await click('保存')
    await until(() => onSaved.mock.calls.length === 1)
    expect(saveModel).toHaveBeenCalledOnce()
    expect(renameModel.mock.calls[1]).toEqual(renameModel.mock.calls[0])
  })

  it('whose answer was lost is not given twice', async () => {
    const { click, type, until, saveModel, renameModel, keep, onSaved } = await openEditor(MODEL)
    renameModel.mockImplementationOnce(async (id, newId) => {
      keep(id, { id: newId })
      throw refusal('NETWORK_ERROR')
    })
    await type('模型 ID（对外暴露的调用名）', 'gemini-pro')
    await click('保存')
    await until(MAY_BE_DONE)
    await click('保存')
    await until(() => onSaved.mock.calls.length === 1)
    expect([renameModel.mock.calls.length, saveModel.mock.calls.length]).toEqual([1, 0])
  })
})

describe('what others did meanwhile', () => {
  it('stays where the form left it alone, and is asked about where it contradicts', async () => {
    const { click, type, until, saveModel, keep, onSaved } = await openEditor(MODEL)
    await type('描述（普通用户可见）', '新描述')
    await type(OUTPUT, '20')
    keep('gemini', { status: 'maintenance', outputPricePerMillionMicrounits: 13_000_000 })
    await click('保存')
    await until('¥13.00')
    expect(saveModel).not.toHaveBeenCalled()
    await click('你填的¥20.00')
    await click('保存')
    await until(() => onSaved.mock.calls.length === 1)
    expect(saveModel.mock.calls[0]?.[1]).toEqual({
      displayName: 'Gemini',
      status: 'maintenance',
      description: '新描述',
      outputPricePerMillionMicrounits: 20_000_000,
    })
  })

  it('does not bring back a model that is gone, nor cover a new one', async () => {
    const editor = await openEditor(MODEL)
    editor.shelf.delete('gemini')
    await editor.click('保存')
    await editor.until('原模型已不在货架上')
    expect(editor.saveModel).not.toHaveBeenCalled()
    await editor.close()

    const creator = await openEditor(null, 'gemini-3')
    creator.keep('gemini-3', {})
    await fillPrices(creator)
    for (let attempt = 0; attempt < 2; attempt += 1) {
      await creator.click('保存')
      await creator.until('该模型 ID 已在货架上')
    }
    expect(creator.saveModel).not.toHaveBeenCalled()
  })

  it('is not what an attempt of one’s own did, whose answer was lost', async () => {
    const creator = await openEditor(null, 'gemini-3')
    creator.saveModel.mockImplementationOnce(async (id, input) => {
      creator.keep(id, input as Partial<AdminModel>)
      throw refusal('NETWORK_ERROR')
    })
    await fillPrices(creator)
    await creator.click('保存')
    await creator.until(MAY_BE_DONE)
    await creator.click('保存')
    await creator.until(() => creator.onSaved.mock.calls.length === 1)
    expect(creator.saveModel).toHaveBeenCalledOnce()
  })
})

it('a new model is whole again when its page comes back', async () => {
  const page = await openTestPage(<AdminModelsPage />)
  await page.until(() => page.has('拉取岱衡模型'))
  await page.click('拉取岱衡模型')
  await page.click('上架')
  const id = () => (page.find('模型 ID（对外暴露的调用名）') as HTMLInputElement).value
  const name = id()
  await page.type(OUTPUT, '9')
  await page.show(null)
  await page.show(<AdminModelsPage />)
  await page.until(() => page.has(OUTPUT))
  expect([id(), page.find(OUTPUT)]).toMatchObject([name, { value: '9' }])
})

async function fillPrices({ type }: Awaited<ReturnType<typeof openEditor>>) {
  await type('输入价 · 缓存未命中（元/百万）', '1')
  await type('输出价（元/百万）', '2')
  await type('上下文窗口（tokens）', '128000')
}

it('does not close over an alias that was typed and not added', async () => {
  const { click, type, until, find, has, saveModel, onClose } = await openEditor(MODEL)
  const box = '[data-field=newAlias]'
  await type(box, 'gemini-latest')
  await click('保存')
  await until('别名「gemini-latest」还没有添加')
  expect([document.activeElement, saveModel.mock.calls.length]).toEqual([find(box), 0])
  await click('关闭')
  expect([has('放弃'), onClose.mock.calls.length]).toEqual([true, 0])
})

it('shows the margin while a price is typed, until the model leaves that shelf', async () => {
  const video = adminModel({ capabilities: ['video'], videoCostPerSecondMicrounits: 800_000 }, 2)
  const { click, type, find, until } = await openEditor(video)
  const price = '每秒价格（元/秒）'
  await type(price, '0.5')
  await until('低于成本——每秒亏 ¥0.30')
  await type(price, '1.2')
  await until('低于保护价（成本 ×2） · ≈ 成本 ×1.5')
  await type(price, '')
  await until('填好两个数后这里显示毛利')
  await click('提供生视频能力')
  expect(find(price).matches(':disabled')).toBe(true)
})

it('keeps the options of pictures in step', async () => {
  const { click, find } = await openEditor(adminModel({ capabilities: ['video'] }, 2))
  const { imageRef, imageOnly, ratioImageAuto } = MODEL_FIELDS
  const options = () =>
    [imageRef, imageOnly, ratioImageAuto].map(({ label }) => {
      const box = find(label) as HTMLInputElement
      return box.disabled ? null : box.checked
    })
  expect(options()).toEqual([false, false, null])
  await click(imageOnly.label)
  await click(ratioImageAuto.label)
  expect(options()).toEqual([true, true, true])
  await click(imageRef.label)
  expect(options()).toEqual([false, false, null])
})
