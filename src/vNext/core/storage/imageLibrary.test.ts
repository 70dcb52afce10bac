import 'fake-indexeddb/auto'
import { set } from 'idb-keyval'
import { afterEach, describe, expect, it, vi } from 'vitest'
import {
  forgetImageDelivery,
  imageDeliveryKey,
  imageDeliveryStore,
  pendingImageDeliveries,
  purgeImageDeliveries,
  readImageDelivery,
  registerImageDelivery,
} from './deliveries'
import {
  deleteLocalImage,
  imageLibraryStore,
  listLocalImages,
  MASK_EDIT_PROMPT_PREFIX,
  readLocalImageBlob,
  sameAspectRatio,
  saveLocalImages,
  stripMaskEditPrefix,
  toLocalImageRecord,
} from './imageLibrary'

const HOUR = 3_600_000
const record = (id: string, createdAt: string) =>
  toLocalImageRecord(
    {
      id,
      url: '/x',
      prompt: `${MASK_EDIT_PROMPT_PREFIX}加一只猫`,
      modelId: 'm',
      size: '10x10',
      costMicrounits: 0,
      createdAt,
      syncedAt: null,
      expiresAt: createdAt,
    },
    new Blob(['bytes']),
  )

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

describe('works library', () => {
  it('lists the newest first, equal times by id, and leaves broken entries out', async () => {
    const records = [record('a', '2026-09-08'), record('b', '2026-09-08'), record('c', '2026-09-09')]
    expect(await saveLocalImages('u1', records)).toBe(true)
    await set('meta.broken', { id: 'broken' }, imageLibraryStore('u1'))
    expect((await listLocalImages('u1')).map(({ id }) => id)).toEqual(['c', 'b', 'a'])
    expect((await listLocalImages('u1'))[0]).toMatchObject({ prompt: '加一只猫', mime: 'image/png' })
    expect(await listLocalImages('u2')).toEqual([])

    expect(await (await readLocalImageBlob('u1', 'a'))?.text()).toBe('bytes')
    expect(await deleteLocalImage('u1', 'a')).toBe(true)
    expect(await readLocalImageBlob('u1', 'a')).toBeNull()
  })

  it('stores nothing of a batch that fails', async () => {
    const unstorable = { ...record('bad', '2026-09-08'), blob: (() => {}) as unknown as Blob }
    expect(await saveLocalImages('u3', [record('good', '2026-09-08'), unstorable])).toBe(false)
    expect(await listLocalImages('u3')).toEqual([])
  })

  it('is there again after the system has closed its database', async () => {
    const opening = vi.spyOn(indexedDB, 'open')
    await saveLocalImages('u4', [record('a', '2026-09-08')])
    opening.mock.results[0]?.value.result.close()
    expect(await listLocalImages('u4')).toHaveLength(1)
  })

  it('answers plainly without an object database', async () => {
    expect(await saveLocalImages('u1', [])).toBe(true)
    vi.stubGlobal('indexedDB', undefined)
    expect(await saveLocalImages('u1', [])).toBe(false)
    expect(await listLocalImages('u1')).toEqual([])
    expect(await deleteLocalImage('u1', 'a')).toBe(false)
  })
})

describe('pending deliveries', () => {
  it('last for the page, and for a day on the device', async () => {
    vi.useFakeTimers({ toFake: ['Date'] })
    await registerImageDelivery('u1', 'r1', { edit: null, count: 2 })
    vi.advanceTimersByTime(25 * HOUR)
    expect(await readImageDelivery('u1', 'r1')).toEqual({ edit: null, count: 2 })
    pendingImageDeliveries.clear()
    expect(await readImageDelivery('u1', 'r1')).toBeNull()

    await registerImageDelivery('u1', 'r1', { edit: null, count: 1 })
    pendingImageDeliveries.clear()
    vi.advanceTimersByTime(23 * HOUR)
    expect(await readImageDelivery('u1', 'r1')).toEqual({ edit: null, count: 1 })
    await forgetImageDelivery('u1', 'r1')
    expect(await readImageDelivery('u1', 'r1')).toBeNull()
  })

  it('are purged for u1 without touching u10', async () => {
    await registerImageDelivery('u1', 'r', { edit: null, count: 1 })
    await registerImageDelivery('u10', 'r', { edit: null, count: 1 })
    await set('unreadable', {}, imageDeliveryStore())
    await purgeImageDeliveries('u1')
    expect([...pendingImageDeliveries.keys()]).toEqual([imageDeliveryKey('u10', 'r')])
    pendingImageDeliveries.clear()
    expect(await readImageDelivery('u1', 'r')).toBeNull()
    expect(await readImageDelivery('u10', 'r')).toEqual({ edit: null, count: 1 })
  })
})

it('strips the mask instruction only from the start', () => {
  expect(stripMaskEditPrefix(`画：${MASK_EDIT_PROMPT_PREFIX}`)).toBe(`画：${MASK_EDIT_PROMPT_PREFIX}`)
})

it.each([
  [1000, 500, 1010, 500, true],
  [1000, 500, 1030, 500, false],
  [0, 500, 1000, 500, false],
])('sameAspectRatio(%i, %i, %i, %i) is %s', (w1, h1, w2, h2, expected) => {
  expect(sameAspectRatio(w1, h1, w2, h2)).toBe(expected)
})
