// @vitest-environment jsdom
import { beforeEach, expect, it } from 'vitest'
import type { Preset } from '../../core/api/types'
import { createApiError } from '../../core/errors'
import { openTestPage } from '../../testing/openTestPage'
import type { TestPage } from '../../testing/openTestPart'
import { ScenesPage } from './ScenesPage'

let page: TestPage
let preset: Preset

beforeEach(async () => {
  page = await openTestPage(<ScenesPage />)
  preset = await page.api.presets.create(
    { kind: 'scene', name: '翻译', intro: null, body: '逐句翻译', defaultModel: null },
    'first',
  )
  await page.show(<ScenesPage key="with it" />)
  await page.until('逐句翻译')
})

const own = async () => (await page.api.presets.list()).items.filter(({ official }) => !official)
const saveElsewhere = (patch: Partial<Preset>) =>
  page.api.presets.update(preset.id, { ...patch, expectedUpdatedAt: preset.updatedAt })

/** The backend has not looked at what is asked. */
function turnAway(name: 'update') {
  const { [name]: answer } = page.api.presets
  const refuse = async () => {
    Object.assign(page.api.presets, { [name]: answer })
    throw createApiError({ code: 'RATE_LIMITED', message: '操作太快', status: 429 })
  }
  Object.assign(page.api.presets, { [name]: refuse })
}

/** The backend does as it is asked; a gateway that gave up waiting answers. */
function loseAnswer(name: 'create' | 'update' | 'remove') {
  const presets: Record<string, (...args: never[]) => Promise<unknown>> = Object(page.api.presets)
  const answer = presets[name]
  presets[name] = async (...args) => {
    Object.assign(presets, { [name]: answer })
    await answer?.(...args)
    throw createApiError({ code: 'SERVER_ERROR', message: '服务暂时不可用', status: 504 })
  }
}

it('merges what another device has saved, and lets the user choose where both wrote something else', async () => {
  await page.click('编辑')
  await page.type('名字', '直译')
  await page.type('场景指令', '只给译文')
  await saveElsewhere({ name: '意译', intro: '给同事' })
  await page.click('保存')
  await page.until('云端预设已更新')
  expect(page.find('合并并继续编辑').matches(':disabled')).toBe(true)
  await page.click('使用云端修改意译')
  await page.click('合并并继续编辑')
  await page.click('保存')
  await page.until('已保存')
  expect(await own()).toMatchObject([{ name: '意译', intro: '给同事', body: '只给译文' }])
})

it('keeps the words when the preset was deleted elsewhere', async () => {
  await page.click('编辑')
  await page.type('场景指令', '只给译文')
  await page.api.presets.remove(preset.id)
  await page.click('保存')
  await page.until('另存为新预设')
  await page.click('另存为新预设')
  await page.click('保存')
  await page.until('已保存')
  expect(await own()).toMatchObject([{ name: '翻译', body: '只给译文' }])
})

it('does nothing twice when an answer is lost, and takes its own words for no other device’s', async () => {
  await page.click('新建')
  await page.type('名字', '润色')
  await page.type('场景指令', '改得通顺')
  loseAnswer('create')
  await page.click('保存')
  await page.until('可能已经生效')
  await page.click('保存')
  await page.until('已保存')
  expect(await own()).toHaveLength(2)

  await page.click('编辑')
  await page.type('场景指令', '只给译文')
  loseAnswer('update')
  await page.click('保存')
  await page.until('可能已经生效')
  await page.type('场景指令', '先给译文')
  turnAway('update')
  await page.click('保存')
  await page.until('操作太快')
  await page.click('保存')
  await page.until(() => !page.has('场景指令'))
  expect((await own()).map(({ body }) => body).sort()).toEqual(['先给译文', '逐句翻译'])

  loseAnswer('remove')
  await page.click('删除')
  await page.click('删除')
  await page.until(() => page.element.querySelectorAll('.qc-preset-row').length === 1)
  await page.until(() => !page.has('[role=dialog]'))
})
