// @vitest-environment jsdom
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { ChatItem } from '../../core/api/types'
import { createApiError } from '../../core/errors'
import { setTeenMode } from '../../core/flags/teenMode'
import { laterAnswer } from '../../testing/laterAnswer'
import { openTestChat, scriptedStream, settle } from '../testing/openTestChat'
import { withoutTwins } from './turnItems'

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})

const networkFailure = () => createApiError({ code: 'NETWORK_ERROR', message: '断网了', retryable: true })
const unpaid = () => createApiError({ code: 'INSUFFICIENT_BALANCE', message: '余额不足', status: 402 })

async function startedChat(options: Parameters<typeof openTestChat>[0] = {}) {
  const test = openTestChat(options)
  await test.start()
  const ask = (text: string) => test.actions.send(text, [], [], 'auto', null)
  const roles = () => test.now().items.map(({ role, status }) => `${role} ${status}`)
  return { ...test, ask, roles }
}

test('a new chat becomes a conversation in the very commit that names it', async () => {
  const { actions, chat, ask, now, demo } = await startedChat()
  actions.newChat()
  await actions.updateSettings({ systemPrompt: '你是诗人' })
  const pairs: unknown[] = []
  chat.store.subscribe(({ conversation, newChatConversation }) =>
    pairs.push([conversation?.id ?? null, newChatConversation?.id ?? null]),
  )

  expect(await ask('  写一首关于秋天的诗，要有风和落叶，还有一点点忧伤  ')).toBe('ok')
  const { conversation, items, phase } = now()
  expect(conversation).toMatchObject({
    title: '写一首关于秋天的诗，要有风和落叶，还有一',
    systemPrompt: '你是诗人',
  })
  expect(new Set(pairs.map(pair => JSON.stringify(pair)))).toEqual(
    new Set(['[null,null]', JSON.stringify([conversation?.id, conversation?.id])]),
  )
  expect(phase).toBe('idle')
  expect(items).toMatchObject([
    { role: 'user', serverId: 'mock-usr-1', status: 'completed' },
    { role: 'assistant', serverId: 'mock-msg-1', status: 'completed', searchStatus: 'ok' },
  ])
  expect((await demo.conversations.messages(conversation?.id ?? '')).items).toHaveLength(2)
})

test('a turn brings its conversation ahead in the list, below the pinned ones', async () => {
  const { actions, ask, now, pass, demo } = await startedChat()
  const [first, second, third] = now().conversations
  if (!first || !second || !third) throw new Error('The demo has three conversations')
  await actions.togglePin(first)
  actions.switchConversation(third)
  await settle()
  await pass(60_000)
  const list = vi.spyOn(demo.conversations, 'list')
  expect(await ask('你好')).toBe('ok')

  const [pinned, latest, next] = now().conversations
  expect([pinned?.id, latest?.id, next?.id]).toEqual([first.id, third.id, second.id])
  expect(latest).toMatchObject({
    updatedAt: '2026-09-15T02:01:00.000Z',
    lastMessagePreview: now().items.at(-1)?.content.slice(0, 200),
  })
  expect(now().conversation).toBe(latest)
  expect(list).not.toHaveBeenCalled()
})

test('a turn that never reached the backend leaves the list as it was', async () => {
  const { ask, now, replace } = await startedChat()
  const { conversations } = now()
  replace({
    chat: {
      async *stream() {
        yield* []
        throw networkFailure()
      },
    },
  })
  await ask('你好')
  expect(now().items.at(-1)?.status).toBe('failed')
  expect(now().conversations).toBe(conversations)
})

