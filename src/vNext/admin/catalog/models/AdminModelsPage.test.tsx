// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { AdminModel } from '../../../core/api/types'
import { createApiError, createNetworkError } from '../../../core/errors'
import { openTestPage } from '../../../testing/openTestPage'
import type { TestPage } from '../../../testing/openTestPart'
import { AdminModelsPage } from './AdminModelsPage'

const GPT = 'GPT-5.6 Turbo'
/**
 * Must equal the tooltip of the locked buttons letter by letter, as the test of the failed reload
 * compares whole titles.
 */
const STALE = '货架数据未刷新，操作可能覆盖别人的改动，请先重试刷新'

type PageOptions = Parameters<typeof openTestPage>[1]

/**
 * The chat select is drawn inside both the loaded list and the loaded defaults, so waiting for it
 * means that both have answered. Options given by a test are spread last and may override the
 * address.
 */
async function openShelf(options: PageOptions = {}) {
  const page = await openTestPage(<AdminModelsPage />, { address: '/admin/models', ...options })
  await page.until(() => page.has('[aria-label=聊天]'))
  return page
}

const question = (page: TestPage) => page.find('[role=dialog]').textContent

/**
 * Buttons are found by display name while the api wants ids. Undefined comes back when no model
 * has that name.
 */
const idOf = async (page: TestPage, name: string) =>
  (await page.api.admin.models()).find(({ displayName }) => displayName === name)?.id

it('takes a model off the shelf with the prices of this moment, after a question', async () => {
  const page = await openShelf()
  const id = await idOf(page, GPT)
  const models = await page.api.admin.models()
  // Only the second reading of the list carries this price. The page has already drawn the old
  // one, so 9_000_000 in the saved body proves that the switch read the list again instead of
  // sending what the row showed.
  const renamed = (item: AdminModel) =>
    item.id === id ? { ...item, outputPricePerMillionMicrounits: 9_000_000 } : item
  // Records the calls and still passes them on to the test api, so the model really goes offline.
  const saveModel = vi.fn(page.api.admin.saveModel)
  page.replace({ admin: { models: async () => models.map(renamed), saveModel } })

  await page.click(`下线 ${GPT}`)
  expect(question(page)).toContain('这是 App 初始模型，下线后新用户进来将没有可用的默认模型')
  // The first press may only ask; the request belongs to the press inside the dialog.
  expect(saveModel).not.toHaveBeenCalled()
  await page.click('下线')
  await page.until(`${GPT} 已下线`)
  expect(saveModel).toHaveBeenCalledExactlyOnceWith(
    id,
    {
      displayName: GPT,
      inputPricePerMillionMicrounits: 1_500_000,
      outputPricePerMillionMicrounits: 9_000_000,
      contextWindow: 400_000,
      status: 'offline',
    },
    expect.any(String),
  )
})

it('lets a model below cost pass once that is meant, and keeps the key of a save whose answer was lost', async () => {
  const page = await openShelf({
    prepare: ({ models }) => {
      for (const model of models) if (model.displayName === GPT) model.status = 'offline'
    },
  })
  // Three answers in order: none at all, a refusal with 409, then the real save. They match the
  // three presses on the way to the shelf below.
  const saveModel = vi
    .fn<typeof page.api.admin.saveModel>()
    .mockRejectedValueOnce(createNetworkError())
    .mockRejectedValueOnce(
      createApiError({ code: 'PRICE_BELOW_COST', message: '每卖一张亏 ¥1', status: 409 }),
    )
    .mockImplementation(page.api.admin.saveModel)
  page.replace({ admin: { saveModel } })

  await page.click(`上线 ${GPT}`)
  await page.until('没有等到回复，可能已经生效')
  // Pressing again after a lost answer is a retry of the same request. Here it meets the refusal,
  // whose message becomes the question in the dialog.
  await page.click(`上线 ${GPT}`)
  await page.until('每卖一张亏 ¥1')
  await page.click('上线')
  await page.until(`${GPT} 已上线`)

  const [lost, refused, confirmed] = saveModel.mock.calls
  // Compares the whole argument lists, the key included: a retry under a new key could be carried
  // out twice.
  expect(refused).toEqual(lost)
  expect(confirmed?.[1]).toEqual({ ...refused?.[1], allowBelowCost: true })
  // With allowBelowCost the body is another one, so it needs a key of its own.
  expect(confirmed?.[2]).not.toBe(refused?.[2])
})

it('warns before it overrules the sentinel', async () => {
  const page = await openShelf({
    prepare: ({ models, modelStatusChanges }) => {
      for (const model of models) {
        if (model.displayName !== GPT) continue
        model.status = 'maintenance'
        // 7,200,000 ms are two hours, which both texts below show as "2 小时前".
        const at = new Date(Date.now() - 7_200_000).toISOString()
        // The null note is what makes the question say that the audit left no reason. The source
        // and the action mark the change as made by the sentinel and not by a person.
        modelStatusChanges.set(model.id, {
          ...{ action: 'model.auto_maintain', at, source: 'model-watch', note: null },
          ...{ from: 'available', to: 'maintenance' },
        })
      }
    },
  })
  expect(page.text()).toContain('哨兵自动 · 2 小时前')
  await page.click(`上线 ${GPT}`)
  expect(question(page)).toContain('哨兵 2 小时前 把这条模型自动转成维护中（审计未留原因）')
})

