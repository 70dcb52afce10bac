// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ImageGeneration } from '../../core/api/types'
import { listGenerationTasks } from '../../shell/kit/inbox'
import { galleryImage } from '../../testing/records/works'
import { imageDeskOf } from './imageDesk'

it('does not end a generation because the pictures of the last one are there', async () => {
  const made = { items: [galleryImage()], usage: {}, wallet: {} } as ImageGeneration
  const generate = vi.fn(() => new Promise<ImageGeneration>(() => {})).mockResolvedValueOnce(made)
  const desk = imageDeskOf({ images: { generate } } as unknown as QichuanApi, 'u')
  desk.open({ save: async () => true, onStart() {}, onDone() {} })
  const body = { model: 'm', prompt: '江边', n: 1, size: '1024x1024' }
  const order = { body, edit: null, editBase: null, typedPrompt: '江边' }
  await desk.start(order, [])
  await vi.waitFor(() => expect(listGenerationTasks('u')).toEqual([]))

  vi.useFakeTimers({ toFake: ['setTimeout'] })
  void desk.start(order, made.items)
  desk.look()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(desk.store.getState().phase).toBe('running')
  vi.useRealTimers()
})
