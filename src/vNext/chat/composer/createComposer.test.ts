// @vitest-environment jsdom
import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { createApiError } from '../../core/errors'
import { laterAnswer } from '../../testing/laterAnswer'
import type { SendOutcome } from '../state/chatState'
import { conversation, fakeChat, model, openComposer, question } from '../testing/fakeChat'
import { addDocumentFiles, addImageFiles, addLinkFromUrl } from './attach'
import { createChatBackground } from './chatBackground'
import { createComposerMemory } from './composerMemory'
import { createComposer } from './createComposer'
import { isReadyToSend } from './sending'

const compress = vi.hoisted(() => vi.fn())
// The readers have tests of their own; each of these characters takes three bytes.
vi.mock('../attachments/readAttachmentFile', () => ({
  readAttachmentFile: async ({ name, type, size }: File) => ({ name, type, text: '字'.repeat(size / 3) }),
}))
vi.mock('../../shell/kit/device/compressImage', () => ({ compressImageToDataUrl: compress }))

beforeEach(() => {
  sessionStorage.clear()
  compress.mockReset().mockImplementation(async (file: File) => `data:image/jpeg,${file.name}`)
})

const image = (name: string) => new File(['x'], name, { type: 'image/png' })
const textFile = (name: string, chars: number) => new File(['字'.repeat(chars)], name, { type: 'text/plain' })
const flush = () => new Promise(resolve => setTimeout(resolve))

describe('a message that does not get through', () => {
  it.each([
    ['refused by the chat', async (): Promise<SendOutcome> => 'restore_composer'],
    ['broken off by an error', async (): Promise<SendOutcome> => Promise.reject(new Error('offline'))],
  ])('%s comes back whole', async (_how, send) => {
    const { composer } = openComposer(fakeChat({ conversation: conversation('a') }, { send }))
    await addImageFiles(composer, [image('1.png')])
    composer.setDraft('我写了很久的话')
    composer.setWebSearch('on')
    await composer.submit('我写了很久的话')
    expect(composer.store.getState()).toMatchObject({
      draft: '我写了很久的话',
      attachments: [{ dataUrl: 'data:image/jpeg,1.png' }],
      webSearch: 'on',
      handingOver: false,
    })
  })

  it('comes back to the new chat when its conversation is undone', async () => {
    const chat = fakeChat(
      {},
      {
        async send() {
          // Not in one change: the composer must not depend on it.
          chat.store.setState({ newChatConversation: { id: 'made', rolledBack: false } })
          chat.store.setState({ conversation: conversation('made') })
          expect(composer.store.getState().draft).toBe('')
          chat.store.setState({
            conversation: null,
            newChatConversation: { id: 'made', rolledBack: true },
            banner: null,
          })
          return 'restore_composer'
        },
      },
    )
    const { composer } = openComposer(chat)
    composer.setDraft('第一句')
    await composer.submit('第一句')
    expect(composer.store.getState().draft).toBe('第一句')
    expect(sessionStorage.getItem('qc.vnext.chat.draft.u1.new')).toBe('第一句')
  })
})

describe('drafts', () => {
  it('stay with their conversations', () => {
    const chat = fakeChat({ conversation: conversation('a') })
    const { composer } = openComposer(chat)
    const draft = () => composer.store.getState().draft
    composer.setDraft('给 A 的话')
    chat.store.setState({ conversation: conversation('b') })
    expect(draft()).toBe('')
    composer.setDraft('给 B 的话')
    chat.store.setState({ conversation: null })
    expect(draft()).toBe('')
    chat.store.setState({ conversation: conversation('a') })
    expect(draft()).toBe('给 A 的话')

    const reloaded = fakeChat({ conversation: conversation('b') })
    expect(openComposer(reloaded).composer.store.getState().draft).toBe('给 B 的话')
  })

  it('never show up under another user', () => {
    const { composer, close } = openComposer(fakeChat())
    composer.setDraft('私事')
    close()
    composer.open('u2')
    expect(composer.store.getState().draft).toBe('')
    composer.open('u1')
    expect(composer.store.getState().draft).toBe('私事')
  })

  it('stay in the box while a chip sends its own text', async () => {
    const send = vi.fn(async (): Promise<SendOutcome> => 'ok')
    const { composer } = openComposer(fakeChat({}, { send }))
    composer.setDraft('写到一半')
    await composer.submit('掷骰：3 / 6，由天意定')
    expect(send).toHaveBeenCalledWith('掷骰：3 / 6，由天意定', [], [], 'auto', null)
    expect(composer.store.getState().draft).toBe('写到一半')
  })

  it('start empty in the chat after the one that just became a conversation', async () => {
    const chat = fakeChat(
      {},
      {
        async send() {
          const made = conversation('made')
          chat.store.setState({ conversation: made, newChatConversation: { id: 'made', rolledBack: false } })
          return 'ok'
        },
      },
    )
    const { composer } = openComposer(chat)
    await composer.submit('你好')
    composer.setDraft('接着问')
    chat.store.setState({ conversation: null })
    expect(composer.store.getState().draft).toBe('')
    chat.store.setState({ conversation: conversation('made') })
    expect(composer.store.getState().draft).toBe('接着问')
  })
})

