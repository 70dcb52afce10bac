// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import type { ChatMessage, ChatStreamOptions, ChatStreamRequest } from '../../core/api/types'
import { type ApiError, createApiError } from '../../core/errors'
import { forgetUserMemory } from '../../core/userMemory'
import { openComposer } from '../testing/fakeChat'
import { openTestChat, scriptedStream, settle } from '../testing/openTestChat'
import { readAsked } from './askedTurns'

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  forgetUserMemory()
})

const photo = { id: 'photo', dataUrl: 'data:,1' }
const lineBreaks = () => createApiError({ code: 'NETWORK_ERROR', message: '断网了', retryable: true })
const refusal = createApiError({ code: 'MODEL_UNAVAILABLE', message: '下架了', status: 400 })
const failingWith = (failure: ApiError) => ({
  chat: {
    async *stream() {
      yield* []
      throw failure
    },
  },
})

/**
 * The real chat and the real composer, with a connection that the test cuts: before a question has reached the server,
 * or behind it, where the server goes on alone until it is `done`.
 */
async function openPage() {
  const chat = openTestChat()
  const { demo, now, actions } = chat
  const requests: { request: ChatStreamRequest; key: string }[] = []
  const stored: ChatMessage[] = []
  let line: 'good' | 'cut' | 'cut behind' = 'good'
  const messages: typeof demo.conversations.messages = async (id, query) => {
    const page = await demo.conversations.messages(id, query)
    return { ...page, items: [...page.items, ...stored.filter(other => other.conversationId === id)] }
  }
  const create: typeof demo.conversations.create = async (input, key) => {
    if (line === 'cut') throw lineBreaks()
    return demo.conversations.create(input, key)
  }
  async function* stream(request: ChatStreamRequest, options: ChatStreamOptions) {
    requests.push({ request, key: options.idempotencyKey })
    if (line !== 'good') throw lineBreaks()
    yield* demo.chat.stream(request, options)
  }
  chat.replace({ chat: { stream }, conversations: { messages, create } })
  const { composer } = openComposer(chat.chat, demo)
  await chat.start()
  const [first, second] = now().conversations.filter(({ kind }) => kind !== 'roleplay')
  if (!first || !second) throw new Error('The demo has two chats')
  const show = async (conversation: typeof first) => {
    actions.switchConversation(conversation)
    await settle()
  }
  if (now().conversation?.id !== first.id) await show(first)
  return {
    ...chat,
    composer,
    requests,
    first,
    second,
    show,
    set: (next: typeof line) => {
      line = next
    },
    ask: async (text: string) => {
      composer.setDraft(text)
      await composer.submit(text)
    },
    /** The server has answered the last request after all, or has its question so far. */
    done(isAnswered = true) {
      const { request } = requests.at(-1) ?? { request: { conversationId: '', content: '' } }
      const { conversationId, content } = request
      const requestId = `late-${requests.length}`
      const message = { conversationId, requestId, status: 'completed', createdAt: '2026-09-15T02:00:00Z' }
      const id = `${isAnswered ? 'q' : 'asked'}-${requestId}`
      if (stored.at(-1)?.requestId === requestId) stored.pop()
      stored.push({ ...message, id, role: 'user', content } as ChatMessage)
      if (isAnswered)
        stored.push({ ...message, id: `a-${requestId}`, role: 'assistant', content: '答' } as ChatMessage)
    },
    held: () => {
      const { draft, attachments } = composer.store.getState()
      return [draft, attachments.length]
    },
    /** The questions and answers since the demo's own. */
    talk: () =>
      now()
        .items.filter(({ id }) => !id.startsWith('m-demo'))
        .map(({ role, content, status }) => (role === 'user' ? content : status)),
  }
}

/** Only the device remembers. */
function endPage(): void {
  const stored = { ...sessionStorage }
  sessionStorage.clear()
  forgetUserMemory()
  Object.assign(sessionStorage, stored)
}