describe('a retry in place', () => {
  test('sends the same request under the same key, whatever was changed since', async () => {
    const script = scriptedStream()
    const { ask, actions, now, roles, play } = await startedChat({
      replace: { chat: { stream: script.stream } },
    })
    actions.newChat()
    const sent = ask('你好')
    await settle()
    await script.send({ type: 'delta', text: '你' })
    await script.end()
    expect(await sent).toBe('ok')
    expect(now().items.at(-1)).toMatchObject({
      status: 'failed',
      content: '你',
      error: { code: 'STREAM_INTERRUPTED', message: '连接中断，回答未完成', retryable: true },
    })

    setTeenMode('u1', true)
    actions.pickModel('another-model')
    await actions.updateSettings({ temperature: 0.2, contextLimit: 3, reasoningEffort: 'high' })
    play('normal')
    actions.retry(now().items.at(-1)?.id ?? '')
    await settle()
    expect(script.requests).toHaveLength(2)
    expect(script.requests[1]).toEqual(script.requests[0])
    expect(roles()).toEqual(['user completed', 'assistant streaming'])

    await script.send({ type: 'completed', messageId: 'm1', userMessageId: 'q1' })
    expect(now().items).toMatchObject([{ serverId: 'q1' }, { serverId: 'm1', content: '' }])
  })

  test('without a connection leaves what there was of the answer', async () => {
    const { stream, send, end } = scriptedStream()
    const { ask, actions, now, replace } = await startedChat({ replace: { chat: { stream } } })
    void ask('你好')
    await settle()
    await send({ type: 'delta', text: '你' })
    await end()
    const offline = () => ({
      [Symbol.asyncIterator]: () => ({ next: () => Promise.reject(networkFailure()) }),
    })
    replace({ chat: { stream: offline } })
    actions.retry(now().items.at(-1)?.id ?? '')
    await settle()
    expect(now().items.at(-1)).toMatchObject({
      status: 'failed',
      content: '你',
      error: { message: '断网了' },
    })
  })

  test('makes the conversation that a lost connection left unmade, once', async () => {
    const chat = await startedChat()
    const create = vi.fn().mockRejectedValueOnce(networkFailure())
    chat.actions.newChat()
    chat.replace({ conversations: { create } })
    await chat.ask('你好')
    expect(chat.now().conversation).toBeNull()
    expect(chat.roles()).toEqual(['user completed', 'assistant failed'])

    create.mockResolvedValue({ ...chat.now().conversations[0], id: 'made' })
    chat.actions.retry(chat.now().items[1]?.id ?? '')
    await settle()
    expect(create.mock.calls[1]).toEqual(create.mock.calls[0])
    expect(chat.now().conversation?.id).toBe('made')
    expect(chat.roles()).toEqual(['user completed', 'assistant completed'])
  })

  test('asks what the question says by then', async () => {
    const { ask, actions, now, play, demo } = await startedChat()
    actions.newChat()
    play('streamfail')
    await ask('你号')
    play('normal')
    const [question, answer] = now().items
    if (!question || !answer) throw new Error('A failed turn shows both')
    expect(await actions.editMessage(question, '你好')).toBe(true)
    actions.retry(answer.id)
    await settle()
    expect(now().items).toMatchObject([
      { content: '你好', status: 'completed' },
      { role: 'assistant', status: 'completed' },
    ])
    const { items } = await demo.conversations.messages(now().conversation?.id ?? '')
    expect(items.map(({ content }) => content)).toEqual(['你好', now().items[1]?.content])
  })

  test('of the question itself leaves no earlier attempt below the answer', async () => {
    const { ask, actions, now, play, roles } = await startedChat()
    actions.newChat()
    await ask('你好')
    play('streamfail')
    await ask('再见')
    play('normal')
    // Reads the question anew, failed as the server has it.
    await actions.compact()
    expect(roles().slice(2)).toEqual(['user failed', 'assistant failed'])
    actions.retry(now().items[2]?.id ?? '')
    await settle()
    expect(roles().slice(2)).toEqual(['user completed', 'assistant completed'])
  })

  test('behind a compaction does not go out from a page that was left meanwhile', async () => {
    const { start, actions, now, play, replace } = openTestChat()
    const leave = await start()
    play('ctxtimeout')
    await actions.send('你好', [], [], 'auto', null)
    play('normal')
    const stream = vi.fn(scriptedStream().stream)
    replace({ chat: { stream } })
    actions.compactAndRetry(now().items.at(-1)?.id ?? '')
    leave()
    await settle()
    expect(stream).not.toHaveBeenCalled()
  })

  test('that cannot be paid keeps the answer, to be tried again after topping up', async () => {
    const { ask, actions, now, play, roles } = await startedChat()
    actions.newChat()
    play('streamfail')
    await ask('你好')
    play('insufficient')
    actions.retry(now().items[1]?.id ?? '')
    await settle()
    expect(now().banner).toMatchObject({ code: 'INSUFFICIENT_BALANCE' })
    expect(roles()).toEqual(['user completed', 'assistant failed'])
    // The page offers "重试" only for errors that say so.
    expect(now().items[1]?.error).toMatchObject({ retryable: true })

    play('normal')
    actions.retry(now().items[1]?.id ?? '')
    await settle()
    expect(now().banner).toBeNull()
    expect(roles()).toEqual(['user completed', 'assistant completed'])
  })
})

