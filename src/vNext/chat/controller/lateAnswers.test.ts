// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ChatMessage, MessageStatus, Page } from '../../core/api/types'
import { createApiError } from '../../core/errors'
import { noteServerTime } from '../../core/serverClock'
import { readAsked } from '../rules/askedTurns'
import { openComposer } from '../testing/fakeChat'
import { openTestChat, scriptedStream, settle } from '../testing/openTestChat'

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})

const QUESTION = '周末去哪儿？'

/**
 * Asks, hears the beginning of the answer and leaves; the server goes on, and the next page asks it. Before that, the
 * line may break in the middle of another answer.
 */
async function leaveInMidAnswer(broken?: string) {
  const script = scriptedStream()
  const first = openTestChat({ replace: { chat: { stream: script.stream } } })
  const { composer, close } = openComposer(first.chat, first.demo)
  const leave = await first.start()
  const conversationId = first.now().conversation?.id ?? ''
  const ask = async (text: string, requestId: string) => {
    composer.setDraft(text)
    void composer.submit(text)
    await settle()
    await script.send({ type: 'delta', text: '如果', requestId })
  }
  if (broken) {
    await ask(broken, 'req-0')
    await script.end()
  }
  await ask(QUESTION, 'req-1')
  first.nextFrame()
  close()
  leave()
  await settle()

  const stored: ChatMessage[] = []
  let isReady: Promise<unknown> | null = null
  const cancel = vi.fn(async () => {})
  const messages = async (id: string): Promise<Page<ChatMessage>> => {
    await isReady
    const page = await first.demo.conversations.messages(id)
    return id === conversationId ? { ...page, items: [...page.items, ...stored] } : page
  }
  const next = openTestChat({ replace: { conversations: { messages }, chat: { cancel } } })
  const reopened = openComposer(next.chat, { conversations: { messages } }).composer
  await next.start()
  return {
    ...next,
    cancel,
    draft: () => reopened.store.getState().draft,
    last: () => next.now().items.slice(-2),
    /** Messages that are asked for from now on come when the returned function is called. */
    holdMessages() {
      let release = () => {}
      isReady = new Promise<void>(resolve => {
        release = resolve
      })
      return release
    },
    stored,
    store: (role: 'user' | 'assistant', content: string) => {
      const message = { id: `stored-${role}`, requestId: 'req-1', role, content, status: 'completed' }
      stored.push({ ...message, createdAt: '2026-09-15T02:00:00Z' } as ChatMessage)
    },
  }
}

test('a question whose page was left is shown being answered, and never offered as unsent', async () => {
  const { now, last, draft, pass, store } = await leaveInMidAnswer()
  const underway = [{ content: QUESTION }, { content: '如果', status: 'streaming' }]
  expect(last()).toMatchObject(underway)
  expect([now().phase, now().isTiedUp, draft()]).toEqual(['connecting', false, ''])

  // Some servers store the question before its answer.
  store('user', QUESTION)
  await pass(3000)
  expect(last()).toMatchObject(underway)

  store('assistant', '如果只有一天，去一座老城。')
  await pass(3000)
  expect(last()).toMatchObject([
    { serverId: 'stored-user' },
    { serverId: 'stored-assistant', status: 'completed' },
  ])
  expect([now().phase, draft()]).toEqual(['idle', ''])
})

test('two questions whose line broke are both looked for, each where it was asked', async () => {
  const { now, draft, pass, store } = await leaveInMidAnswer('哪儿人少？')
  const ends = () =>
    now()
      .items.slice(-4)
      .map(({ content, status }) => `${content} ${status}`)
  const asked = ['哪儿人少？ completed', `${QUESTION} completed`]
  expect(ends()).toEqual([asked[0], '如果 streaming', asked[1], '如果 streaming'])
  store('user', QUESTION)
  store('assistant', '去一座老城。')
  await pass(3000)
  expect(ends()).toEqual([asked[0], '如果 streaming', asked[1], '去一座老城。 completed'])
  await pass(200_000)
  expect([ends(), draft()]).toEqual([[asked[0], '如果 failed', asked[1], '去一座老城。 completed'], ''])
})