test('questions that did not get through stay where they were asked, and go out again as they were', async () => {
  const { set, ask, show, composer, first, second, talk, held, now, actions, requests } = await openPage()
  set('cut')
  await ask('第一问')
  composer.store.setState({ attachments: [photo] })
  await ask('')
  composer.setDraft('写到一半')
  await show(second)
  expect([talk(), held()]).toEqual([[], ['', 0]])
  await show(first)
  expect([talk(), held()]).toEqual([
    ['第一问', 'failed', '', 'failed'],
    ['写到一半', 0],
  ])
  expect(now().items.at(-2)?.images).toEqual([{ dataUrl: photo.dataUrl }])

  set('good')
  actions.pickModel('another-model')
  actions.retry(now().items.at(-1)?.id ?? '')
  await settle()
  actions.retry(now().items.at(-3)?.id ?? '')
  await settle()
  expect(talk()).toEqual(['', 'completed', '第一问', 'completed'])
  expect([requests[2], requests[3]]).toEqual([requests[1], requests[0]])
})

test('a question that was asked again in vain stands behind what was said since', async () => {
  const { set, ask, pass, show, first, second, talk, now, actions } = await openPage()
  set('cut')
  await ask('第一问')
  set('good')
  await pass(1000)
  await ask('第二问')
  await pass(1000)
  set('cut')
  actions.retry(now().items.at(-3)?.id ?? '')
  await settle()
  const shown = talk()
  expect(shown).toEqual(['第二问', 'completed', '第一问', 'failed'])
  await show(second)
  await show(first)
  expect(talk()).toEqual(shown)
})

test('after a reload the words are still there; without their pictures the composer has them', async () => {
  const before = await openPage()
  before.set('cut')
  await before.ask('第一问')
  before.composer.store.setState({ attachments: [photo] })
  await before.ask('图里是什么')
  // The sign-in has run out, and the page lives.
  forgetUserMemory()
  expect(readAsked('u1')[1]?.question?.images).toHaveLength(1)
  endPage()

  const { talk, held, actions, now, requests } = await openPage()
  expect([talk(), held()]).toEqual([
    ['第一问', 'failed'],
    ['图里是什么', 0],
  ])
  actions.retry(now().items.at(-1)?.id ?? '')
  await settle()
  expect([talk(), requests]).toEqual([['第一问', 'completed'], before.requests.slice(0, 1)])
})

const refuse = () => {
  throw new DOMException('full', 'QuotaExceededError')
}
test.each([
  ['refuses it', refuse],
  ['drops it without a word', () => {}],
])('a question can be sent again also where the device %s', async (_, setItem) => {
  const { set, ask, show, first, second, talk, now, actions, requests } = await openPage()
  const device = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(setItem)
  set('cut')
  await ask('第一问')
  await show(second)
  await show(first)
  set('good')
  actions.retry(now().items.at(-1)?.id ?? '')
  await settle()
  device.mockRestore()
  expect([talk(), requests[1]]).toEqual([['第一问', 'completed'], requests[0]])
})

test('a question that the server had all along is in its conversation, and nowhere else', async () => {
  const { set, ask, show, first, second, talk, held, done, pass, now, actions, composer } = await openPage()
  set('cut behind')
  await ask('第一问')
  await show(second)
  await show(first)
  expect([talk(), held()]).toEqual([
    ['第一问', 'failed'],
    ['', 0],
  ])
  done()
  await pass(15_000)
  expect([talk(), held()]).toEqual([
    ['第一问', 'completed'],
    ['', 0],
  ])

  await ask('第二问')
  const question = now().items.at(-2)
  if (question) composer.restoreFailedQuestion(question)
  expect([talk(), held()]).toEqual([
    ['第一问', 'completed'],
    ['第二问', 0],
  ])
  composer.setDraft('第二问\n还有')
  done()
  actions.reload()
  await settle()
  expect(held()).toEqual(['还有', 0])
})

test('a question that the server stores before its answer is shown once, and its answer is waited for', async () => {
  const { set, ask, show, first, second, talk, done, pass } = await openPage()
  set('cut behind')
  await ask('第一问')
  done(false)
  await pass(15_000)
  expect(talk()).toEqual(['第一问', 'failed'])
  await show(second)
  await show(first)
  expect(talk()).toEqual(['第一问', 'streaming'])
})

