// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'
import type { GalleryImage } from '../../core/api/types'
import { pendingImageDeliveries, registerImageDelivery } from '../../core/storage/deliveries'
import { MASK_EDIT_PROMPT_PREFIX } from '../../core/storage/maskEdit'
import { listGenerationTasks, registerGenerationTask, resetGenerationTaskState } from '../../shell/kit/inbox'
import { galleryImage } from '../../testing/records/works'
import {
  awaitedTask,
  claimImages,
  collectFinishedImages,
  disownImages,
  imagesDoneNotice,
  noteDoubt,
} from './finishedImages'

const MARK = Date.parse('2026-09-08T00:00:00Z')
const MASK = { base: 'base', overlay: 'paint' }

/** A picture made so many seconds after the mark. */
const image = (id: string, second: number, prompt = 'tidied by the backend'): GalleryImage =>
  galleryImage({ id, prompt, createdAt: new Date(MARK + second * 1000).toISOString() })

async function begin(id: string, prompt: string, { count = 1, edit = null as typeof MASK | null } = {}) {
  await registerImageDelivery('u1', id, { edit, count, prompt })
  registerGenerationTask('u1', 'image', id, MARK)
}

/** Collects, and answers which picture was saved with which edit, and which generations are done. */
async function collect(images: readonly GalleryImage[], save = async () => true) {
  const saved: string[] = []
  const finished = await collectFinishedImages({
    userId: 'u1',
    images,
    save: (picture, edit) => {
      saved.push(edit ? `${picture.id} pasted` : picture.id)
      return save()
    },
  })
  return { saved, done: finished.map(({ task }) => task.id) }
}

beforeEach(() => {
  vi.useRealTimers()
  localStorage.clear()
  pendingImageDeliveries.clear()
  resetGenerationTaskState()
})

it('gives each picture to one generation, the oldest first, and leaves one that lacks pictures pending', async () => {
  await begin('first', 'a', { count: 2 })
  await begin('second', 'b')
  const [one, two, three] = [image('one', 1), image('two', 2), image('three', 3)]

  expect(await collect([image('before', -1), one])).toEqual({ saved: ['one'], done: [] })
  expect(await collect([three, two, one])).toEqual({
    saved: ['one', 'two', 'three'],
    done: ['first', 'second'],
  })
  expect(listGenerationTasks('u1')).toEqual([])
})

it('does not give a later generation what an earlier one has brought home', async () => {
  await begin('first', 'a')
  await collect([image('one', 1)])
  await begin('second', 'b')
  // Answered to the open page, and there before the second began.
  claimImages('u1', 'third', [{ id: 'two' }])
  disownImages('u1', [image('two', 2), image('old', 3)])
  // Drawn on another device, and synced since.
  const synced = { ...image('phone', 4, 'b'), syncedAt: new Date(MARK + 5000).toISOString() }
  const listed = [synced, image('old', 3), image('two', 2), image('one', 1)]
  expect(await collect(listed)).toEqual({ saved: [], done: [] })
  expect(awaitedTask('u1', null)?.task.id).toBe('second')
})

it('speaks of a generation in doubt only until something else is ordered', async () => {
  await begin('doubtful', 'a')
  noteDoubt('u1', 'doubtful', true)
  expect(awaitedTask('u1', 'doubtful')).toMatchObject({ task: { id: 'doubtful' }, isDoubtful: true })
  expect(awaitedTask('u1', null)).toBeNull()
  await begin('running', 'b')
  expect(awaitedTask('u1', 'running')).toMatchObject({ task: { id: 'running' }, isDoubtful: false })
})

it('pastes a masked edit only over its own picture, whatever came first', async () => {
  const masked = `${MASK_EDIT_PROMPT_PREFIX}帽子换成蓝色`
  await begin('masked', masked, { edit: MASK })
  await begin('plain', '一只猫')
  expect(await collect([image('cat', 1, '一只猫'), image('dog', 2)])).toEqual({
    saved: ['cat'],
    done: ['plain'],
  })
  expect(await collect([image('hat', 3, masked)])).toEqual({ saved: ['hat pasted'], done: ['masked'] })
})

it('tries again what could not be saved', async () => {
  await begin('first', 'a')
  const full = await collect([image('one', 1)], () => Promise.reject(new Error('no connection')))
  expect(full).toEqual({ saved: ['one'], done: [] })
  expect((await collect([image('one', 1)])).done).toEqual(['first'])
})

it('announces the description as the user wrote it', () => {
  expect(imagesDoneNotice('u1', `${MASK_EDIT_PROMPT_PREFIX}帽子换成蓝色`).body).toBe('帽子换成蓝色')
  expect(imagesDoneNotice('u1', '').body).toBe('图片已就绪')
})
