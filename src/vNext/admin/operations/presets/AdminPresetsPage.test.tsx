// @vitest-environment jsdom
import { expect, it } from 'vitest'
import type { AdminPresetInput } from '../../../core/api/types'
import { createNetworkError } from '../../../core/errors'
import { laterAnswer } from '../../../testing/laterAnswer'
import { openTestPage } from '../../../testing/openTestPage'
import { preset } from '../../../testing/records/presets'
import { AdminPresetsPage } from './AdminPresetsPage'
import { presetDraftOf, presetInputOf } from './presetDraft'

it('a new preset whose answer was lost is sent under the same key, another one is not', async () => {
  const sent: { input: AdminPresetInput; key: string }[] = []
  const page = await openTestPage(<AdminPresetsPage />, {
    address: '/admin/presets',
    replace: {
      admin: {
        createPreset: async (input, key) => {
          sent.push({ input, key })
          throw createNetworkError()
        },
      },
    },
  })
  await page.click('新建')
  await page.type('默认模型 id（选填，须在售）', 'deepseek-v3.2')
  await page.click('.qc-dialog [aria-pressed=false]')
  await page.type('名字', ' 起名 ')
  await page.type('指令模板', '给它起三个名字：')
  await page.click('保存')
  await page.click('保存')
  await page.type('名字', '取名')
  await page.click('保存')
  // Commands have no model of their own.
  expect(sent[0]?.input).toMatchObject({ kind: 'command', name: '起名', defaultModel: null, sortOrder: 0 })
  expect(sent[1]).toEqual(sent[0])
  expect(sent[2]?.key).not.toBe(sent[0]?.key)
  expect(page.find('[role=alert]').textContent).toContain('可能已经生效')
})

it('presets are hidden one at a time', async () => {
  const shown = [preset({ id: 'a' }), preset({ id: 'b' })]
  const answer = laterAnswer<(typeof shown)[number]>()
  const asked: string[] = []
  const page = await openTestPage(<AdminPresetsPage />, {
    address: '/admin/presets',
    replace: {
      admin: {
        presets: async () => shown,
        updatePreset: (id, patch) => {
          asked.push(`${id} ${JSON.stringify(patch)}`)
          return answer.promise
        },
      },
    },
  })
  const buttons = () =>
    [...page.element.querySelectorAll('tbody button')].filter(b => b.textContent === '隐藏')
  const [first, second] = buttons()
  await page.perform(() => (first as HTMLElement).click())
  await page.perform(() => (second as HTMLElement).click())
  expect(asked).toEqual(['a {"status":"hidden"}'])
  await page.perform(() => answer.resolve(preset({ id: 'a', status: 'hidden' })))
  expect(page.toasts()).toEqual(['已隐藏，用户端不再显示'])
})

it('a preset that a colleague has deleted leaves the list with its editor', async () => {
  let shown = [preset({ id: 'a', name: '起名' }), preset({ id: 'b', name: '取名' })]
  const page = await openTestPage(<AdminPresetsPage />, {
    address: '/admin/presets',
    replace: { admin: { presets: async () => shown } },
  })
  await page.click('编辑')
  shown = shown.slice(1)
  await page.click('保存')
  await page.until('这条记录已经不在了')
  await page.click('取消')
  await page.until(() => !page.text().includes('起名'))
  expect(page.text()).toContain('取名')
})

it.each([
  ['3abc', 3],
  ['abc', 0],
  [' -2', -2],
])('the sort order "%s" is %i', (sortOrder, number) => {
  const draft = presetDraftOf(preset({ defaultModel: 'glm-5.2', sortOrder: 4 }))
  expect(presetInputOf({ ...draft, sortOrder })).toMatchObject({ sortOrder: number, defaultModel: 'glm-5.2' })
})