test('a first question whose id on the server changes with its answer is shown once', async () => {
  const { set, ask, show, first, talk, done, pass, now, actions } = await openPage()
  actions.newChat()
  set('cut behind')
  await ask('第一问')
  done(false)
  const asked = now().conversation ?? first
  await show(first)
  await show(asked)
  expect(talk()).toEqual(['第一问', 'streaming'])
  done()
  await pass(3000)
  expect(talk()).toEqual(['第一问', 'completed'])
})

test('of two questions of the same words, only the one that the server has is over', async () => {
  const { set, ask, talk, done, pass, now, show, first, second } = await openPage()
  set('cut')
  await ask('继续')
  set('good')
  await ask('说说别的')
  set('cut behind')
  await ask('继续')
  done()
  await pass(15_000)
  const left = ['继续', 'failed', '说说别的', 'completed', '继续', 'completed']
  expect(talk()).toEqual(left)
  await show(second)
  await show(first)
  expect([talk(), new Set(now().items.map(({ id }) => id)).size]).toEqual([left, now().items.length])
})

test('another answer that the server has failed, and that then finds no line, is not waited for', async () => {
  const { ask, play, set, show, first, second, now, actions } = await openPage()
  await ask('第一问')
  const answer = now().items.at(-1)
  play('streamfail')
  if (answer) actions.regenerate(answer)
  await settle()
  set('cut')
  actions.retry(now().items.at(-1)?.id ?? '')
  await settle()
  await show(second)
  await show(first)
  expect(now().phase).toBe('idle')
})

test('sent again from the composer it is the same question, once', async () => {
  const { set, ask, composer, now, requests, talk } = await openPage()
  const takeBack = () => {
    const question = now().items.at(-2)
    if (question) composer.restoreFailedQuestion(question)
    return composer.store.getState().draft
  }
  set('cut')
  await ask('第一问')
  await ask(takeBack())
  // Below its failed answer it is meant again, too.
  await ask('第一问')
  takeBack()
  await ask('换个问法')
  set('good')
  await ask('第一问')
  await ask('第一问')
  const keys = requests.map(({ key }) => key)
  expect(keys.map(key => keys.indexOf(key))).toEqual([0, 0, 0, 3, 0, 5])
  expect(talk()).toEqual(['换个问法', 'failed', '第一问', 'completed', '第一问', 'completed'])
})

test.each([
  ['a broken line goes to the same model, with the same search', lineBreaks(), 'gpt-5.6-turbo', 'auto'],
  ['a refusal goes to the model and the search chosen since', refusal, 'another-model', 'off'],
])('a question taken back after %s', async (_, failure, model, webSearch) => {
  const { ask, now, actions, composer, replace } = await openPage()
  replace(failingWith(failure))
  await ask('第一问')
  actions.pickModel('another-model')
  composer.setWebSearch('off')
  const question = now().items.at(-2)
  if (question) composer.restoreFailedQuestion(question)
  expect([now().activeModelId, composer.store.getState().webSearch]).toEqual([model, webSearch])
})

const busy = createApiError({ code: 'RATE_LIMITED', message: '太忙了', status: 429, retryable: true })
test.each([refusal, busy])(
  'what one model refuses ($code) gives way to the same words for another, with another search',
  async failure => {
    const { ask, actions, composer, replace, talk } = await openPage()
    replace(failingWith(failure))
    await ask('第一问')
    replace({ chat: {} })
    actions.pickModel('another-model')
    composer.setWebSearch('off')
    await ask('第一问')
    expect(talk()).toEqual(['第一问', 'completed'])
  },
)

test('a question that was stopped before the server had it gives way to the same words', async () => {
  const { ask, actions, replace, talk } = await openPage()
  replace({ chat: { stream: scriptedStream().stream } })
  void ask('第一问')
  await settle()
  actions.stop()
  await settle()
  expect(talk()).toEqual(['第一问', 'cancelled'])
  replace({ chat: {} })
  await ask('第一问')
  expect(talk()).toEqual(['第一问', 'completed'])
})

