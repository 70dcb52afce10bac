// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ImageGeneration } from '../../core/api/types'
import { noteServerTime } from '../../core/serverClock'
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
