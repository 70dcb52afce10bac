// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ErasurePolicy, ErasureReceipt, ErasureRequest } from '../../core/api/types'
import { createApiError, createNetworkError } from '../../core/errors'
import { isPageHeld, leavePage } from '../../shell/kit/routing/leaveGuard'
import { openTestPage } from '../../testing/openTestPage'
import { laterAnswer, openTestPart, type TestPage } from '../../testing/openTestPart'
import { AccountErasurePage } from './AccountErasurePage'
import { ErasureReceiptPage } from './ErasureReceiptPage'

const POLICY: ErasurePolicy = { notice: '说明', deleted: ['聊天'], retained: ['账单'] }
const REQUEST: ErasureRequest = {
  id: 'r1',
  userId: 'u1',
  status: 'pending',
  identityVerifiedAt: '2026-09-08T00:00:00Z',
  ownerUserId: null,
  dueAt: null,
  createdAt: '2026-09-08T00:00:00Z',
  updatedAt: '2026-09-08T00:00:00Z',
  completedAt: null,
  lastError: null,
}
const CANCELLED: ErasureRequest = { ...REQUEST, status: 'cancelled' }
const FILED = { request: REQUEST, receiptToken: 'secret', policy: POLICY }

const copied: string[] = []
Object.assign(navigator, { clipboard: { writeText: async (text: string) => void copied.push(text) } })
const open = (operations: Partial<QichuanApi['accountErasure']>) =>
  openTestPart(<AccountErasurePage />, {
    accountErasure: { get: async () => ({ request: null, policy: POLICY }), ...operations },
  })

async function fileRequest(page: TestPage, password = 'my-password') {
  await page.type('当前密码', password)
  if (!(page.find('[type=checkbox]') as HTMLInputElement).checked) await page.click('[type=checkbox]')
  await page.click('验证身份并申请注销')
}

it('keeps the user on the page until the receipt is in their hands', async () => {
  const answer = laterAnswer<typeof FILED>()
  const page = await open({ request: () => answer.promise })
  await fileRequest(page)
  expect([isPageHeld(), page.has('返回')]).toEqual([true, false])
  await page.perform(() => answer.resolve(FILED))
  expect([isPageHeld(), page.has('返回'), page.has('注销回执查询')]).toEqual([true, false, false])
  // The sign-in runs out, and the same user comes back.
  const comeBack = async () => {
    await page.show(null)
    await page.show(<AccountErasurePage />)
  }
  page.replace({ accountErasure: { get: async () => ({ request: REQUEST, policy: POLICY }) } })
  await comeBack()
  expect(isPageHeld()).toBe(true)
  await page.click('复制回执')
  expect(copied.at(-1)).toMatch(/^栖川注销回执\n申请编号: r1\n回执密钥: secret\n.+\n$/)
  expect([isPageHeld(), page.has('返回'), page.has('注销回执查询')]).toEqual([false, true, true])
  await comeBack()
  expect(page.has('复制回执')).toBe(false)
})

it('asks again with the same key, so that a lost answer still brings the receipt', async () => {
  const offline = createApiError({ code: 'NETWORK_ERROR', message: '没有网络', retryable: true })
  const request = vi.fn<QichuanApi['accountErasure']['request']>().mockRejectedValue(offline)
  const page = await open({ request })
  await fileRequest(page, 'mistyped')
  expect(page.text()).toContain('可能已经生效')
  // The backend has filed it, and the page hears of it.
  page.replace({ accountErasure: { get: async () => ({ request: REQUEST, policy: POLICY }) } })
  await fileRequest(page)
  expect(page.text()).toMatch(/等待领取.+没有收到回执/)
  request.mockResolvedValue(FILED)
  await page.click('验证身份并申请注销')
  expect([page.has('复制回执'), page.has('验证身份并申请注销')]).toEqual([true, false])
  const [other, first, second] = request.mock.calls.map(([, key]) => key)
  expect(second).toBe(first)
  expect(other).not.toBe(first)
})

