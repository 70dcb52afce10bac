// @vitest-environment jsdom
import 'fake-indexeddb/auto'
import { beforeEach, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ImageGeneration, ImageGenerationInput } from '../../core/api/types'
import { demoAuthResult } from '../../core/demo/session'
import { createApiError } from '../../core/errors'
import { readImageDelivery } from '../../core/storage/deliveries'
import { listLocalImages } from '../../core/storage/imageLibrary'
import { listGenerationTasks, resetGenerationTaskState } from '../../shell/kit/inbox'
import { laterAnswer } from '../../testing/laterAnswer'
import { openTestPage } from '../../testing/openTestPage'
import { galleryImage } from '../../testing/records/works'
import type { Operations } from '../../testing/replaceableBackend'
import { claimImages, settleImageTask } from '../works/finishedImages'
import { createImageForm } from './createImageForm'
import { ImageStudioPage } from './ImageStudioPage'
import { imageDeskOf } from './imageDesk'
import { createImageOrder } from './imageOrder'

const userId = demoAuthResult.user.id
const wallet = { availableMicrounits: 9_000_000 } as ImageGeneration['wallet']
const answer = (id: string, prompt: string): ImageGeneration => ({
  requestId: id,
  items: [galleryImage({ id, prompt, createdAt: new Date().toISOString() })],
  usage: { costMicrounits: 300_000, imageCount: 1 },
  wallet,
})

/** The studio over a backend whose generations the test answers itself. */
async function openStudio(images: Operations['images'] = {}) {
  const requests: { body: ImageGenerationInput; key: string; tasks: string[]; count?: number }[] = []
  let next = laterAnswer<ImageGeneration>()
  const page = await openTestPage(<ImageStudioPage />, {
    address: '/images',
    replace: {
      images: {
        generate: async (body, key, signal) => {
          const delivery = await readImageDelivery(userId, key)
          requests.push({
            body,
            key,
            tasks: listGenerationTasks(userId).map(({ id }) => id),
            ...(delivery && { count: delivery.count }),
          })
          next = laterAnswer<ImageGeneration>()
          signal?.addEventListener('abort', () => next.reject(new DOMException('gone', 'AbortError')))
          return next.promise
        },
        content: async () => new Blob(['bytes'], { type: 'image/png' }),
        ...images,
      },
    },
  })
  await page.until(() => page.has('画面描述'))
  return {
    ...page,
    requests,
    answer: (result: ImageGeneration) => page.perform(() => next.resolve(result)),
    fail: (status: number | undefined, code: string) =>
      page.perform(() => next.reject(createApiError({ code, status, message: '出错了', retryable: true }))),
    press: async (name: string) => {
      const before = requests.length
      await page.click(name)
      await page.until(() => requests.length > before)
    },
  }
}

beforeEach(() => {
  resetGenerationTaskState()
  URL.createObjectURL = () => 'blob:picture'
  URL.revokeObjectURL = () => {}
  Element.prototype.scrollIntoView = () => {}
})

it('asks for nothing that it could not find again, and shows, keeps and settles what comes', async () => {
  const studio = await openStudio()
  await studio.type('画面描述', ' 江边 ')
  await studio.press('生成')
  const [request] = studio.requests
  expect(request).toMatchObject({ body: { prompt: '江边', n: 1 }, tasks: [request?.key], count: 1 })
  expect(studio.text()).toContain('正在理解描述…')

  await studio.answer(answer('made', '江边'))
  await studio.until('本次生成结果')
  expect(studio.toasts()).toContain('已生成 1 张 · 扣费 ¥0.30')
  await studio.until(() => listGenerationTasks(userId).length === 0)
  expect((await listLocalImages(userId)).map(({ id }) => id)).toContain('made')

  // The same words again are a new wish.
  await studio.press('生成')
  expect(studio.requests[1]?.key).not.toBe(request?.key)
})

it('repeats a request of unknown outcome under its key, and never says that it was free', async () => {
  const studio = await openStudio()
  await studio.type('画面描述', '江边')
  await studio.press('生成')
  await studio.fail(undefined, 'NETWORK_ERROR')
  expect(studio.text()).toContain('结果未确认')
  await studio.press('重试')
  await studio.fail(409, 'IDEMPOTENCY_IN_PROGRESS')
  expect(studio.text()).toContain('结果未确认')
  const [first, second] = studio.requests
  expect(second).toEqual(first)
  expect(listGenerationTasks(userId)).toHaveLength(1)
  expect(await readImageDelivery(userId, first?.key ?? '')).not.toBeNull()

  // After a reload of the page too.
  await studio.show(null)
  await studio.show(<ImageStudioPage />)
  await studio.until(() => studio.has('画面描述'))
  expect(studio.text()).toContain('结果未确认')
  expect(studio.text()).not.toContain('已等待')
  await studio.press('重试')
  expect(studio.requests[2]?.key).toBe(first?.key)
  await studio.fail(400, 'PROMPT_BLOCKED')
  expect(studio.text()).toContain('本次未扣费')
  expect(listGenerationTasks(userId)).toEqual([])
})

it('goes on while the page is closed, and is there again when one comes back', async () => {
  const studio = await openStudio()
  await studio.type('画面描述', '江边')
  await studio.press('生成')
  await studio.show(null)
  await studio.show(<ImageStudioPage />)
  await studio.until('正在理解描述…')
  expect(studio.requests).toHaveLength(1)

  await studio.show(null)
  await studio.answer(answer('away', '江边'))
  await studio.until(() => listGenerationTasks(userId).length === 0)
  expect((await listLocalImages(userId)).map(({ id }) => id)).toContain('away')
})

it('takes the pictures for the answer that got lost, and the same words again for a new wish', async () => {
  const studio = await openStudio()
  await studio.type('画面描述', '江边')
  await studio.press('生成')
  const lost = studio.requests[0]?.key ?? ''
  // Another tab has found them.
  claimImages(userId, lost, [{ id: 'found' }])
  settleImageTask(userId, lost)
  await studio.fail(undefined, 'NETWORK_ERROR')
  await studio.until(() => !studio.text().includes('结果未确认'))
  await studio.type('画面描述', '江边')
  await studio.press('生成')
  expect(studio.requests[1]?.key).not.toBe(lost)
})

it('shows after a reload what was asked for before it, and does not offer to buy it again', async () => {
  const before = createImageForm({ userId, say() {} })
  before.set({ prompt: '江边' })
  const never = { images: { generate: () => new Promise(() => {}) } } as unknown as QichuanApi
  const desk = imageDeskOf(never, userId)
  desk.open({ save: async () => true, onStart() {}, onDone() {}, onFound() {} })
  void desk.start(createImageOrder(before.store.getState(), true), [])
  await vi.waitFor(() => expect(listGenerationTasks(userId)).toHaveLength(1))

  const made = answer('made', '江边').items
  const studio = await openStudio({ list: async () => ({ items: made, nextCursor: null }) })
  await studio.until('本次生成结果')
  expect(studio.find('画面描述')).toHaveProperty('value', '')
  expect(studio.find('生成')).toHaveProperty('disabled', true)
})

it('buys nothing when the picture of an edit example did not load', async () => {
  vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'))
  const studio = await openStudio()
  await studio.click('.qc-insp-head')
  await studio.click('改图')
  await studio.click('.qc-insp-list button')
  expect(studio.toasts()).toEqual(['图片处理失败，请重试'])
  expect(studio.find('textarea')).toHaveProperty('value', '')
})