test('a question that was stopped before its first word stays in its conversation without its answer', async () => {
  const { ask, actions, now, requests, done, comeBack, show, first, second, talk, held, replace } =
    await openPage()
  const { stream } = scriptedStream()
  replace({ chat: { stream } })
  void ask('第一问')
  await settle()
  actions.stop()
  await settle()
  requests.push({ key: '', request: { conversationId: first.id, content: '第一问' } as ChatStreamRequest })
  done(false)
  await comeBack(6000)
  const answer = now().items.at(-1)
  if (answer) await actions.deleteMessage(answer)
  await show(second)
  await show(first)
  expect([talk(), held()]).toEqual([['第一问'], ['', 0]])
})

test('questions that are taken back while another is answered all come to the composer', async () => {
  const { set, ask, held, now, actions, replace } = await openPage()
  set('cut')
  await ask('第一问')
  await ask('第二问')
  const script = scriptedStream()
  replace({ chat: { stream: script.stream } })
  set('good')
  void ask('第三问')
  await settle()
  const failed = now().items.filter(({ status }) => status === 'failed')
  for (const answer of failed) await actions.deleteMessage(answer)
  await script.end()
  expect(held()).toEqual(['第一问\n第二问', 0])
})

test('new words for a failed question stay in the composer when they do not get through', async () => {
  const { play, now, actions, first, second, show, ask, set, composer, held } = await openPage()
  play('streamfail')
  await ask('第一问')
  play('normal')
  await show(second)
  await show(first)
  const failed = now().items.at(-1)
  if (failed) composer.restoreFailedQuestion(failed)
  set('cut')
  await ask('换个问法')
  expect(held()).toEqual(['换个问法', 0])
  await show(second)
  await show(first)
  expect([held(), composer.store.getState().retryDraft?.messageId]).toEqual([
    ['换个问法', 0],
    failed?.serverId,
  ])

  set('good')
  actions.retry(failed?.id ?? '')
  await settle()
  await show(second)
  await show(first)
  expect([now().items.at(-1)?.status, held()]).toEqual(['completed', ['换个问法', 0]])
})

test.each([lineBreaks(), refusal])(
  'new words for a failed question, sent again after $code, leave no failed answer behind',
  async failure => {
    const { play, now, first, second, show, ask, composer, replace, talk } = await openPage()
    play('streamfail')
    await ask('第一问')
    play('normal')
    await show(second)
    await show(first)
    const failed = now().items.at(-1)
    if (failed) composer.restoreFailedQuestion(failed)
    replace(failingWith(failure))
    await ask('换个问法')
    replace({ chat: {} })
    await ask('换个问法')
    expect(talk()).toEqual(['换个问法', 'completed'])
  },
)

test('a conversation that was deleted elsewhere gives back what was asked there, but nothing a second time', async () => {
  const { set, ask, held, pass, now, composer, replace, demo, actions } = await openPage()
  set('cut')
  await ask('第一问')
  const question = now().items.at(-2)
  if (question) composer.restoreFailedQuestion(question)
  await ask('第二问')
  const messages = () => Promise.reject(createApiError({ code: 'NOT_FOUND', message: '没有了', status: 404 }))
  replace({ conversations: { ...demo.conversations, messages } })
  await pass(15_000)
  actions.newChat()
  expect(held()).toEqual(['第二问', 0])
})

test('a first question whose conversation was deleted elsewhere is another one in the next', async () => {
  const { set, ask, held, pass, now, replace, demo, actions, requests } = await openPage()
  actions.newChat()
  set('cut behind')
  await ask('周末去哪儿')
  const gone = now().conversation?.id ?? ''
  await demo.conversations.remove(gone)
  const messages = () => Promise.reject(createApiError({ code: 'NOT_FOUND', message: '没有了', status: 404 }))
  replace({ conversations: { ...demo.conversations, messages } })
  await pass(15_000)
  actions.newChat()
  expect(held()).toEqual(['周末去哪儿', 0])
  set('good')
  await ask('周末去哪儿')
  expect(now().conversation?.id).not.toBe(gone)
  expect(requests[1]?.key).not.toBe(requests[0]?.key)
})

