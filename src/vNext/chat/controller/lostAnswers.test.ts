// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { ChatItem, ChatStreamOptions, ChatStreamRequest, Conversation } from '../../core/api/types'
import { type ApiError, createApiError } from '../../core/errors'
import { setChatHandoff } from '../../core/flags/handoffs'
import { setTeenMode } from '../../core/flags/teenMode'
import type { ChatActions, ChatState } from '../state/chatState'
import { openTestChat, scriptedStream, settle } from '../testing/openTestChat'
import { updateConversation } from './conversationWrites'

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})

const DOUBT = '没有等到回复，可能已经生效；再试一次也只会生效一次'

const silence = (status = 502) => createApiError({ code: 'SERVER_ERROR', message: '网关', status })
const running = createApiError({ code: 'IDEMPOTENCY_IN_PROGRESS', message: '正在处理', status: 409 })

type Name = 'create' | 'update' | 'remove' | 'updateMessage' | 'deleteMessage' | 'duplicate' | 'compact'

/** The backend does what it is asked, but a gateway answers in its place. */
async function openBehindGateway() {
  const chat = openTestChat()
  await chat.start()
  const calls: unknown[][] = []
  const loseAnswersOf = (name: Name) => {
    const call = chat.demo.conversations[name] as (...args: unknown[]) => Promise<unknown>
    const lost = async (...args: unknown[]) => {
      calls.push(args)
      await call(...args)
      throw silence()
    }
    chat.replace({ conversations: { [name]: lost } })
  }
  const [, other] = chat.now().conversations
  const [, message] = chat.now().items
  if (!other || !message) throw new Error('The demo has two chats, and messages in the first')
  return { ...chat, calls, loseAnswersOf, other, message }
}

interface Things {
  readonly other: Conversation
  readonly message: ChatItem
}

interface Write {
  readonly name: Name
  readonly act: (actions: ChatActions, things: Things) => Promise<unknown>
  readonly isShown: (state: ChatState, things: Things) => boolean
}

const inList = ({ conversations }: ChatState, { id }: Conversation) =>
  conversations.find(conversation => conversation.id === id)

const WRITES: readonly [string, Write][] = [
  [
    'a new name',
    {
      name: 'update',
      act: (actions, { other }) => actions.renameConversation(other, '新名字'),
      isShown: (state, { other }) => inList(state, other)?.title === '新名字',
    },
  ],
  [
    'a pin',
    {
      name: 'update',
      act: (actions, { other }) => actions.togglePin(other),
      isShown: (state, { other }) => inList(state, other)?.pinned === true,
    },
  ],
  [
    'an instruction',
    {
      name: 'update',
      act: actions => actions.updateSettings({ systemPrompt: '你是诗人' }),
      isShown: ({ settings }) => settings.systemPrompt === '你是诗人',
    },
  ],
  [
    'a deleted conversation',
    {
      name: 'remove',
      act: (actions, { other }) => actions.deleteConversation(other),
      isShown: (state, { other }) => !inList(state, other),
    },
  ],
  [
    'a changed message',
    {
      name: 'updateMessage',
      act: (actions, { message }) => actions.editMessage(message, '改过的话'),
      isShown: ({ items }) => items[1]?.content === '改过的话',
    },
  ],
  [
    'a deleted message',
    {
      name: 'deleteMessage',
      act: (actions, { message }) => actions.deleteMessage(message),
      isShown: ({ items }, { message }) => items.every(({ id }) => id !== message.id),
    },
  ],
  [
    'a compaction',
    {
      name: 'compact',
      act: async actions => (await actions.compact()) === 'ok',
      isShown: ({ conversation }) => Boolean(conversation?.contextSummary),
    },
  ],
]

test.each(WRITES)('%s is found on the backend when its answer was lost', async (_, write) => {
  const chat = await openBehindGateway()
  chat.loseAnswersOf(write.name)
  expect(write.isShown(chat.now(), chat)).toBe(false)
  expect(await write.act(chat.actions, chat)).toBe(true)
  expect(write.isShown(chat.now(), chat)).toBe(true)
  expect(chat.calls).toHaveLength(1)
  expect(chat.toasts).not.toContain(DOUBT)
})

test.each(WRITES)('%s that is not there is left as it was, and said to be in doubt', async (_, write) => {
  const chat = await openBehindGateway()
  const nobody = () => Promise.reject(silence(504))
  chat.replace({ conversations: { [write.name]: nobody } })
  expect(await write.act(chat.actions, chat)).toBe(false)
  expect(write.isShown(chat.now(), chat)).toBe(false)
  expect(chat.toasts).toEqual([DOUBT])
})

test('what another device has deleted goes without complaint', async () => {
  const { replace, actions, other, message, now } = await openBehindGateway()
  const gone = () => Promise.reject(createApiError({ code: 'NOT_FOUND', message: '没有了', status: 404 }))
  replace({ conversations: { remove: gone, deleteMessage: gone } })
  expect(await actions.deleteConversation(other)).toBe(true)
  expect(await actions.deleteMessage(message)).toBe(true)
  expect([inList(now(), other), now().items.includes(message)]).toEqual([undefined, false])
})

