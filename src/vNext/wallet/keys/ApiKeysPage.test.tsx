// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { createApiError, createNetworkError } from '../../core/errors'
import { laterAnswer } from '../../testing/laterAnswer'
import { openTestPage } from '../../testing/openTestPage'
import type { TestPage } from '../../testing/openTestPart'
import { apiKey } from '../../testing/records/apiKeys'
import { ApiKeysPage } from './ApiKeysPage'

/**
 * An error that the server itself answered with, in contrast to createNetworkError, which stands
 * for an answer that never arrived.
 */
const refusal = (code: string, status?: number) =>
  createApiError({ code, status, message: `refused: ${code}`, retryable: true })

/**
 * Opens the page and waits for the bulk control, since the key list is drawn later than the rest
 * of the page. What is passed in replaces the default options of the test page.
 */
async function openKeys(replace: Parameters<typeof openTestPage>[1] = {}) {
  const page = await openTestPage(<ApiKeysPage />, { address: '/keys', ...replace })
  await page.until(() => page.has('批量管理'))
  return page
}

/** Makes a key whose answer never comes. */
async function createInDoubt(page: TestPage, name: string) {
  const { create } = page.api.apiKeys
  // Holds a single failing answer. The first create takes it with shift(), and from then on the
  // list is empty and calls go to the original create, so a second try gets a real answer.
  const answers: (typeof create)[] = [
    async (...request) => {
      // The key is made before the error is thrown: the test server has it while the page cannot
      // know.
      await create(...request)
      throw createNetworkError()
    },
  ]
  page.replace({ apiKeys: { create: (...request) => (answers.shift() ?? create)(...request) } })
  await page.click('创建')
  await page.type('名称', name)
  await page.click('.qc-sheet-do button')
  await page.until('再试一次也只会生效一次')
}

it('a new key whose first answer was lost is made once, and its secret not lost by a stray press', async () => {
  const page = await openKeys()
  // Counts how often the name stands on the page: splitting at it gives one piece more than there
  // are occurrences.
  const listed = () => page.text().split('浇水').length - 1
  await page.click('创建')
  // Without a name nothing is sent, and the field asks for one.
  await page.click('.qc-sheet-do button')
  expect(document.activeElement).toBe(page.find('名称'))
  await page.click('关闭')
  await createInDoubt(page, '浇水')
  // Another one made meanwhile does not forget it.
  await page.type('名称', '收信')
  // This sends a different name, so it makes a key of its own and leaves the one in doubt
  // unsettled.
  await page.click('.qc-sheet-do button')
  await page.until('Key 已创建')
  await page.click('我已保存，关闭')
  await page.click('仍然关闭')
  // The key is listed although its own answer was lost.
  expect(listed()).toBe(1)
  await page.click('创建')
  await page.type('名称', '浇水')
  await page.click('.qc-sheet-do button')
  await page.until('Key 已创建')
  // Still one: asking again under the same name gave back the earlier key with its secret instead
  // of making a second.
  expect(listed()).toBe(1)
  const secret = page.find('.qc-secret code').textContent

  // The sign-in runs out, and the same user comes back.
  await page.show(null)
  // Drawing nothing and then the page again unmounts every component, so the secret has to be held
  // outside their local state.
  await page.show(<ApiKeysPage />)
  expect(page.find('.qc-secret code').textContent).toBe(secret)

  // Escape must leave the sheet open, or the button pressed next would not be there. That button
  // in turn only raises a question, and cancelling it keeps the secret in view.
  await page.press('Escape')
  await page.click('我已保存，关闭')
  expect(page.has('仍然关闭')).toBe(true)
  await page.click('取消')
  expect(document.body.textContent).toContain(secret)
  await page.click('我已保存，关闭')
  await page.click('仍然关闭')
  await page.until(() => !document.body.textContent.includes(secret))
  // The secret outlives the page in memory alone; neither browser storage may contain it.
  expect(JSON.stringify({ ...localStorage, ...sessionStorage })).not.toContain(secret)
  // Once the closing is confirmed the secret is forgotten, so coming back must not show it again.
  await page.show(null)
  await page.show(<ApiKeysPage />)
  expect(page.has('.qc-secret')).toBe(false)
})

it('a key that was being made when the page went away is written on, and made once', async () => {
  const page = await openKeys()
  await createInDoubt(page, '浇水')
  await page.show(null)
  await page.show(<ApiKeysPage />)
  await page.until(() => page.has('名称'))
  // The sheet is open again with the typed name, so the next press repeats the same request rather
  // than starting a new one.
  expect(page.find('名称')).toHaveProperty('value', '浇水')
  await page.click('.qc-sheet-do button')
  await page.until('Key 已创建')
  const keys = await page.api.apiKeys.list()
  expect(keys.filter(({ name }) => name === '浇水')).toHaveLength(1)
})

it('a key of which no answer told can be deleted and made anew', async () => {
  const page = await openKeys()
  await createInDoubt(page, '浇水')
  await page.click('关闭')
  // Read before the deletion, to compare its id with that of the later key.
  const [made] = await page.api.apiKeys.list()
  await page.click('删除「浇水」')
  await page.click('删除')
  await page.until('已删除')
  await page.click('创建')
  // Nothing is typed here: the form still holds the name from the attempt in doubt.
  await page.click('.qc-sheet-do button')
  await page.until('Key 已创建')
  const [anew] = await page.api.apiKeys.list()
  // Same name but another id: after the deletion, the retry must not be answered with the key that
  // is gone.
  expect([anew?.name, anew?.id === made?.id]).toEqual(['浇水', false])
})