test('what was asked in a new chat that was never made comes back to its composer, unless it was deleted', async () => {
  const { set, ask, show, actions, now, first, held, composer } = await openPage()
  actions.newChat()
  set('cut')
  await ask('不要了')
  const question = now().items[0]
  expect(question && (await actions.deleteMessage(question))).toBe(true)
  expect(now().items).toEqual([])
  composer.store.setState({ attachments: [photo] })
  await ask('周末去哪儿')
  await show(first)
  expect(held()).toEqual(['', 0])
  actions.newChat()
  await settle()
  expect(held()).toEqual(['周末去哪儿', 1])
})

test('after a reload the first question of a new chat still gets its conversation', async () => {
  const before = await openPage()
  before.actions.newChat()
  before.set('cut')
  await before.ask('周末去哪儿')
  endPage()
  // Whoever writes before the start data have come sees it.
  const ahead = openTestChat()
  expect(openComposer(ahead.chat).composer.store.getState().draft).toBe('周末去哪儿')
  const { actions, held, ask, talk, now } = await openPage()
  actions.newChat()
  await settle()
  expect(held()).toEqual(['周末去哪儿', 0])
  await ask('周末去哪儿')
  expect([talk(), now().conversation?.title]).toEqual([['周末去哪儿', 'completed'], '周末去哪儿'])
})

test('after a reload a first question that was stopped before it had a conversation is in the composer alone', async () => {
  const { actions, ask, replace } = await openPage()
  actions.newChat()
  replace({ conversations: { create: () => new Promise(() => {}) } })
  void ask('周末去哪儿')
  await settle()
  actions.stop()
  await settle()
  endPage()
  const { chat, now } = openTestChat()
  expect([now().items, openComposer(chat).composer.store.getState().draft]).toEqual([[], '周末去哪儿'])
})

test('after a reload that finds the conversation gone, its texts go on in the new chat', async () => {
  const { actions, pass, ask, set, composer } = await openPage()
  actions.newChat()
  await ask('你好')
  set('cut')
  await ask('没发出去')
  composer.setDraft('写到一半')
  await pass(600)
  // The demo begins anew with each page.
  const next = openTestChat()
  const reopened = openComposer(next.chat, next.demo).composer
  await next.start()
  expect(next.now().conversation).toBeNull()
  expect(reopened.store.getState().draft.split('\n')).toEqual(['没发出去', '写到一半'])
})

test('what an earlier version has left on the device goes on, and is read once', async () => {
  const { first } = await openPage()
  const conversationId = first.id
  const asked = { conversationId, requestId: 'r', placeAfter: null, known: [] }
  const lists = {
    unsent: ['没发出去', '还在回答'].map(text => ({ conversationId, text })),
    asked: [
      { ...asked, text: '还在回答', heardAt: Date.parse('2026-09-15T02:00:00Z') },
      { ...asked, text: '早就停了', heardAt: 0 },
    ],
  }
  for (const [name, list] of Object.entries(lists)) {
    sessionStorage.setItem(`qc.vnext.chat.${name}.u1`, JSON.stringify(list))
  }
  const { talk, held } = await openPage()
  expect([talk(), held()]).toEqual([
    ['还在回答', 'streaming'],
    ['没发出去', 0],
  ])
  expect(Object.keys(lists).map(name => sessionStorage.getItem(`qc.vnext.chat.${name}.u1`))).toEqual([
    null,
    null,
  ])
})

test('a record of another form, which a phone would keep for ever, does not close the chat', async () => {
  const before = await openPage()
  before.set('cut')
  await before.ask('第一问')
  endPage()
  const name = 'qc.vnext.chat.unsent.v2.u1'
  const [record] = JSON.parse(sessionStorage.getItem(name) ?? '')
  const odd = [{ foreign: 7 }, { question: { ...record.question, images: 7 } }, { failure: undefined }]
  const records = odd.map((change, index) => ({ ...record, ...change, key: `${index}` }))
  sessionStorage.setItem(name, JSON.stringify(records))
  const { ask, talk } = await openPage()
  await ask('第二问')
  expect(talk()).toEqual(['第一问', 'failed', '第二问', 'completed'])
})
