// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ImageGeneration } from '../../core/api/types'
import { createNetworkError } from '../../core/errors'
import { noteServerTime } from '../../core/serverClock'
import { reopenLocalData } from '../../core/storage/caches'
import { wipeUserLocalData } from '../../core/storage/wipe'
import { listGenerationTasks } from '../../shell/kit/inbox'
import { galleryImage } from '../../testing/records/works'
import { imageDeskOf } from './imageDesk'

const never = () => new Promise<ImageGeneration>(() => {})
const body = { model: 'm', prompt: '江边', n: 1, size: '1024x1024' }
const PAGE = { save: async () => true, onStart() {}, onDone() {}, onFound() {} }
const order = { body, edit: null, editBase: null, typedPrompt: '江边' }

it('does not end a generation because the pictures of the last one are there', async () => {
  const made = { items: [galleryImage()], usage: {}, wallet: {} } as ImageGeneration
  const generate = vi.fn(never).mockResolvedValueOnce(made)
  const desk = imageDeskOf({ images: { generate } } as unknown as QichuanApi, 'u')
  desk.open(PAGE)
  await desk.start(order, [])
  await vi.waitFor(() => expect(listGenerationTasks('u')).toEqual([]))

  vi.useFakeTimers({ toFake: ['setTimeout'] })
  void desk.start(order, made.items)
  desk.look(made.items)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(desk.store.getState().phase).toBe('running')
  vi.useRealTimers()
})

it('looks for pictures from the beginning on, also where the clock of the device is hours ahead', async () => {
  const hoursAgo = Date.now() - 7_200_000
  noteServerTime(new Date(hoursAgo).toISOString(), Date.now())
  const desk = imageDeskOf({ images: { generate: never } } as unknown as QichuanApi, 'late')
  desk.open(PAGE)
  void desk.start(order, null)
  await vi.waitFor(() => expect(listGenerationTasks('late')).toHaveLength(1))
  expect(listGenerationTasks('late')[0]?.submittedAt).toBeLessThan(hoursAgo + 60_000)
  noteServerTime(new Date().toISOString(), Date.now())
})

it('asks for what may still be drawn under its first key, whatever came in between', async () => {
  const keys: string[] = []
  const made = { items: [galleryImage()], usage: {}, wallet: {} } as ImageGeneration
  const generate = vi.fn(async (_: unknown, key: string): Promise<ImageGeneration> => {
    keys.push(key)
    if (keys.length > 3) return made
    throw createNetworkError()
  })
  const desk = imageDeskOf({ images: { generate } } as unknown as QichuanApi, 'back')
  const open = () => desk.open({ ...PAGE, save: async () => false })
  const close = open()
  const ask = (prompt: string) => desk.start({ ...order, body: { ...body, prompt } }, [])
  for (const prompt of ['晨', '昏', '晨']) await ask(prompt)
  // The sign-in runs out, and its user comes back.
  close()
  wipeUserLocalData('back')
  reopenLocalData('back')
  open()
  for (const prompt of ['晨', '晨']) await ask(prompt)
  const [morning, evening, again, later, another] = keys
  expect([again, later]).toEqual([morning, morning])
  expect(new Set([morning, evening, another]).size).toBe(3)
})

it('looks for the pictures of a repeated order for as long as for those of a new one', async () => {
  const minutes = (count: number) => count * 60_000
  vi.useFakeTimers({ toFake: ['Date'] })
  const generate = vi.fn(never).mockRejectedValueOnce(createNetworkError())
  const desk = imageDeskOf({ images: { generate } } as unknown as QichuanApi, 'again')
  desk.open(PAGE)
  await desk.start(order, [])
  vi.setSystemTime(Date.now() + minutes(9))
  void desk.start(order, [])
  await vi.waitFor(() => expect(generate).toHaveBeenCalledTimes(2))
  vi.setSystemTime(Date.now() + minutes(9))
  expect(listGenerationTasks('again')).toHaveLength(1)
  vi.useRealTimers()
})

it('asks under the first key in another tab too, but only for what has lost its answer', async () => {
  const keys: string[] = []
  const orderInNewTab = async (generate: () => Promise<ImageGeneration>) => {
    sessionStorage.clear()
    const sent = new Promise<void>(resolve => {
      const noteKey = (_: unknown, key: string) => {
        keys.push(key)
        resolve()
        return generate()
      }
      const desk = imageDeskOf({ images: { generate: noteKey } } as unknown as QichuanApi, 'tabs')
      desk.open(PAGE)
      void desk.start(order, [])
    })
    await sent
    await new Promise(resolve => setTimeout(resolve))
  }
  await orderInNewTab(never)
  await orderInNewTab(() => Promise.reject(createNetworkError()))
  await orderInNewTab(never)
  expect(keys[1]).not.toBe(keys[0])
  expect(keys[2]).toBe(keys[1])
})