describe('attachments', () => {
  it('finish where they began when the user has moved on', async () => {
    const chat = fakeChat({ conversation: conversation('a') })
    const { composer, toasts } = openComposer(chat)
    const slow = laterAnswer<string>()
    compress.mockReturnValueOnce(slow.promise)
    const adding = addImageFiles(composer, [image('1.png'), image('2.png')])
    expect(isReadyToSend('text', composer.store.getState())).toBe(false)
    chat.store.setState({ conversation: conversation('b') })
    expect(isReadyToSend('text', composer.store.getState())).toBe(true)
    slow.resolve('data:slow')
    await adding
    expect(composer.store.getState().attachments).toEqual([])
    expect(toasts).toEqual(['2 张图片已处理完成，放回了发起时的对话'])
    chat.store.setState({ conversation: conversation('a') })
    expect(composer.store.getState()).toMatchObject({ pendingImages: 0, attachments: [{}, {}] })
  })

  it('are there again after a way through other pages, also those that were still being read', async () => {
    const memory = createComposerMemory()
    const visit = () => {
      const chat = fakeChat({ conversation: conversation('a') })
      const composer = createComposer({ api: {} as QichuanApi, chat, toast: () => {} }, memory)
      return { composer, close: composer.open('u1') }
    }
    const before = visit()
    const slow = laterAnswer<string>()
    await addImageFiles(before.composer, [image('1.png')])
    compress.mockReturnValueOnce(slow.promise)
    const adding = addImageFiles(before.composer, [image('2.png')])
    before.close()
    const { composer } = visit()
    expect(composer.store.getState()).toMatchObject({ attachments: [{}], pendingImages: 1 })
    slow.resolve('data:slow')
    await adding
    expect(composer.store.getState()).toMatchObject({ attachments: [{}, {}], pendingImages: 0 })
  })

  it('go nowhere after a change of user', async () => {
    const { composer, close } = openComposer(fakeChat())
    const slow = laterAnswer<string>()
    compress.mockReturnValueOnce(slow.promise)
    const adding = addImageFiles(composer, [image('1.png')])
    close()
    composer.open('u2')
    slow.resolve('data:late')
    await adding
    expect(composer.store.getState()).toMatchObject({ attachments: [], pendingImages: 0 })
  })

  it('keep to five pictures, and to models that can see', async () => {
    const chat = fakeChat()
    const { composer, toasts } = openComposer(chat)
    await addImageFiles(composer, [image('1'), image('2')])
    await addImageFiles(
      composer,
      Array.from({ length: 7 }, (_, index) => image(`${index}`)),
    )
    expect(composer.store.getState().attachments).toHaveLength(5)
    expect(toasts).toEqual(['每条消息最多发送 5 张图片，多出的已忽略'])
    chat.store.setState({ models: [model({ capabilities: ['text'] })] })
    await addImageFiles(composer, [image('1')])
    expect(toasts).toHaveLength(2)
    await composer.submit('图里是什么')
    expect(toasts).toHaveLength(3)
    expect(composer.store.getState().attachments).toHaveLength(5)
  })

  it('wait until there are no more than one message takes', async () => {
    const send = vi.fn(async (): Promise<SendOutcome> => 'ok')
    const { composer, toasts } = openComposer(fakeChat({}, { send }))
    const attachments = Array.from('123456', id => ({ id, dataUrl: 'data:,' }))
    composer.store.setState({ attachments })
    await composer.submit('哪张最好')
    expect([send.mock.calls, toasts]).toEqual([[], ['每条消息最多发送 5 张图片']])
    expect(composer.store.getState().attachments).toEqual(attachments)
  })

  it('leave out the text that would be too much, and take the next that fits', async () => {
    const upload = vi.fn(async () => ({ id: 'doc-1' }))
    const { composer, toasts } = openComposer(fakeChat(), { docs: { upload } })
    const held = {
      id: 'x',
      kind: 'file',
      name: 'x',
      type: 'text',
      text: '字'.repeat(499_990),
      chars: 499_990,
    } as const
    composer.store.setState({ docs: [held] })
    await addDocumentFiles(composer, [textFile('long.txt', 11), textFile('short.txt', 10)])
    expect(composer.store.getState().docs.map(({ name }) => name)).toEqual(['x', 'short.txt'])
    expect(toasts).toEqual(['文件内容合计已超上限，这个文件未添加'])
    await vi.waitFor(() => expect(composer.store.getState().docs[1]?.docFileId).toBe('doc-1'))
  })

  it('ask again under one key for a source file whose answer was lost', async () => {
    const lost = () => Promise.reject(createApiError({ code: 'NETWORK_ERROR', message: '断网了' }))
    const upload = vi.fn(async (..._args: unknown[]) => ({ id: 'doc-1' }))
    upload.mockImplementationOnce(lost).mockImplementationOnce(lost)
    const { composer, toasts } = openComposer(fakeChat(), { docs: { upload } })
    // Not every browser knows what it is.
    const file = new File(['字'], 'b.md')
    await addDocumentFiles(composer, [file])
    await vi.waitFor(() => expect(toasts).toHaveLength(1))
    await addDocumentFiles(composer, [file])
    await vi.waitFor(() => expect(composer.store.getState().docs[1]?.docFileId).toBe('doc-1'))
    expect(new Set(upload.mock.calls.map(([, key]) => key)).size).toBe(1)
    expect(upload).toHaveBeenCalledTimes(3)
    expect(upload.mock.lastCall?.[0]).toEqual({ name: 'b.md', dataBase64: '5a2X', extractedText: '字' })
  })

  it('wait for the source file, and no longer than eight seconds', async () => {
    const upload = laterAnswer<{ id: string }>()
    const send = vi.fn(async (..._args: unknown[]): Promise<SendOutcome> => 'restore_composer')
    const { composer } = openComposer(fakeChat({}, { send }), { docs: { upload: () => upload.promise } })
    await addDocumentFiles(composer, [textFile('a.txt', 3)])
    vi.useFakeTimers()
    const sending = composer.submit('改一下')
    await vi.advanceTimersByTimeAsync(7900)
    expect(send).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(200)
    await sending
    vi.useRealTimers()
    expect(send.mock.lastCall?.[2]).toEqual([{ name: 'a.txt', type: 'text/plain', text: '字字字' }])

    upload.resolve({ id: 'doc-9' })
    await flush()
    await composer.submit('改一下')
    expect(send.mock.lastCall?.[2]).toMatchObject([{ docFileId: 'doc-9' }])
  })

  it('keep the link row when a page cannot be read', async () => {
    const fetchUrl = vi.fn().mockRejectedValueOnce(new Error('打不开'))
    fetchUrl.mockResolvedValueOnce({ title: '', url: 'https://a.cn/', text: '正文' })
    const { composer, toasts } = openComposer(fakeChat(), { tools: { fetchUrl } })
    composer.store.setState({ linkOpen: true, linkUrl: ' https://a.cn ' })
    await addLinkFromUrl(composer)
    expect(toasts).toEqual(['打不开'])
    expect(composer.store.getState()).toMatchObject({ linkOpen: true, linkBusy: false, docs: [] })
    await addLinkFromUrl(composer)
    expect(composer.store.getState()).toMatchObject({
      linkOpen: false,
      linkUrl: '',
      docs: [{ kind: 'link', name: 'https://a.cn/', url: 'https://a.cn/', chars: 2 }],
    })
  })

  it('take no more of a page than the backend does', async () => {
    const fetchUrl = async (url: string) => ({ title: '长篇', url, text: '字'.repeat(200_001) })
    const { composer } = openComposer(fakeChat(), { tools: { fetchUrl } })
    composer.store.setState({ linkOpen: true, linkUrl: 'https://a.cn' })
    await addLinkFromUrl(composer)
    expect(composer.store.getState().docs).toMatchObject([{ name: '长篇', chars: 200_000 }])
  })

  it.each([
    ['example.com/abc', 'https://example.com/abc'],
    ['例子.中国:8080', 'https://例子.中国:8080'],
    ['http://a.cn', 'http://a.cn'],
    ['mailto:me@a.cn', 'mailto:me@a.cn'],
    ['no address', 'no address'],
  ])('reads the link "%s" as "%s"', async (linkUrl, address) => {
    const fetchUrl = vi.fn(async () => ({ title: '', url: address, text: '' }))
    const { composer } = openComposer(fakeChat(), { tools: { fetchUrl } })
    composer.store.setState({ linkOpen: true, linkUrl })
    await addLinkFromUrl(composer)
    expect(fetchUrl).toHaveBeenCalledWith(address)
  })
})