it('shows a new App default in the row and in the select above', async () => {
  const page = await openShelf()
  // Reads the label of the selected option, since the value of the select is a model id.
  const chosen = () => (page.find('聊天') as HTMLSelectElement).selectedOptions[0]?.textContent
  expect(chosen()).toBe(GPT)
  await page.click('设为默认 App 初始模型：DeepSeek V3.2')
  await page.until(() => chosen() === 'DeepSeek V3.2')
  expect(page.has('取消默认 App 初始模型：DeepSeek V3.2')).toBe(true)

  // Now the other way round: the choice is made in the select, and the mark in the row has to
  // follow after the list is loaded again.
  const id = await idOf(page, GPT)
  await page.type('聊天', id ?? '')
  await page.until(`已把「${GPT}」设为聊天首选模型`)
  await page.until(() => page.has(`取消默认 App 初始模型：${GPT}`))
})

it('makes a model the default again after another, though the first answer was lost', async () => {
  const page = await openShelf()
  const { setDefaultModel } = page.api.admin
  const makeDefault = (name: string) => page.click(`设为默认 App 初始模型：${name}`)
  // The change is carried out before the error is thrown, so the server has a new default while
  // the page has been told nothing.
  const loseAnswer: typeof setDefaultModel = async (id, key) => {
    await setDefaultModel(id, key)
    throw createNetworkError()
  }
  page.replace({ admin: { setDefaultModel: loseAnswer } })
  await makeDefault('DeepSeek V3.2')
  await page.until('没有等到回复，可能已经生效')
  page.replace({ admin: { setDefaultModel } })
  // DeepSeek is chosen a second time, after GLM. If the page still held the key of the lost
  // attempt, this choice could be taken for a repeat of it, and GLM would stay the default.
  for (const name of ['GLM-5.2', 'DeepSeek V3.2']) {
    await makeDefault(name)
    await page.until(() => page.has(`取消默认 App 初始模型：${name}`))
  }
})

it('changes nothing over a list that could not be renewed', async () => {
  const page = await openShelf()
  // The first load has succeeded, so its rows stay on screen. The change of the default then
  // triggers the reload that fails.
  page.replace({ admin: { models: () => Promise.reject(createNetworkError()) } })
  await page.click('设为默认 App 初始模型：DeepSeek V3.2')
  await page.until('刷新失败，显示的是上次成功加载的数据')
  for (const name of ['编辑', `下线 ${GPT}`, `删除 ${GPT}`, '拉取岱衡模型', '新增模型']) {
    // The name stands in both tuples just so that a failed comparison tells which button it was.
    expect([name, page.find(name).matches(':disabled'), page.find(name).title]).toEqual([name, true, STALE])
  }
})

it('keeps the question open when a model is already gone, over a fresh list', async () => {
  const page = await openShelf()
  const id = await idOf(page, GPT)
  await page.click(`删除 ${GPT}`)
  // Deletes behind the page's back, so the row and the dialog still show a model that the api no
  // longer has.
  await page.api.admin.deleteModel(id ?? '')
  await page.click('永久删除')
  await page.until(() => page.has('[role=dialog] [role=alert]'))
  await page.click('取消')
  // The row disappears although the deletion failed, which shows that the failure also reloaded
  // the list.
  await page.until(() => !page.has(`删除 ${GPT}`))
})

it('deletes a model once, though the first answer was lost', async () => {
  const page = await openShelf()
  const { deleteModel } = page.api.admin
  page.replace({
    admin: {
      deleteModel: async id => {
        // The replacement is lifted before the error is thrown, so the second press reaches the
        // real deleteModel. That one finds the model gone, and after an answer in doubt this has
        // to count as done, unlike in the test before.
        page.replace({})
        await deleteModel(id)
        throw createNetworkError()
      },
    },
  })
  await page.click(`删除 ${GPT}`)
  await page.click('永久删除')
  await page.until('可能已经生效')
  await page.click('永久删除')
  await page.until(`已删除「${GPT}」`)
})

it('starts with what users cannot choose folded away, where a search finds it, and remembers what was unfolded', async () => {
  const prepare: NonNullable<PageOptions>['prepare'] = ({ models }) => {
    // Folding at the start depends on a group having no model that users can choose, so the whole
    // video group is taken offline.
    for (const model of models) if (model.capabilities.includes('video')) model.status = 'offline'
  }
  const page = await openShelf({ prepare })
  const videos = () => page.find('.qc-models tr:has([aria-expanded=false]) button')
  expect(videos().textContent).toContain('生视频类（按秒计费）5 个 · 全部下线')
  // As the browser does when its own search finds a name there.
  const names = [...page.element.querySelectorAll('[hidden=until-found]')].find(({ textContent }) =>
    textContent?.includes('Seedance 2.0 4K'),
  )
  // The event opens the group through FoldedNames, without a press on its head.
  await page.perform(() => names?.dispatchEvent(new Event('beforematch')))
  await page.until(() => page.has('删除 Seedance 2.0 4K'))

  // Taking the page down and drawing it anew drops its component state, so the open group must
  // have been remembered elsewhere.
  await page.show(null)
  await page.show(<AdminModelsPage />)
  await page.until(() => page.has('删除 Seedance 2.0 4K'))
})

it('folds every group that is pressed, however fast', async () => {
  const page = await openShelf()
  const open = () => [...page.element.querySelectorAll<HTMLElement>('.qc-models [aria-expanded=true]')]
  const [chat, image, ...others] = open()
  // Both presses fall into one step, before React draws again. A toggle that started from the
  // drawn state would lose the first of them.
  await page.perform(() => {
    chat?.click()
    image?.click()
  })
  expect(open()).toEqual(others)
})