test('the answer to an older question neither passes for the latest nor revives one that was stopped', async () => {
  const { now, actions, pass, store, stored } = await leaveInMidAnswer('哪儿人少？')
  const { conversation } = now()
  store('user', '哪儿人少？')
  store('assistant', '去海边。')
  for (const message of stored.splice(0)) {
    stored.push({ ...message, id: `older-${message.role}`, requestId: 'req-0' })
  }
  store('user', QUESTION)
  actions.stop()
  await pass(2000)
  expect(now().conversation?.lastMessagePreview).toBe(conversation?.lastMessagePreview)
  if (conversation) actions.switchConversation(conversation)
  await settle()
  expect([now().phase, now().items.at(-1)?.content]).toEqual(['idle', QUESTION])
})

test('an answer is found also when its conversation is opened anew while it is looked for', async () => {
  const { now, actions, last, pass, store, holdMessages } = await leaveInMidAnswer()
  const { conversation } = now()
  if (conversation) actions.switchConversation(conversation)
  const release = holdMessages()
  await settle()
  await pass(3000)
  release()
  store('user', QUESTION)
  store('assistant', '如果只有一天，去一座老城。')
  await pass(3000)
  expect(last()).toMatchObject([{ serverId: 'stored-user' }, { serverId: 'stored-assistant' }])
  expect(now().phase).toBe('idle')
})

test('a question whose answer is seen only long after does not come back when it is deleted', async () => {
  const { now, actions, draft, pass, store, stored } = await leaveInMidAnswer()
  const { conversation } = now()
  if (!conversation) throw new Error('The question has a conversation')
  const reopen = async () => {
    actions.switchConversation(conversation)
    await settle()
  }
  actions.newChat()
  store('user', QUESTION)
  store('assistant', '去一座老城。')
  await pass(200_000)
  await reopen()
  expect(readAsked('u1')).toEqual([])
  stored.length = 0
  await reopen()
  expect(draft()).toBe('')
})

test('a question of which the server stored nothing can be sent again, and comes back soon after "stop"', async () => {
  const silent = await leaveInMidAnswer()
  await silent.pass(100_000)
  expect(silent.draft()).toBe('')
  await silent.pass(100_000)
  const unsent = [{ content: QUESTION }, { status: 'failed', error: { retryable: true } }]
  expect([silent.now().phase, silent.last(), silent.draft()]).toMatchObject(['idle', unsent, ''])

  sessionStorage.clear()
  localStorage.clear()
  const stopped = await leaveInMidAnswer()
  stopped.actions.stop()
  expect(stopped.now().phase).toBe('idle')
  await stopped.pass(2000)
  expect(stopped.cancel).toHaveBeenCalledWith('req-1', expect.anything())
  expect(stopped.draft()).toBe(QUESTION)
})

test('an old conversation is not asked for with every new chat because something was stopped there', async () => {
  const { actions } = await leaveInMidAnswer()
  actions.stop()
  const get = vi.fn()
  const list = async () => ({ items: [], nextCursor: 'older' })
  await openTestChat({ replace: { conversations: { list, get } } }).start()
  expect([readAsked('u1')[0]?.stage, get.mock.calls]).toEqual(['stopped', []])
})

test('a question does not come back from a conversation that was deleted while it was answered', async () => {
  const { stream } = scriptedStream()
  const { chat, demo, now, actions, start } = openTestChat({ replace: { chat: { stream } } })
  const { composer } = openComposer(chat, demo)
  await start()
  composer.setDraft(QUESTION)
  void composer.submit(QUESTION)
  await settle()
  expect(readAsked('u1')).toHaveLength(1)
  const { conversation } = now()
  if (conversation) await actions.deleteConversation(conversation)
  await settle()
  expect([now().conversation, readAsked('u1')]).toEqual([null, []])
})

