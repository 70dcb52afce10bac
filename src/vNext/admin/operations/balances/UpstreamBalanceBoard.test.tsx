// @vitest-environment jsdom
import { expect, it } from 'vitest'
import type { UpstreamBalance } from '../../../core/api/types'
import { createApiError } from '../../../core/errors'
import { laterAnswer } from '../../../testing/laterAnswer'
import { openTestPart } from '../../../testing/openTestPart'
import { upstreamBalance } from '../../../testing/records/wallet'
import { UpstreamBalanceBoard } from './UpstreamBalanceBoard'

const failure = (status?: number) =>
  createApiError({ code: status ? 'ANY' : 'NETWORK_ERROR', status, message: `failed ${status}` })
const source = (id: string, vary: Partial<UpstreamBalance> = {}) =>
  upstreamBalance({ id, name: id, lastError: null, ...vary })

async function add(page: Awaited<ReturnType<typeof openTestPart>>, name: string) {
  await page.click('添加上游账户')
  await page.type('名称', name)
  await page.click('添加')
}

it('a source is sent again under its key until the backend has answered', async () => {
  const answers = [failure(), failure(409), null]
  const keys: string[] = []
  const page = await openTestPart(<UpstreamBalanceBoard />, {
    admin: {
      upstreamBalances: async () => [],
      createUpstreamBalance: async ({ name }, key) => {
        keys.push(key)
        const answer = answers.shift()
        if (answer) throw answer
        return source('new', { name })
      },
    },
  })
  await page.click('管理')
  await add(page, '新站')
  // The answer was lost, and the editor closed and opened anew.
  await page.press('Escape')
  await page.click('放弃')
  await add(page, '新站')
  await page.click('添加')
  expect(keys[1]).toBe(keys[0])
  expect(keys[2]).not.toBe(keys[0])
  expect(page.has('添加上游账户')).toBe(true)
  expect(page.text()).toContain('新站')
})

it.each([
  ['over a list', true],
  ['after the list could not be read', false],
])('a refresh that began before a source was added does not take it away: %s', async (_, wasRead) => {
  const refresh = laterAnswer<UpstreamBalance[]>()
  let reads = 0
  const stored = [source('甲站', { lastError: '502' }), source('手记', { kind: 'manual', lastError: '旧' })]
  const page = await openTestPart(<UpstreamBalanceBoard />, {
    admin: {
      upstreamBalances: async () => {
        if (reads++ === 0 && !wasRead) throw failure(502)
        return [...stored]
      },
      refreshUpstreamBalances: () => refresh.promise,
      createUpstreamBalance: async () => {
        stored.push(source('新站'))
        return source('新站')
      },
    },
  })
  await page.click('刷新')
  await page.click('管理')
  await add(page, '新站')
  await page.perform(() => refresh.resolve(stored.slice(0, 2)))
  expect(page.text()).toContain('新站')
  // Records kept by hand are never read, so that none of them can fail.
  expect(page.toasts()).toContain('已刷新，1 个源拉取失败')
})

it('a failed refresh turns every figure into an old one; a failed first read is no empty list', async () => {
  let isDown = true
  const page = await openTestPart(<UpstreamBalanceBoard />, {
    admin: {
      upstreamBalances: async () => {
        if (isDown) throw failure(502)
        return [source('甲站')]
      },
      refreshUpstreamBalances: async () => {
        throw failure(504)
      },
    },
  })
  expect(page.text()).toContain('failed 502')
  expect(page.text()).not.toContain('还没有登记上游账户')
  isDown = false
  await page.click('重试')
  expect(page.text()).not.toContain('旧值')
  await page.click('刷新')
  expect(page.text()).toContain('刷新失败，以下为旧值：failed 504')
  expect(page.text()).toContain('¥103.0875（旧值）')
})

it('a balance that is read while the editor is open shows in it, and is not sent back', async () => {
  const refresh = laterAnswer<UpstreamBalance[]>()
  const sent: unknown[] = []
  const page = await openTestPart(<UpstreamBalanceBoard />, {
    admin: {
      upstreamBalances: async () => [source('甲站', { amountMicrounits: 10_000_000 })],
      refreshUpstreamBalances: () => refresh.promise,
      updateUpstreamBalance: async (_, { name, amountMicrounits }) => {
        sent.push([name, amountMicrounits])
        return source('甲站')
      },
    },
  })
  await page.click('刷新')
  await page.click('管理')
  await page.click('编辑')
  await page.type('名称', '乙站')
  await page.perform(() => refresh.resolve([source('甲站', { amountMicrounits: 7_000_000 })]))
  expect(page.find('余额（手动校准，可空）')).toMatchObject({ value: '7' })
  await page.click('保存')
  expect(sent).toEqual([['乙站', undefined]])
})