test('a copy whose answer was lost shows in the list, and is asked for again under its key', async () => {
  const { loseAnswersOf, calls, actions, other, now, toasts } = await openBehindGateway()
  const count = now().conversations.length
  loseAnswersOf('duplicate')
  await actions.duplicateConversation(other)
  expect([now().conversations.length, toasts]).toEqual([count + 1, [DOUBT]])
  await actions.duplicateConversation(other)
  expect(now().conversations).toHaveLength(count + 1)
  expect(calls[0]).toEqual(calls[1])
})

test('a draft of the memory whose answer was lost is asked for again until the story has gone on', async () => {
  const { start, demo, replace, actions } = openTestChat({ mode: 'tavern' })
  await demo.roleplay.attest()
  const { conversation } = await demo.roleplay.startConversation('rp-demo-11', undefined, 'start')
  setChatHandoff('u1', { conversation })
  await start()
  const memoryDraft = vi.fn((..._: unknown[]) => Promise.reject(silence()))
  replace({ roleplay: { memoryDraft } })
  await actions.memoryDraft()
  await actions.memoryDraft()
  await actions.send('我们去码头', [], [], 'off', null)
  await actions.memoryDraft()
  const [first, again, later] = memoryDraft.mock.calls.map(([, , key]) => key)
  expect([again === first, later === first]).toEqual([true, false])
})

test('another question in a new chat goes to the conversation that the first may have made', async () => {
  const { loseAnswersOf, calls, replace, actions, now, demo } = await openBehindGateway()
  actions.newChat()
  loseAnswersOf('create')
  await actions.send('周末去哪儿', [], [], 'off', null)
  expect(now().items.at(-1)?.error).toMatchObject({
    message: '没有等到回答；重试不会重复扣费',
    retryable: true,
  })
  replace({ conversations: {} })
  await actions.send('换个问法', [], [], 'off', null)
  const { items } = await demo.conversations.list()
  expect(calls).toHaveLength(1)
  expect(items.filter(({ title }) => ['周末去哪儿', '换个问法'].includes(title))).toEqual([
    expect.objectContaining({ id: now().conversation?.id }),
  ])
})

test('a question in a new chat is kept, also when the conversation of its lost attempt was deleted', async () => {
  const { loseAnswersOf, replace, actions, comeBack, now, demo } = await openBehindGateway()
  actions.newChat()
  loseAnswersOf('create')
  await actions.send('周末去哪儿', [], [], 'off', null)
  replace({ conversations: {} })
  await comeBack(60_000)
  const made = now().conversations.find(({ title }) => title === '周末去哪儿')
  expect(made && (await actions.deleteConversation(made))).toBe(true)
  actions.retry(now().items.at(-1)?.id ?? '')
  await vi.waitFor(() => expect(now().phase).toBe('idle'))
  const { items } = await demo.conversations.list()
  expect(items.map(({ id }) => id)).toContain(now().conversation?.id)
})

test('a question that comes back from a new chat leaves alone what its lost attempt has made', async () => {
  const { loseAnswersOf, replace, actions, comeBack, now, demo, play } = await openBehindGateway()
  const ask = (text: string) => actions.send(text, [], [], 'off', null)
  actions.newChat()
  loseAnswersOf('create')
  await ask('周末去哪儿')
  replace({ conversations: {} })
  await comeBack(60_000)
  const [made] = now().conversations
  if (made) actions.switchConversation(made)
  await settle()
  await ask('这里正好问点别的')
  actions.newChat()
  actions.handedBackTaken()
  play('insufficient')
  expect(await ask('周末去哪儿')).toBe('restore_composer')
  play('normal')
  await ask('写一首诗')
  const { items } = await demo.conversations.list()
  expect(items.slice(0, 2).map(({ title }) => title)).toEqual(['写一首诗', '周末去哪儿'])
})

test('a conversation that was refused is not asked for again in the same words', async () => {
  const { replace, actions } = await openBehindGateway()
  const refusal = createApiError({ code: 'MODEL_UNAVAILABLE', message: '下架了', status: 400 })
  const create = vi.fn(async (..._args: unknown[]) => Promise.reject(refusal))
  create.mockRejectedValueOnce(silence())
  replace({ conversations: { create } })
  actions.newChat()
  for (const question of ['一', '二', '三']) await actions.send(question, [], [], 'off', null)
  const [first, second, third] = create.mock.calls.map(([, key]) => key)
  expect([second === first, third === first]).toEqual([true, false])
})

test.each([
  ['whose first attempt still runs', running],
  [
    'for which the sign-in had run out',
    createApiError({ code: 'SESSION_EXPIRED', message: '', status: 401 }),
  ],
  ['that took too long to arrive', createApiError({ code: 'UNKNOWN', message: '', status: 408 })],
])('a question %s can be asked again', async (_, failure) => {
  const { replace, actions, now } = await openBehindGateway()
  replace({
    chat: {
      async *stream() {
        yield* []
        throw failure
      },
    },
  })
  await actions.send('你好', [], [], 'off', null)
  expect(now().items.at(-1)?.error).toMatchObject({ message: failure.message, retryable: true })
})