test('a first message that cannot be paid leaves the new chat as it was', async () => {
  const chat = await startedChat()
  const { actions, ask, now, demo } = chat
  const scene = now().scenes[0]
  if (!scene) throw new Error('The demo has scenes')
  const before = await demo.conversations.list()
  actions.newChat()
  actions.pickScene(scene)
  chat.replace({
    chat: {
      async *stream() {
        yield* []
        throw unpaid()
      },
    },
  })

  expect(await ask('你好')).toBe('restore_composer')
  expect(now()).toMatchObject({
    conversation: null,
    newChatConversation: { rolledBack: true },
    items: [],
    phase: 'idle',
    banner: { message: '余额不足' },
    activeScene: { id: scene.id },
    settings: { systemPrompt: scene.body },
  })
  await settle()
  expect(await demo.conversations.list()).toEqual(before)
})

describe('stop', () => {
  test.each([
    { when: 'before the first event', events: 0, cancels: [] },
    { when: 'while the answer comes', events: 1, cancels: ['req-1'] },
  ])('$when ends the turn at once, and tells the backend what it can', async ({ events, cancels }) => {
    const script = scriptedStream()
    const cancel = vi.fn(async () => {})
    const { ask, actions, now } = await startedChat({ replace: { chat: { stream: script.stream, cancel } } })
    const sent = ask('你好')
    await settle()
    for (let count = 0; count < events; count += 1) await script.send({ type: 'delta', text: '好' })
    actions.stop()
    expect(await sent).toBe('ok')
    expect(now().phase).toBe('idle')
    expect(now().items.at(-1)).toMatchObject({ status: 'cancelled', content: events ? '好' : '' })
    expect(cancel.mock.calls.map(([requestId]: unknown[]) => requestId)).toEqual(cancels)

    await script.send({ type: 'delta', text: '迟到' })
    expect(now().items.at(-1)?.content).not.toContain('迟到')
  })

  test('leaves the half answer, but no blank one, when its question is deleted that the server has not kept', async () => {
    const script = scriptedStream()
    const { ask, actions, now } = await startedChat({ replace: { chat: { stream: script.stream } } })
    actions.newChat()
    void ask('你好')
    await settle()
    await script.send({ type: 'delta', text: '好' })
    actions.stop()
    await settle()
    const [question] = now().items
    if (question) await actions.deleteMessage(question)
    expect(now().items).toMatchObject([{ role: 'assistant', content: '好' }])

    void ask('再问一次')
    await settle()
    actions.stop()
    await settle()
    const unheard = now().items.at(-2)
    if (unheard) await actions.deleteMessage(unheard)
    expect(now().items).toHaveLength(1)
  })

  test.each(['create', 'update'])(
    'while the conversation is being made sends nothing and leaves none behind, in the midst of "%s"',
    async slow => {
      const chat = await startedChat()
      const made = chat.now().conversations[0]
      if (!made) throw new Error('The demo has conversations')
      const later = laterAnswer<void>()
      const answer = (name: string) => async () => {
        if (name === slow) await later.promise
        return { ...made, id: 'late' }
      }
      const remove = vi.fn(async () => {})
      const stream = vi.fn()
      const conversations = { create: answer('create'), update: answer('update'), remove }
      chat.replace({ conversations, chat: { stream } })
      chat.actions.newChat()
      await chat.actions.updateSettings({ systemPrompt: '你是诗人' })
      const sent = chat.ask('你好')
      await settle()
      chat.actions.stop()
      expect(await sent).toBe('ok')
      later.resolve()
      await settle()
      expect(chat.now().conversation).toBeNull()
      expect(remove).toHaveBeenCalledWith('late')
      expect(stream).not.toHaveBeenCalled()
    },
  )

  test('by leaving the page, too: asked again on the next one, the question gets another conversation', async () => {
    const keys: string[] = []
    const create = (_: unknown, key: string) => {
      keys.push(key)
      return new Promise<never>(() => {})
    }
    const replace = { conversations: { create } }
    const first = openTestChat({ replace })
    const leave = await first.start()
    first.actions.newChat()
    void first.actions.send('你好', [], [], 'auto', null)
    leave()
    await settle()
    const next = await startedChat({ replace })
    next.actions.newChat()
    next.actions.handedBackTaken()
    void next.ask('你好')
    expect(new Set(keys).size).toBe(2)
  })
})