/** Opens the chat after another device has asked something there. */
async function openBesideAnother(createdAt: string) {
  const stored: ChatMessage[] = []
  const store = (role: 'user' | 'assistant', content: string, status: MessageStatus = 'completed') => {
    const message = { id: `stored-${role}`, requestId: 'req-9', role, content, status, createdAt }
    stored.splice(role === 'user' ? 0 : 1, 1, message as ChatMessage)
  }
  const stream = vi.fn(scriptedStream().stream)
  const test = openTestChat({ replace: { chat: { stream } } })
  const deleteMessage = async () => void stored.pop()
  const messages = async (id: string): Promise<Page<ChatMessage>> => {
    const page = await test.demo.conversations.messages(id)
    return { ...page, items: [...page.items, ...stored] }
  }
  test.replace({ conversations: { messages, deleteMessage } })
  return { ...test, stream, store, last: () => test.now().items.slice(-2) }
}

test('whoever comes back in the middle of an answer for another device sees all of it', async () => {
  const { start, store, pass, comeBack, now, last } = await openBesideAnother('2026-09-15T02:01:00Z')
  await start()
  store('user', QUESTION)
  store('assistant', '如果', 'streaming')
  await comeBack(60_000)
  expect(last()).toMatchObject([{ content: QUESTION }, { content: '如果', status: 'streaming' }])
  store('assistant', '如果只有一天。')
  await pass(3000)
  expect([now().phase, last()[1]]).toMatchObject(['idle', { content: '如果只有一天。', status: 'completed' }])
})

test('an answer that another device waits for is waited for here, whatever the server has of it', async () => {
  const { start, store, pass, now, last, actions } = await openBesideAnother('2026-09-15T02:00:00Z')
  store('user', QUESTION)
  await start()
  expect([now().phase, last()]).toMatchObject([
    'connecting',
    [{ content: QUESTION }, { status: 'streaming' }],
  ])
  store('assistant', '如果', 'streaming')
  await pass(3000)
  expect(last()[1]).toMatchObject({ content: '如果', status: 'streaming' })
  store('assistant', '如果只有一天。')
  await pass(3000)
  expect([now().phase, last()[1]]).toMatchObject(['idle', { content: '如果只有一天。', status: 'completed' }])

  const { conversation, items } = now()
  const answer = items.at(-1)
  if (!conversation || !answer) throw new Error('The answer is there')
  await actions.deleteMessage(answer)
  actions.newChat()
  await actions.switchConversation(conversation)
  await settle()
  expect([now().phase, now().items.at(-1)?.content]).toEqual(['idle', QUESTION])
})

test('an old question is not waited for on a device whose clock is behind', async () => {
  const { start, store, pass, now } = await openBesideAnother('2026-09-15T04:00:00Z')
  store('user', QUESTION)
  await start()
  expect(now().phase).toBe('connecting')
  noteServerTime(new Date(Date.now() + 3 * 3_600_000).toISOString(), Date.now())
  await pass(3000)
  expect(now().phase).toBe('idle')
  noteServerTime(new Date().toISOString(), Date.now())
})

test('an answer is waited for also when an older message is deleted meanwhile', async () => {
  const { start, store, now, actions, pass } = await openBesideAnother('2026-09-15T02:00:00Z')
  const leave = await start()
  void actions.send(QUESTION, [], [], 'off', null)
  await settle()
  leave()
  await settle()
  store('user', QUESTION)
  store('assistant', '如果', 'streaming')
  await start()
  const { conversation, items } = now()
  expect(items.at(-1)?.status).toBe('streaming')
  if (items[0]) await actions.deleteMessage(items[0])
  store('assistant', '如果只有一天。')
  await pass(3000)
  if (conversation) actions.switchConversation(conversation)
  await settle()
  const asked = now().items.filter(({ content }) => content === QUESTION)
  expect([asked.length, now().items.at(-1)?.content]).toEqual([1, '如果只有一天。'])
})