test.each([
  ['that a gateway has waited for in vain', false, silence(504)],
  ['whose first attempt still runs', false, running],
  ['whose answer broke off, asked again without a line', true, silence()],
])('a question %s is looked for by the next page', async (_, isHeard, failure) => {
  const first = await openBehindGateway()
  const script = scriptedStream()
  if (isHeard) {
    first.replace({ chat: { stream: script.stream } })
    void first.actions.send('你好', [], [], 'off', null)
    await settle()
    await script.send({ type: 'delta', text: '你' })
    await script.end()
  }
  first.replace({
    chat: {
      async *stream() {
        yield* []
        throw failure
      },
    },
  })
  if (isHeard) first.actions.retry(first.now().items.at(-1)?.id ?? '')
  else void first.actions.send('你好', [], [], 'off', null)
  await settle()
  const next = openTestChat()
  await next.start()
  await settle()
  expect([next.now().phase, next.now().items.at(-2)?.content]).toEqual(['connecting', '你好'])
})

test('an answer asked for again, after the server has failed, is waited for below its question', async () => {
  const { replace, play, actions, now, demo } = await openBehindGateway()
  play('streamfail')
  await actions.send('你好', [], [], 'off', null)
  replace({
    chat: {
      async *stream() {
        yield* []
        throw silence(504)
      },
    },
  })
  actions.retry(now().items.at(-1)?.id ?? '')
  await settle()
  const next = openTestChat({ replace: { conversations: demo.conversations } })
  await next.start()
  expect(next.now().items.slice(-2)).toMatchObject([{ content: '你好' }, { status: 'streaming' }])
})

test('a question whose page is reloaded before the first word is looked for by the next page', async () => {
  const first = await openBehindGateway()
  first.replace({
    chat: {
      async *stream() {
        yield* []
        dispatchEvent(new Event('beforeunload'))
        throw new TypeError('Failed to fetch')
      },
    },
  })
  void first.actions.send('你好', [], [], 'off', null)
  await settle()
  const next = openTestChat()
  await next.start()
  await settle()
  expect([next.now().phase, next.now().items.at(-2)?.content]).toEqual(['connecting', '你好'])
})

test.each([
  [{ replyLength: 'standard' }, {}, true],
  [{ replyLength: 'long' }, { roleplayReplyLength: 'long' }, true],
  [{ replyLength: 'long' }, { roleplayReplyLength: null }, false],
  [{ systemPrompt: null, memoryOff: false }, { systemPrompt: '' }, true],
] as const)('a patch of %j is taken for done with %j: %s', async (patch, now, isDone) => {
  const conversations = { update: () => Promise.reject(silence()), get: async () => now }
  const api = { conversations } as unknown as QichuanApi
  const outcome = updateConversation(api, 'c', patch).then(
    () => true,
    () => false,
  )
  expect(await outcome).toBe(isDone)
})

test('the same question, typed anew or asked again below its answer, is the one whose answer was lost', async () => {
  const { start, actions, now, demo, replace } = openTestChat()
  await start()
  const keys: string[] = []
  let failure: ApiError | null = silence()
  replace({
    chat: {
      async *stream(request: ChatStreamRequest, options: ChatStreamOptions) {
        keys.push(options.idempotencyKey)
        if (failure) throw failure
        yield* demo.chat.stream(request, options)
      },
    },
  })
  const before = now().items.length
  const ask = (text: string) => actions.send(text, [], [], 'auto', null)
  await ask('江边有雾吗')
  // Whoever is turned away at the door has not heard of the first attempt.
  failure = createApiError({ code: 'RATE_LIMITED', message: '慢一点', status: 429 })
  await ask('江边有雾吗')
  failure = null
  await ask('江边有雾吗')
  expect(
    now()
      .items.slice(before)
      .map(({ status }) => status),
  ).toEqual(['completed', 'completed'])
  await ask('江边有雾吗')

  const answer = now().items.at(-1)
  if (!answer) throw new Error('The question has an answer')
  failure = silence()
  actions.regenerate(answer)
  await settle()
  actions.regenerate(answer)
  await settle()
  const [first, refused, again, another, below, belowAgain] = keys
  expect([refused, again, belowAgain]).toEqual([first, first, below])
  expect(new Set([first, another, below]).size).toBe(3)
})

test('a question that is to be answered without memories does not go out as it was before', async () => {
  const { start, actions, replace } = openTestChat()
  await start()
  const withoutMemories: unknown[] = []
  replace({
    chat: {
      async *stream({ memoryOff }: ChatStreamRequest) {
        yield* []
        withoutMemories.push(memoryOff)
        throw silence()
      },
    },
  })
  await actions.send('江边有雾吗', [], [], 'auto', null)
  setTeenMode('u1', true)
  await actions.send('江边有雾吗', [], [], 'auto', null)
  expect(withoutMemories).toEqual([undefined, true])
})