it('many keys are disabled one by one; what fails is counted and stays as it is', async () => {
  // 'a' starts out disabled, so it is chosen below but needs no request.
  const keys = ['a', 'b', 'c'].map(id => apiKey({ id, name: id, status: id === 'a' ? 'disabled' : 'active' }))
  const asked: string[] = []
  const page = await openKeys({
    replace: {
      apiKeys: {
        list: async () => keys,
        disable: async id => {
          asked.push(id)
          if (id === 'b') throw refusal('CONFLICT', 409)
        },
      },
    },
  })
  await page.click('批量管理')
  for (const { name } of keys) await page.click(`选择「${name}」`)
  await page.click('停用所选')
  // The first press opens the question, the second confirms it; both buttons carry the same words.
  await page.click('停用所选')
  await page.until('已停用 1 把（1 把失败）')
  // 'a' was skipped, and the refusal for 'b' did not keep 'c' from being asked.
  expect(asked).toEqual(['b', 'c'])
  expect(page.has('重新启用')).toBe(true)
  // One of three is active: 'a' was disabled before, 'c' is now, 'b' stayed as it was. The
  // replaced list still returns 'c' as active, so this count has to come from the change itself.
  expect(page.text()).toContain('1 / 3 把')
  // A copy from before would show the stopped key as running on the next visit.
  expect(Object.keys(localStorage).filter(key => key.endsWith('.apikeys'))).toEqual([])

  // What a filter hides is no longer chosen, also when the filter goes.
  await page.type('搜索名称或密钥前后缀', 'b')
  await page.type('搜索名称或密钥前后缀', '')
  // Filtering by 'b' hid 'a' and 'c' and dropped them from the choice; clearing the filter does
  // not bring them back.
  expect(page.text()).toContain('已选 1 把')
})

it('of many keys one without an answer is counted once it is known', async () => {
  const keys = ['a', 'b'].map(id => apiKey({ id, name: id, status: 'active' }))
  const disabled = new Set<string>()
  // Builds its answer from the set at each call, so reading the list again reveals a change whose
  // own answer was lost.
  const list = async () =>
    keys.map(key => (disabled.has(key.id) ? { ...key, status: 'disabled' as const } : key))
  const page = await openKeys({
    replace: {
      apiKeys: {
        list,
        disable: async id => {
          // Recorded before the error is thrown: 'a' really is disabled, though its request seems
          // to fail.
          disabled.add(id)
          if (id === 'a') throw createNetworkError()
        },
      },
    },
  })
  await page.click('批量管理')
  for (const { name } of keys) await page.click(`选择「${name}」`)
  await page.click('停用所选')
  await page.click('停用所选')
  await page.until('再试一次也只会生效一次')
  // Both keys already show as disabled here, while the message still asks for another try.
  expect(page.text()).toContain('0 / 2 把')
  await page.click('停用所选')
  // The second try reports both, including 'a', whose first answer never came.
  await page.until('已停用 2 把 Key')
})

it('a change that ends after the page was left is seen on the way back', async () => {
  const key = apiKey({ status: 'disabled' })
  const answer = laterAnswer<typeof key>()
  // Both visits share this object, and with it the one pending answer. The list keeps returning
  // the disabled key, so the final count can come only from that answer.
  const replace = { apiKeys: { list: async () => [key], enable: () => answer.promise } }
  const left = await openKeys({ replace })
  await left.click('重新启用')
  // The page is closed while the request is still under way.
  await left.close()
  const page = await openKeys({ replace })
  expect(page.text()).toContain('0 / 1 把')
  // Resolved only now, after the second visit has shown the old state; the call begun by the
  // closed page must reach the new one.
  answer.resolve({ ...key, status: 'active' })
  await page.until('1 / 1 把')
})

it('of several keys each secret that there is can be copied, and the others are told apart', async () => {
  const keys = ['a', 'b', 'c'].map(id => apiKey({ id, name: id }))
  const page = await openKeys({
    replace: {
      apiKeys: {
        list: async () => keys,
        reveal: async id => {
          if (id === 'b') throw refusal('SECRET_NOT_RECOVERABLE', 404)
          if (id === 'c') throw refusal('SERVER_ERROR', 500)
          // The answer carries another name on purpose: the copied line must use the name from the
          // list, giving 'a', a tab and 's1'.
          return { ...apiKey({ id, name: 'renamed' }), secret: 's1' }
        },
      },
    },
  })
  await page.click('批量管理')
  for (const { name } of keys) await page.click(`选择「${name}」`)
  await page.click('复制所选')
  await page.until('1 把为旧密钥，轮换后可复制')
  expect(page.find('textarea')).toHaveProperty('value', 'a\ts1')
  // 'b' counts as an old key that needs rotation, while 'c' is reported by name as a failed read.
  expect(document.body.textContent).toContain('1 把读取失败：c')
})

it('a key whose secret was not kept is offered for rotation', async () => {
  const page = await openKeys()
  // Copying a key without a recoverable secret leads to the offer to rotate it, and the rotation
  // then shows a new one.
  await page.click('复制密钥')
  await page.until('轮换后即可随时查看新密钥')
  await page.click('去轮换')
  await page.click('轮换')
  await page.until('Key 已轮换')
  expect(page.find('.qc-secret code').textContent).toMatch(/^qc_live_/)
})