test('the end of an answer does not compare every message of a long talk with every other', async () => {
  const { now } = await startedChat()
  let reads = 0
  const talk = Array.from({ length: 1000 }, (_, number) => ({
    ...now().items[0],
    get serverId() {
      reads += 1
      return `m${number}`
    },
  }))
  expect(withoutTwins(talk as ChatItem[])).toHaveLength(1000)
  expect(reads).toBeLessThan(10_000)
})

test('an answer is written to the page once a frame, and whole at its end', async () => {
  const script = scriptedStream()
  const { ask, now, chat, nextFrame } = await startedChat({ replace: { chat: { stream: script.stream } } })
  const sent = ask('你好')
  await settle()
  const others = now().items.slice(0, -1)
  let writes = 0
  chat.store.subscribe(() => {
    writes += 1
  })
  for (const text of ['一', '二', '三']) await script.send({ type: 'delta', text })
  expect(writes).toBe(0)
  nextFrame()
  expect([writes, now().phase, now().items.at(-1)?.content]).toEqual([1, 'streaming', '一二三'])
  for (const [index, item] of others.entries()) expect(now().items[index]).toBe(item)

  await script.send({ type: 'delta', text: '四' })
  await script.send({ type: 'completed', messageId: 'm1' })
  expect(await sent).toBe('ok')
  expect([writes, now().phase, now().items.at(-1)?.content]).toEqual([2, 'idle', '一二三四'])
})

test('without streaming the answer shows when it is complete, its reasoning before', async () => {
  const script = scriptedStream()
  const { ask, actions, now, nextFrame } = await startedChat({ replace: { chat: { stream: script.stream } } })
  await actions.updateSettings({ streamEnabled: false })
  const sent = ask('你好')
  await settle()
  await script.send({ type: 'delta', text: '答' })
  nextFrame()
  expect([now().phase, now().items.at(-1)?.content]).toEqual(['connecting', ''])
  await script.send({ type: 'reasoning', text: '想' })
  nextFrame()
  expect(now().items.at(-1)).toMatchObject({ content: '', reasoning: '想' })
  await script.send({ type: 'failed', code: 'X', message: '坏了', retryable: true })
  await sent
  expect(now().items.at(-1)).toMatchObject({ content: '答', status: 'failed' })
})

