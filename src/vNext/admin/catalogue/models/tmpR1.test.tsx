// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { createNetworkError } from '../../../core/errors'
import { openTestPage } from '../../../testing/openTestPage'
import { AdminModelsPage } from './AdminModelsPage'

async function openShelf() {
  const page = await openTestPage(<AdminModelsPage />, { address: '/admin/models' })
  await page.until(() => page.has('[aria-label=聊天]'))
  return page
}

it('replay default', async () => {
  const page = await openShelf()
  const { setDefaultModel } = page.api.admin
  page.replace({
    admin: {
      setDefaultModel: async (id, key) => {
        await setDefaultModel(id, key)
        throw createNetworkError()
      },
    },
  })
  await page.click('设为 App 初始模型：DeepSeek V3.2')
  await page.until('设置失败')
  page.replace({ admin: { setDefaultModel } })
  await page.click('设为 App 初始模型：GLM-5.2')
  await page.until(() => page.has('取消 App 初始模型：GLM-5.2'))
  await page.click('设为 App 初始模型：DeepSeek V3.2')
  await page.until('已把「DeepSeek V3.2」设为')
  await page.until(() => page.has('取消 App 初始模型：DeepSeek V3.2'))
})

it('two toggles', async () => {
  const page = await openShelf()
  const open = () => page.element.querySelectorAll<HTMLElement>('.qc-models [aria-expanded=true]')
  expect(open().length).toBe(3)
  await page.perform(() => {
    for (const fold of [...open()].slice(0, 2)) fold.click()
  })
  expect(open().length).toBe(1)
})