describe('a failed question', () => {
  const failed = question('没发出去的问题', {
    serverId: 's1',
    requestId: 'r1',
    status: 'failed',
    images: [
      { id: 'i0', url: '/0' },
      { id: 'i1', url: '/1' },
    ],
    files: [{ name: 'a.txt', type: 'text', chars: 9 }],
  })

  it('is asked again in its place, with what the user kept of it', async () => {
    const send = vi.fn(async (): Promise<SendOutcome> => 'ok')
    const { composer } = openComposer(
      fakeChat({ conversation: conversation('a'), items: [failed] }, { send }),
    )
    composer.restoreFailedQuestion(failed)
    const { retryDraft, draft } = composer.store.getState()
    composer.store.setState({
      retryDraft: retryDraft && { ...retryDraft, images: retryDraft.images.slice(1), files: [] },
    })
    await composer.submit(draft)
    const retry = { messageId: 's1', expectedRequestId: 'r1', imageIndexes: [1], fileIndexes: [] }
    expect(send).toHaveBeenCalledWith('没发出去的问题', [], [], 'auto', retry)
  })

  it('replaces a draft only with leave', () => {
    const { composer } = openComposer(fakeChat({ items: [failed] }))
    composer.setDraft('新的话')
    composer.restoreFailedQuestion(failed)
    expect(composer.store.getState().draft).toBe('新的话')
    composer.confirmReplacement()
    expect(composer.store.getState()).toMatchObject({ draft: '没发出去的问题', replacement: null })
  })

  it('that was answered after all goes from the composer, and changed words go out as a new question', async () => {
    const answered = { ...failed, status: 'completed' } as const
    const chat = fakeChat(
      { conversation: conversation('a'), items: [failed] },
      { send: async (_text, _images, _files, _search, retry) => (retry ? 'restore_composer' : 'ok') },
    )
    const { composer } = openComposer(chat)
    const held = composer.store.getState
    composer.restoreFailedQuestion(failed)
    const request = { model: 'm', content: failed.content, retryOfMessageId: 's1', tzOffset: 0 }
    const handedBack = [{ key: 'k', request, isStored: true, ended: ['s1'] }]
    chat.store.setState({ items: [answered], handedBack })
    expect(held()).toMatchObject({ draft: '', retryDraft: null })

    chat.store.setState({ items: [failed], handedBack: [] })
    composer.restoreFailedQuestion(failed)
    composer.setDraft('换个问法')
    chat.store.setState({ items: [answered] })
    await composer.submit('换个问法')
    expect(held()).toMatchObject({ draft: '换个问法', retryDraft: null })
    await composer.submit('换个问法')
    expect(held().draft).toBe('')
  })

  it('needs fresh messages when its attachments are not known', () => {
    const reload = vi.fn()
    const { requestId: _, ...stale } = failed
    const { composer } = openComposer(fakeChat({ items: [stale] }, { reload }))
    composer.restoreFailedQuestion(stale)
    expect(reload).toHaveBeenCalled()
    expect(composer.store.getState().retryDraft).toBeNull()
  })
})

it('never calls a background set that the device had no room for', async () => {
  const chat = fakeChat({ conversation: conversation('a') })
  const { composer, toasts } = openComposer(chat)
  const background = createChatBackground(composer)
  background.open('u1')
  const slow = laterAnswer<string>()
  compress.mockReturnValueOnce(slow.promise)
  const picking = background.pick(image('1.png'))
  chat.store.setState({ conversation: conversation('b') })
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full')
  })
  slow.resolve('data:slow')
  await picking
  full.mockRestore()
  expect(toasts).toEqual(['图片过大，无法保存到本机'])
})
