// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Model, ModelCapability, VideoReference } from '../../../core/api/types'
import { closeLocalData, reopenLocalData } from '../../../core/storage/caches'
import { laterAnswer } from '../../../testing/laterAnswer'
import { videoSample, videoTask } from '../../../testing/records/works'
import { createShotForm } from './createShotForm'

const model = (id: string, ...capabilities: ModelCapability[]) =>
  ({ id, status: 'available', capabilities: ['video', ...capabilities] }) as Model

const PLAIN = model('plain')
const FROM_IMAGE = model('from-image', 'video-image-only', 'video-ratio-basic', 'video-seconds-only-5')
const LONG_SILENT = model(
  ...(['long', 'video-seconds-min-8', 'video-seconds-default-10'] as const),
  ...(['video-audio-fixed', 'video-audio-off', 'video-image-ref'] as const),
)

function openForm(upload: () => Promise<VideoReference> = async () => ({ id: 'ref', expiresAt: '' })) {
  const said: string[] = []
  const form = createShotForm({
    userId: 'u',
    upload,
    say: text => void said.push(text),
    compress: async () => 'data:image/jpeg;base64,AA',
  })
  form.setModels([PLAIN, FROM_IMAGE, LONG_SILENT], 'plain')
  return { ...form, said, read: form.store.getState }
}

const keyOf = ({ submission, request }: ReturnType<typeof openForm>) =>
  submission.keyFor(JSON.stringify(request()))

beforeEach(() => sessionStorage.clear())
afterEach(() => vi.useRealTimers())

describe('the form of a single video', () => {
  it('follows the rules of each model, and keeps what the last one imposed', () => {
    const form = openForm()
    form.set({ ratio: '21:9' })
    form.set({ modelId: 'from-image' })
    expect(form.read()).toMatchObject({ fromImage: true, ratio: null, seconds: 5 })
    form.set({ modelId: 'long' })
    expect(form.read()).toMatchObject({ fromImage: true, generateAudio: false, seconds: 10 })
    form.set({ modelId: 'plain' })
    expect(form.read()).toMatchObject({ fromImage: false, generateAudio: false, seconds: 10 })
  })

  it('asks for what was chosen, the fields always in this order', async () => {
    const form = openForm()
    form.set({ modelId: 'long', prompt: ' 猫 ', fromImage: true })
    await form.pickReference(new Blob())
    expect(JSON.stringify(form.request())).toBe(
      '{"model":"long","prompt":"猫","seconds":10,"generateAudio":false,"ratio":null,"referenceImageId":"ref"}',
    )
    form.set({ fromImage: false, slot: { seriesId: 's', shotIndex: 2 } })
    expect(JSON.stringify(form.request())).toContain('"referenceImageId":null,"seriesId":"s","shotIndex":2}')
  })

  it('keeps the key of a request, and all that was chosen, across a reload', async () => {
    const form = openForm()
    form.set({ modelId: 'from-image', prompt: '猫', slot: { seriesId: 's', shotIndex: 1 } })
    await form.pickReference(new Blob())
    const key = keyOf(form)

    const reloaded = openForm()
    expect(reloaded.read()).toEqual(form.read())
    expect(keyOf(reloaded)).toBe(key)
    reloaded.set({ prompt: '狗' })
    expect(keyOf(reloaded)).not.toBe(key)
    reloaded.set({ prompt: '猫' })
    expect(keyOf(reloaded)).toBe(key)
  })

  it('begins anew with a description from elsewhere', async () => {
    const form = openForm()
    form.set({ modelId: 'from-image', slot: { seriesId: 's', shotIndex: 1 } })
    await form.pickReference(new Blob())
    form.startWith('河')
    expect(form.read()).toMatchObject({ prompt: '河', modelId: 'plain', reference: null, slot: null })
  })

  it('leaves nothing on the device when its picture comes after the user has signed out', async () => {
    const answer = laterAnswer<VideoReference>()
    const form = openForm(() => answer.promise)
    const picked = form.pickReference(new Blob())
    closeLocalData('u')
    sessionStorage.clear()
    answer.resolve({ id: 'ref', expiresAt: '' })
    await picked
    expect(sessionStorage).toHaveLength(0)
    reopenLocalData('u')
  })

  it('drops an upload that nobody waits for any more', async () => {
    const answer = laterAnswer<VideoReference>()
    const form = openForm(() => answer.promise)
    const upload = form.pickReference(new Blob())
    expect(form.read().isUploading).toBe(true)
    form.removeReference()
    answer.resolve({ id: 'late', expiresAt: '' })
    await upload
    expect(form.read()).toMatchObject({ reference: null, isUploading: false })
  })

  it('says why a picture could not be used, and keeps the one before', async () => {
    const form = openForm()
    await form.pickReference(new Blob())
    const broken = openForm(async () => Promise.reject(new Error('参考图不能超过 4MB')))
    await broken.pickReference(new Blob())
    expect(broken.read()).toMatchObject({ reference: { id: 'ref' }, referenceError: '参考图不能超过 4MB' })
  })

  it('takes over a failed shot for its place, but no written text without a second tap', () => {
    vi.useFakeTimers()
    const form = openForm()
    const task = videoTask({ modelId: 'long', seriesId: 's', shotIndex: 1, prompt: '龙', fromImage: true })
    form.set({ prompt: '我的描述' })
    expect(form.reuseTask(task, [task])).toBe(false)
    vi.advanceTimersByTime(5001)
    expect(form.reuseTask(task, [task])).toBe(false)
    vi.advanceTimersByTime(4999)
    expect(form.reuseTask(task, [task])).toBe(true)
    expect(form.read()).toMatchObject({ prompt: '龙', modelId: 'long', seconds: 8, fromImage: true })
    expect(form.read().slot).toEqual({ seriesId: 's', shotIndex: 1 })
    expect(form.said.at(-1)).toBe('已切回图生视频，参考图需要重新选一张')
  })

  it('tries a sample as far as the models allow', () => {
    const form = openForm()
    const sample = videoSample({ mode: 'video_ref', modelId: 'gone', durationSeconds: 20, prompt: '河' })
    expect(form.trySample({ ...sample, videoUrl: '', posterUrl: null, refUrl: null })).toBe(true)
    expect(form.read()).toMatchObject({ prompt: '河', modelId: 'plain', seconds: 15, fromImage: false })
    expect(form.said).toEqual([
      '参考视频续接暂未开放，先按文生视频玩这条描述；样片档位暂未上架，保留当前档位',
    ])
  })
})
