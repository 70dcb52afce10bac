// @vitest-environment jsdom
import { beforeEach, expect, it } from 'vitest'
import type { Model } from '../../core/api/types'
import { setPromptHandoff } from '../../core/flags/handoffs'
import { closeLocalData, reopenLocalData } from '../../core/storage/caches'
import { laterAnswer } from '../../testing/laterAnswer'
import { createImageForm, type ImageForm } from './createImageForm'
import { clearSentImageDraft } from './imageDraft'
import { createImageOrder, orderedContent } from './imageOrder'

const ABLE = { id: 'able', displayName: 'Able', status: 'available', imageRefSupported: true } as Model
const PLAIN = { id: 'plain', displayName: 'Plain', status: 'available' } as Model
const PICTURE = 'data:image/jpeg;base64,AA'

let said: string[]
const open = (compress = async () => PICTURE): ImageForm =>
  createImageForm({
    userId: 'u1',
    say: text => said.push(text),
    compress,
    measure: async () => ({ width: 3, height: 4 }),
  })

beforeEach(() => {
  said = []
  sessionStorage.clear()
})

it('is the same again after a reload, pictures included, before the models are known', async () => {
  const form = open()
  form.setModels([ABLE, PLAIN], null)
  form.set({ prompt: '江边', count: 3 })
  await form.pickReference('self', new Blob())
  const again = open()
  again.setModels([], null)
  expect(again.store.getState()).toEqual(form.store.getState())

  // An answer to what was sent earlier must not erase what has been written since.
  form.set({ prompt: '江边的清晨' })
  clearSentImageDraft('u1', '江边')
  expect(open().store.getState().prompt).toBe('江边的清晨')
  clearSentImageDraft('u1', '江边的清晨 ')
  expect(open().store.getState()).toMatchObject({ prompt: '', references: { self: null } })
  // The form still has the pictures, for what is written next.
  form.set({ prompt: '江上的雨' })
  expect(open().store.getState()).toMatchObject({ prompt: '江上的雨', references: { self: PICTURE } })
})

it('leaves nothing on the device when a picture comes after the user has signed out', async () => {
  const picture = laterAnswer<string>()
  const form = open(() => picture.promise)
  const picked = form.pickReference('self', new Blob())
  closeLocalData('u1')
  sessionStorage.clear()
  picture.resolve(PICTURE)
  await picked
  expect(sessionStorage).toHaveLength(0)
  reopenLocalData('u1')
})

it('is free once its pictures are found, but not of what was changed since they were ordered', async () => {
  const pictures = [PICTURE, `${PICTURE}BB`]
  const form = open(async () => pictures.shift() ?? '')
  const read = form.store.getState
  form.setModels([ABLE], null)
  form.set({ prompt: '江边' })
  await form.pickReference('self', new Blob())
  const ordered = () => orderedContent(createImageOrder(read(), true))
  const first = ordered()
  const change = form.pickReference('self', new Blob())
  form.finish(first)
  await change
  form.finish(first)
  expect(read()).toMatchObject({ prompt: '江边', references: { self: `${PICTURE}BB` } })
  const second = ordered()
  form.finish(second)
  expect(read()).toMatchObject({ prompt: '', references: { self: null } })
  // The device has kept the words alone.
  form.set({ prompt: '江边' })
  form.finish(second)
  expect(read().prompt).toBe('')
})

it('takes a description from the chat instead of the draft', () => {
  open().set({ prompt: '旧的', size: '768x1024' })
  setPromptHandoff('u1', 'images', '一只猫')
  expect(open().store.getState()).toMatchObject({ prompt: '一只猫', size: '1024x1024' })
  expect(open().store.getState().prompt).toBe('一只猫')
})

it('drops the references that a model cannot read, and says so once', async () => {
  const form = open()
  form.setModels([ABLE, PLAIN], null)
  await form.pickReference('self', new Blob())
  await form.pickReference('target', new Blob())
  form.set({ modelId: 'plain' })
  expect(form.store.getState().references).toEqual({ self: null, target: null })
  expect(said).toEqual(['当前模型不支持参考图，已清空所选参考图'])
})

it('edits a picture in its own shape, with a model that can, and gives the form back', async () => {
  const form = open()
  form.setModels([PLAIN, ABLE], null)
  form.set({ prompt: '旧的', size: '1024x768' })
  expect(await form.startEdit(new Blob())).toBe(true)
  expect(form.store.getState()).toMatchObject({ modelId: 'able', prompt: '', size: '768x1024' })
  expect(form.store.getState().edit).toMatchObject({ base: PICTURE, measures: { width: 3, height: 4 } })
  form.exitEdit()
  expect(form.store.getState()).toMatchObject({ edit: null, prompt: '旧的', size: '1024x768' })
})

it('keeps the references when the photo to edit cannot be read', async () => {
  const answers = [Promise.resolve(PICTURE), Promise.reject(new Error('unreadable'))]
  const form = open(() => answers.shift() ?? Promise.resolve(PICTURE))
  form.setModels([ABLE], null)
  await form.pickReference('self', new Blob())
  expect(await form.startEdit(new Blob())).toBe(false)
  expect(form.store.getState()).toMatchObject({ edit: null, references: { self: PICTURE } })
  expect(said).toEqual(['unreadable'])
})

it('keeps a reference that was picked for the edit while its photo was still being read', async () => {
  const photo = laterAnswer<string>()
  const answers = [Promise.resolve('earlier'), photo.promise]
  const form = open(() => answers.shift() ?? Promise.resolve(PICTURE))
  form.setModels([ABLE], null)
  await form.pickReference('target', new Blob())
  const edit = form.startEdit(new Blob())
  await form.pickReference('target', new Blob())
  photo.resolve(PICTURE)
  await edit
  expect(form.store.getState().references.target).toBe(PICTURE)
})

it('leaves no instruction behind, though the page was loaded again between two edits', async () => {
  const form = open()
  form.setModels([ABLE], null)
  await form.startEdit(new Blob())
  form.set({ prompt: '帽子换成蓝色' })
  const again = open()
  again.setModels([ABLE], null)
  expect(again.store.getState().edit?.base).toBe(PICTURE)
  await again.startEdit(new Blob())
  again.exitEdit()
  expect(again.store.getState()).toMatchObject({ edit: null, prompt: '' })
})

it('lets the latest picture win, whichever is ready first', async () => {
  const [slow, quick] = [laterAnswer<string>(), laterAnswer<string>()]
  const answers = [slow, quick]
  const form = open(() => answers.shift()?.promise ?? Promise.resolve(PICTURE))
  form.setModels([ABLE], null)
  const edits = [form.startEdit(new Blob()), form.startEdit(new Blob())]
  quick.resolve('quick')
  slow.resolve('slow')
  expect(await Promise.all(edits)).toEqual([false, true])
  expect(form.store.getState().edit?.base).toBe('quick')
})