describe('a failed question from the composer', () => {
  const failedQuestion = async () => {
    const chat = await startedChat()
    chat.actions.newChat()
    chat.play('streamfail')
    await chat.actions.send('看图', [{ dataUrl: 'data:image/jpeg;base64,AA' }], [], 'auto', null)
    const { conversation } = chat.now()
    if (!conversation) throw new Error('The failed turn made a conversation')
    chat.actions.switchConversation(conversation)
    await settle()
    const question = chat.now().items.at(-1)
    expect(question).toMatchObject({ role: 'user', status: 'failed' })
    const target = {
      messageId: question?.serverId ?? '',
      expectedRequestId: question?.requestId ?? '',
      imageIndexes: [],
      fileIndexes: [],
    }
    return { ...chat, target }
  }

  test('is asked in its place, without the pictures that were taken out', async () => {
    const { actions, now, play, target, demo } = await failedQuestion()
    play('normal')
    expect(await actions.send('不看图了', [], [], 'off', target)).toBe('ok')
    expect(now().items).toMatchObject([
      { serverId: target.messageId, content: '不看图了', images: [], status: 'completed' },
      { role: 'assistant', status: 'completed' },
    ])
    expect(now().items[1]).not.toHaveProperty('searchStatus')
    const { items } = await demo.conversations.messages(now().conversation?.id ?? '')
    expect(items[0]?.content).toBe('不看图了')
  })

  test('that fails again leaves one failed answer: the backend refuses the earlier attempts', async () => {
    const { actions, now, roles, target } = await failedQuestion()
    for (let attempt = 0; attempt < 2; attempt += 1) {
      const expectedRequestId = now().items[0]?.requestId ?? ''
      expect(await actions.send('看图', [], [], 'off', { ...target, expectedRequestId })).toBe('ok')
      expect(roles()).toEqual(['user failed', 'assistant failed'])
    }
  })

  test('goes back to the composer also when an earlier attempt was heard of', async () => {
    const { actions, replace, target } = await failedQuestion()
    const script = scriptedStream()
    replace({ chat: { stream: script.stream } })
    const sent = actions.send('换个问法', [], [], 'auto', target)
    await settle()
    await script.send({ type: 'delta', text: '好' })
    await script.end()
    expect(await sent).toBe('ok')
    const conflict = createApiError({ code: 'CHAT_RETRY_CONFLICT', message: '已变', status: 409 })
    replace({
      chat: {
        async *stream() {
          yield* []
          throw conflict
        },
      },
    })
    expect(await actions.send('换个问法', [], [], 'auto', target)).toBe('restore_composer')
  })

  test('goes back to the composer when it has moved on elsewhere', async () => {
    const { actions, play, target, toasts } = await failedQuestion()
    play('normal')
    const stale = { ...target, expectedRequestId: 'other' }
    expect(await actions.send('看图', [], [], 'auto', stale)).toBe('restore_composer')
    expect(await actions.send('看图', [], [], 'auto', { ...target, messageId: 'gone' })).toBe(
      'restore_composer',
    )
    expect(toasts.at(-1)).toBe('这条已经不能就地重试了，请重新发送一次')
  })
})

test('a price group that is gone is forgotten, and the text comes back', async () => {
  const chat = await startedChat()
  const group = chat.now().groups?.at(-1)
  if (!group) throw new Error('The demo has price groups')
  chat.actions.newChat()
  chat.actions.pickGroup(group.id)
  const gone = createApiError({ code: 'GROUP_NOT_FOUND', message: '没有了', status: 404 })
  chat.replace({
    chat: {
      async *stream() {
        yield* []
        throw gone
      },
    },
  })
  expect(await chat.ask('你好')).toBe('restore_composer')
  expect(chat.now().conversation).toBeNull()
  expect(chat.now().activeGroupId).not.toBe(group.id)
  expect(chat.toasts.at(-1)).toBe('该分组已不可用，已回到默认分组，请重新发送')
})