it('files another request once the one without an answer was taken back', async () => {
  const page = await openTestPage(<AccountErasurePage />, { role: 'user' })
  const { request } = page.api.accountErasure
  const answers: (typeof request)[] = [
    async (...filed) => {
      await request(...filed)
      throw createNetworkError()
    },
  ]
  page.replace({ accountErasure: { request: (...filed) => (answers.shift() ?? request)(...filed) } })
  await page.until(() => page.has('当前密码'))
  await fileRequest(page)
  await page.until('没有收到回执')
  await page.click('取消注销申请')
  await page.click('取消申请')
  await page.until('申请已取消')
  await fileRequest(page)
  await page.until(() => page.has('复制回执'))
  expect((await page.api.accountErasure.get()).request?.status).toBe('pending')
})

it('never turns a question about leaving into one that gives up the receipt', async () => {
  const answer = laterAnswer<typeof FILED>()
  const page = await open({ request: () => answer.promise })
  await fileRequest(page)
  await page.perform(() => leavePage(() => {}))
  expect(page.has('仍要离开')).toBe(true)
  await page.perform(() => answer.resolve(FILED))
  expect([page.has('仍要离开'), isPageHeld()]).toEqual([false, true])
})

it('shows the request that another tab has made, so that it can be taken back', async () => {
  const get = vi
    .fn()
    .mockResolvedValueOnce({ request: null, policy: POLICY })
    .mockResolvedValue({ request: REQUEST, policy: POLICY })
  const refusal = createApiError({ code: 'ERASURE_ALREADY_REQUESTED', message: '已有申请', status: 409 })
  const page = await open({ get, request: () => Promise.reject(refusal) })
  await fileRequest(page)
  expect(page.text()).toContain('已有申请')
  expect(page.has('取消注销申请')).toBe(true)
})

it.each([
  ['an answer', async () => ({ request: CANCELLED })],
  ['none', () => Promise.reject(createApiError({ code: 'NETWORK_ERROR', message: '没有网络' }))],
])('takes back an open request together with its receipt, with %s', async (_, cancel) => {
  const page = await open({ request: async () => FILED, cancel })
  await fileRequest(page)
  page.replace({ accountErasure: { get: async () => ({ request: CANCELLED, policy: POLICY }) } })
  await page.click('取消注销申请')
  await page.click('取消申请')
  expect([isPageHeld(), page.has('复制回执')]).toEqual([false, false])
  expect((page.find('[type=checkbox]') as HTMLInputElement).checked).toBe(false)
})

it('keeps the receipt in sight when a reading from before the request comes late', async () => {
  const late = laterAnswer<ErasureReceipt>()
  const get = vi
    .fn<() => Promise<ErasureReceipt>>()
    .mockResolvedValueOnce({ request: REQUEST, policy: POLICY })
    .mockReturnValue(late.promise)
  const page = await open({
    get,
    cancel: async () => ({ request: CANCELLED }),
    request: async () => ({ ...FILED, request: { ...REQUEST, id: 'r2' } }),
  })
  await page.click('取消注销申请')
  await page.click('取消申请')
  await fileRequest(page)
  await page.perform(() => late.resolve({ request: CANCELLED, policy: POLICY }))
  expect([page.has('复制回执'), isPageHeld(), page.has('验证身份并申请注销')]).toEqual([true, true, false])
})

it.each([
  ['pending', ['刷新进度', '取消注销申请']],
  ['erasing', ['刷新进度']],
  ['failed', ['刷新进度']],
  ['completed', []],
  ['cancelled', ['验证身份并申请注销']],
] as const)('offers what a request that is %s allows', async (status, expected) => {
  const page = await open({ get: async () => ({ request: { ...REQUEST, status }, policy: POLICY }) })
  const offered = ['刷新进度', '取消注销申请', '验证身份并申请注销'].filter(page.has)
  expect(offered).toEqual(expected)
})

it('finds a request again by its receipt alone, without a sign-in', async () => {
  const page = await openTestPage(<ErasureReceiptPage />, { role: 'user' })
  const { request, receiptToken } = await page.api.accountErasure.request(
    { currentPassword: 'x', acknowledgeRetention: true },
    'key',
  )
  await page.type('申请编号', ` ${request.id} `)
  await page.type('回执密钥', 'wrong')
  await page.click('查询回执')
  await page.until('注销回执不存在')
  await page.type('回执密钥', receiptToken)
  await page.click('查询回执')
  await page.until('等待领取')
  expect(location.hash + JSON.stringify({ ...localStorage, ...sessionStorage })).not.toContain(receiptToken)
})
