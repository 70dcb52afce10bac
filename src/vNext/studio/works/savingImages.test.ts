import 'fake-indexeddb/auto'
import { beforeEach, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { createApiError } from '../../core/errors'
import * as library from '../../core/storage/imageLibrary'
import { galleryImage } from '../../testing/records/works'
import { compositeMaskedEdit } from './maskedComposite'
import { removeWork } from './removeWork'
import { saveGeneratedImageToLibrary } from './saveGeneratedImage'
import { syncImage } from './syncImage'

vi.mock('./maskedComposite')
vi.mock('../../core/storage/imageLibrary', { spy: true })

const EDIT = { base: 'base', overlay: 'paint' }
const FINISHED = { dataUrl: 'data:image/jpeg;base64,AAAA', width: 30, height: 40 }
const image = galleryImage({ id: 'a' })

let fetched = 0
let userId = ''
const api = {
  images: {
    content: async () => {
      fetched += 1
      return new Blob(['model'], { type: 'image/png' })
    },
    sync: async (id: string, body?: object) => ({ ...image, id: body ? `${id} synced` : id }),
  },
} as unknown as QichuanApi

const records = async () =>
  (await library.listLocalImages(userId)).map(({ id, size, finalized, pasteFailed, sourceImageId }) => ({
    id,
    ...(finalized && { finalized: size }),
    ...(pasteFailed && { pasteFailed }),
    ...(sourceImageId && { sourceImageId }),
  }))

beforeEach(() => {
  fetched = 0
  userId = crypto.randomUUID()
  vi.mocked(compositeMaskedEdit).mockResolvedValue(FINISHED)
  vi.mocked(library.readBlobAsDataUrl).mockResolvedValue(FINISHED.dataUrl)
})

it('fetches a picture once for everyone who wants it saved, and not again', async () => {
  const save = () => saveGeneratedImageToLibrary(userId, api, image)
  expect(await Promise.all([save(), save()])).toEqual(Array(2).fill({ saved: true, pasteFailed: false }))
  expect(await save()).toMatchObject({ saved: true })
  expect(fetched).toBe(1)
})

it('finishes a masked edit that was saved as a plain picture first, even at the same time', async () => {
  const [, edited] = await Promise.all([
    saveGeneratedImageToLibrary(userId, api, image),
    saveGeneratedImageToLibrary(userId, api, image, EDIT),
  ])
  expect(edited).toEqual({ saved: true, pasted: FINISHED.dataUrl, pasteFailed: false })
  expect(await records()).toEqual([{ id: 'a', finalized: '30x40' }])
})

it('keeps the picture of the model where it cannot be pasted in', async () => {
  vi.mocked(compositeMaskedEdit).mockResolvedValue(null)
  expect(await saveGeneratedImageToLibrary(userId, api, image, EDIT)).toEqual({
    saved: true,
    pasteFailed: true,
  })
  expect(await records()).toEqual([{ id: 'a', pasteFailed: true }])
})

it('takes over what a sync has made although its answer was lost', async () => {
  await saveGeneratedImageToLibrary(userId, api, image, EDIT)
  const copies: object[] = []
  const sync = vi.fn(async () => {
    copies.push({ ...image, id: 'b', sourceImageId: 'a' })
    throw createApiError({ code: 'SERVER_ERROR', message: '', status: 502 })
  })
  const list = vi.fn(async () => ({ items: copies }))
  const behindGateway = { images: { ...api.images, sync, list } } as unknown as QichuanApi
  // The first time not even the list can be reached.
  list.mockResolvedValueOnce({ items: [] }).mockRejectedValueOnce(new Error())
  await expect(syncImage(behindGateway, userId, 'a')).rejects.toThrow()
  expect((await syncImage(behindGateway, userId, 'a')).id).toBe('b')
  expect(sync).toHaveBeenCalledOnce()
  expect(await records()).toMatchObject([{ id: 'b', sourceImageId: 'a' }])
})

it.each([
  ['is gone', 404, true],
  ['is still there', 200, false],
])('knows a picture removed whose answer was lost when it %s', async (_, status, isRemoved) => {
  const remove = () => Promise.reject(createApiError({ code: 'SERVER_ERROR', message: '', status: 504 }))
  const openContent = async () => {
    if (status === 404) throw createApiError({ code: 'NOT_FOUND', message: '', status })
    return { discard: async () => {} }
  }
  const behindGateway = { images: { remove, openContent } } as unknown as QichuanApi
  const outcome = removeWork(behindGateway, 'a').then(
    () => true,
    () => false,
  )
  expect(await outcome).toBe(isRemoved)
})

it('lets the only finished copy go only when its new record is stored', async () => {
  await saveGeneratedImageToLibrary(userId, api, image, EDIT)
  vi.mocked(library.saveLocalImages).mockResolvedValueOnce(false)
  expect((await syncImage(api, userId, 'a')).id).toBe('a synced')
  expect(await records()).toEqual([{ id: 'a', finalized: '30x40' }])

  await syncImage(api, userId, 'a')
  expect(await records()).toMatchObject([{ id: 'a synced', sourceImageId: 'a' }])
})