test('a question without an answer is asked again only if nobody has answered it since', async () => {
  const { start, store, now, last, actions, stream } = await openBesideAnother('2026-09-14T02:00:00Z')
  store('user', QUESTION)
  await start()
  const [, question] = last()
  if (!question) throw new Error('The question is there')
  expect([now().phase, question.content]).toEqual(['idle', QUESTION])
  store('assistant', '如果只有一天。')
  actions.regenerate(question)
  actions.regenerate(question)
  await settle()
  expect([now().phase, last()[1]?.content]).toEqual(['idle', '如果只有一天。'])
  expect(stream).not.toHaveBeenCalled()
})

test('what was stopped can be answered anew, and what is deleted after a broken line is gone on the server, too', async () => {
  const script = scriptedStream()
  const { demo, replace, start, actions, now, pass } = openTestChat({
    replace: { chat: { stream: script.stream } },
  })
  const deleteMessage = vi.fn(async () => {})
  const stored = ['user', 'assistant'].map(role => ({
    id: `stored-${role}`,
    role,
    requestId: 'req-1',
    content: '',
  }))
  const messages = async () => ({ items: stored as ChatMessage[], nextCursor: null })
  await start()
  replace({ conversations: { ...demo.conversations, messages, deleteMessage } })
  const ask = async () => {
    void actions.send(QUESTION, [], [], 'off', null)
    await settle()
    await script.send({ type: 'delta', text: '如果' })
  }
  const ids = () =>
    now()
      .items.slice(-2)
      .map(({ serverId }) => serverId)

  await ask()
  actions.stop()
  await settle()
  await pass(2000)
  expect(ids()).toEqual(['stored-user', 'stored-assistant'])

  await ask()
  await script.end()
  expect(ids()).toEqual([undefined, undefined])
  const { conversation, items } = now()
  const question = items.at(-2)
  const deletion = question && actions.deleteMessage(question)
  // Nobody waits for a slow server.
  actions.newChat()
  expect(await deletion).toBe(true)
  expect(deleteMessage).toHaveBeenCalledWith(conversation?.id, 'stored-user')
  expect(readAsked('u1')).toEqual([])

  await ask()
  await script.end()
  // The server may store a question only with its answer.
  stored.length = 0
  const [unstored] = now().items.slice(-2)
  if (unstored) await actions.deleteMessage(unstored)
  expect(readAsked('u1')).toEqual([])
})

test('a question taken back is found if the server has it, and its answer does not serve the same words later', async () => {
  const { chat, demo, replace, start, now, pass } = openTestChat()
  const { composer } = openComposer(chat, demo)
  await start()
  const keys: string[] = []
  const stream: QichuanApi['chat']['stream'] = (request, options) => ({
    async *[Symbol.asyncIterator]() {
      keys.push(options.idempotencyKey)
      for await (const event of demo.chat.stream(request, options)) if (keys.length > 1) yield event
      if (keys.length === 1) throw createApiError({ code: 'NETWORK_ERROR', message: '断网了' })
    },
  })
  replace({ chat: { stream } })
  const ask = async (text: string) => {
    composer.setDraft(text)
    await composer.submit(text)
  }
  await ask('继续')
  const question = now().items.at(-2)
  if (question) composer.restoreFailedQuestion(question)
  expect(composer.store.getState().draft).toBe('继续')
  await ask('继续，写得长一点')
  await pass(15_000)
  const asked = () => now().items.flatMap(({ role, content }) => (role === 'user' ? content : []))
  expect(asked().slice(-2)).toEqual(['继续', '继续，写得长一点'])
  await ask('继续')
  expect(asked().slice(-3)).toEqual(['继续', '继续，写得长一点', '继续'])
  expect(new Set(keys).size).toBe(3)
})
