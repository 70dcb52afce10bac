// @vitest-environment jsdom
import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { ChatMessage, ChatStreamRequest, Conversation, ModelList, Page } from '../../core/api/types'
import { createApiError } from '../../core/errors'
import { setChatHandoff, setScenePick } from '../../core/flags/handoffs'
import { forgetUserMemory } from '../../core/userMemory'
import {
  markOnboardingDone,
  requestedWelcomeTour,
  requestOnboardingReplay,
} from '../../shell/kit/guides/marks'
import { openTestChat, scriptedStream, settle } from '../testing/openTestChat'

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})

const offline = async () => {
  throw createApiError({ code: 'NETWORK_ERROR', message: '断网了', retryable: true })
}

/** Lets the test decide when an operation answers. */
function held<T>() {
  const answers: ((value: T) => void)[] = []
  return {
    call: () => new Promise<T>(resolve => answers.push(resolve)),
    answer: async (value: T) => {
      answers.shift()?.(value)
      await settle()
    },
  }
}

const chats = (conversations: readonly Conversation[]) =>
  conversations.filter(({ kind }) => kind !== 'roleplay')

describe('the start', () => {
  test('shows the last visit at once, also offline', async () => {
    const first = openTestChat()
    await first.start()
    const { conversation, items } = first.now()
    expect(items.length).toBeGreaterThan(0)
    await first.pass(600)

    const second = openTestChat({
      replace: { models: { list: offline }, conversations: { messages: offline } },
    })
    expect(second.now()).toMatchObject({ loading: false, conversation: { id: conversation?.id } })
    expect(second.now().items.map(({ content }) => content)).toEqual(items.map(({ content }) => content))
    await second.start()
    expect(second.toasts).toEqual(['刷新失败，正在展示上次的内容'])
    expect(second.now().loadError).toBeNull()
  })

  test('that answers late leaves the new chat alone that the user opened', async () => {
    const first = openTestChat()
    await first.start()
    await first.pass(600)

    const second = openTestChat()
    const list = held<ModelList>()
    second.replace({ models: { list: list.call } })
    await second.start()
    second.actions.newChat()
    await list.answer(await second.demo.models.list())
    expect(second.now()).toMatchObject({ conversation: null, items: [], loading: false })

    await second.pass(600)
    const third = openTestChat()
    await third.start()
    expect(third.now().conversation).toBeNull()
  })
})

test('a conversation that is left the moment its first answer has ended never looks empty', async () => {
  const script = scriptedStream()
  const first = openTestChat({ replace: { chat: { stream: script.stream } } })
  await first.start()
  const [other] = first.now().conversations
  first.actions.newChat()
  void first.actions.send('周末去哪儿', [], [], 'off', null)
  await settle()
  await first.pass(600)
  await script.send({ type: 'completed', messageId: 'answer', userMessageId: 'question' })
  const { conversation } = first.now()
  if (!conversation || !other) throw new Error('Both conversations are there')
  // The device's copy is older than the answer.
  first.actions.switchConversation(other)
  await settle()
  first.replace({ conversations: { messages: () => new Promise(() => {}) } })
  first.actions.switchConversation(conversation)
  expect(first.now().loading).toBe(true)
  await first.pass(600)
  expect(openTestChat().now()).toMatchObject({ conversation: { id: conversation.id }, loading: true })
})

test('a new chat takes a model that the chosen price group has', async () => {
  const first = openTestChat()
  await first.start()
  first.actions.newChat()
  first.actions.pickGroup('premium')

  const { now, actions, replace, demo, start } = openTestChat()
  const offered = () => now().groups?.find(({ id }) => id === now().activeGroupId)?.models ?? []
  const isOffered = () => offered().some(({ id }) => id === now().activeModelId)
  const list = async () => ({ ...(await demo.models.list()), defaultModelId: 'deepseek-v3.2' })
  replace({ models: { list } })
  await start()
  expect([now().activeGroupId, isOffered()]).toEqual(['premium', true])

  const other = now().conversations.find(({ model }) => !offered().some(({ id }) => id === model))
  if (!other) throw new Error('One talk of the demo has a model that the group lacks')
  actions.switchConversation(other)
  await settle()
  expect(now().activeModelId).toBe(other.model)
  actions.newChat()
  expect(isOffered()).toBe(true)

  const [scene] = now().scenes
  if (scene) actions.pickScene({ ...scene, defaultModel: other.model })
  expect([now().activeScene?.id, isOffered()]).toEqual([scene?.id, true])
})

test('a list that comes after the user has acted is taken over, with what they did', async () => {
  const first = openTestChat()
  await first.start()
  await first.pass(600)
  const [renamedHere, removedHere, removedElsewhere, renamedElsewhere] = first.now().conversations
  if (!renamedHere || !removedHere || !removedElsewhere || !renamedElsewhere)
    throw new Error('Four are there')

  const second = openTestChat()
  const list = held<Page<Conversation>>()
  second.replace({ conversations: { list: list.call } })
  await second.start()
  second.actions.newChat()
  await second.actions.renameConversation(renamedHere, '这里改的')
  await second.actions.deleteConversation(removedHere)
  const elsewhere = { ...renamedElsewhere, title: '别处改的' }
  await list.answer({ items: [renamedHere, removedHere, elsewhere], nextCursor: null })
  expect(second.now().conversations.map(({ title }) => title)).toEqual(['这里改的', '别处改的'])
})

describe('a switch', () => {
  test('is refused while an answer comes, and a search hit says why', async () => {
    const script = scriptedStream()
    const { start, now, actions, toasts } = openTestChat({ replace: { chat: { stream: script.stream } } })
    await start()
    const [open, other] = chats(now().conversations)
    if (!open || !other) throw new Error('The demo has two chats')
    void actions.send('你好', [], [], 'off', null)
    await settle()
    actions.switchConversation(other)
    expect(actions.newChat()).toBe(false)
    expect(now().conversation?.id).toBe(open.id)
    actions.locateSearchHit(other.id, 'm')
    expect(toasts).toEqual(['正在回答中，请先停止生成再切换'])
    expect(now().locateMessageId).toBeNull()
  })

  test('overtaken by another shows only the latter, and the place of a hit comes with its conversation', async () => {
    const { start, now, actions, chat, replace } = openTestChat()
    await start()
    const [first, second] = chats(now().conversations)
    if (!first || !second) throw new Error('The demo has two chats')
    const messages = held<Page<ChatMessage>>()
    replace({ conversations: { messages: messages.call } })
    const seen: unknown[] = []
    chat.store.subscribe(state => seen.push(`${state.conversation?.id} ${state.locateMessageId}`))
    actions.locateSearchHit(second.id, 'm2')
    expect(new Set(seen)).toEqual(new Set([`${second.id} m2`]))
    actions.switchConversation(first)
    const message = { id: 'late', role: 'assistant', content: '迟到', status: 'completed' } as ChatMessage
    await messages.answer({ items: [message], nextCursor: null })
    expect(now().items.some(({ id }) => id === 'late')).toBe(false)
    expect(now().loading).toBe(true)
    await messages.answer({ items: [{ ...message, id: 'right' }], nextCursor: null })
    expect(now()).toMatchObject({ loading: false, items: [{ id: 'right' }] })
  })
})

describe('compaction', () => {
  test('comes before a message that would fill the window, and the message still goes out', async () => {
    const { start, now, actions, demo, toasts } = openTestChat()
    await start()
    actions.toggleAutoCompact(true)
    const window = now().models.find(({ id }) => id === now().activeModelId)?.contextWindow ?? 0
    expect(await actions.send('字'.repeat(window * 1.5), [], [], 'off', null)).toBe('ok')
    expect(toasts).toContain('已自动压缩上下文')
    expect(now().conversation?.contextSummary).toBeTruthy()
    expect(now().items.at(-1)?.status).toBe('completed')
    const { items } = await demo.conversations.messages(now().conversation?.id ?? '')
    expect(items.at(-1)?.role).toBe('assistant')
  })

  test('is paid once for all messages that it has made room for', async () => {
    const { start, now, actions, demo, replace } = openTestChat()
    const compact = vi.fn(demo.conversations.compact)
    replace({ conversations: { ...demo.conversations, compact } })
    await start()
    actions.newChat()
    actions.toggleAutoCompact(true)
    const window = now().models.find(({ id }) => id === now().activeModelId)?.contextWindow ?? 0
    const long = '字'.repeat(window * 0.6)
    // As the composer says before it sends.
    actions.sendWaitingChanged(true)
    for (const text of [long, long, '再问', '还问']) await actions.send(text, [], [], 'off', null)
    expect(now().items).toHaveLength(8)
    expect(compact).toHaveBeenCalledTimes(1)
  })

  test('shows a stopped turn once, though only the server knows the ids of its messages', async () => {
    const script = scriptedStream()
    const { start, now, actions, demo, replace } = openTestChat({
      replace: { chat: { stream: script.stream } },
    })
    await start()
    const { items: shown } = now()
    const sent = actions.send('停', [], [], 'off', null)
    await settle()
    await script.send({ type: 'delta', text: '好' })
    actions.stop()
    await sent
    const stored = (role: 'user' | 'assistant', content: string) =>
      ({ id: `stored-${role}`, requestId: 'req-1', role, content, status: 'cancelled' }) as ChatMessage
    const page = await demo.conversations.messages(now().conversation?.id ?? '')
    const items = [...page.items, stored('user', '停'), stored('assistant', '好')]
    replace({ conversations: { messages: async () => ({ ...page, items }) } })
    expect(await actions.compact()).toBe('ok')
    expect(now().items).toHaveLength(shown.length + 2)
  })

  test('loads no older messages again that are there already', async () => {
    const all = Array.from({ length: 120 }, (_, index) => ({ id: `m${index}`, role: 'user', content: 'x' }))
    const messages = async (_id: string, { cursor = '' }: { cursor?: string } = {}) => {
      const end = all.findIndex(({ id }) => id === cursor)
      const rest = end < 0 ? all : all.slice(0, end)
      const items = rest.slice(-50) as ChatMessage[]
      return { items, nextCursor: rest.length > 50 ? (items[0]?.id ?? null) : null }
    }
    const { start, now, actions } = openTestChat({ replace: { conversations: { messages } } })
    await start()
    actions.loadOlderMessages()
    await settle()
    await actions.compact()
    actions.loadOlderMessages()
    await settle()
    expect(now().items).toHaveLength(120)
  })

  test('whose answer was lost is asked for again under its key, after a refusal under a new one', async () => {
    const refusal = createApiError({ code: 'X', message: '不行', status: 400 })
    const compact = vi.fn(offline)
    const { start, actions } = openTestChat({ replace: { conversations: { compact } } })
    await start()
    await actions.compact()
    compact.mockRejectedValueOnce(refusal)
    await actions.compact()
    await actions.compact()
    const keys = compact.mock.calls.map((call: unknown[]) => call[2])
    expect([keys[0] === keys[1], keys[1] === keys[2]]).toEqual([true, false])
  })
})

describe('hand-offs', () => {
  test('open the story that another page named, else the first one, else the way to the stories', async () => {
    const test = openTestChat({ mode: 'tavern' })
    await test.start()
    expect(test.pages).toEqual(['/roles'])

    await test.demo.roleplay.attest()
    const [card] = await test.demo.roleplay.plaza('character')
    const play = async (key: string) =>
      (await test.demo.roleplay.startConversation(card?.id ?? '', undefined, key)).conversation
    const [older, newer] = [await play('a'), await play('b')]
    for (const named of [older, null]) {
      localStorage.clear()
      sessionStorage.clear()
      if (named) setChatHandoff('u1', { conversation: named })
      const next = openTestChat({ mode: 'tavern', replace: { conversations: test.demo.conversations } })
      await next.start()
      expect(next.now().conversation?.id).toBe((named ?? newer)?.id)
    }
  })

  test('open a story at once, also one that the list does not reach, and through a failed start', async () => {
    const { demo } = openTestChat()
    await demo.roleplay.attest()
    const [card] = await demo.roleplay.plaza('character')
    const { conversation } = await demo.roleplay.startConversation(card?.id ?? '', undefined, 'a')
    setChatHandoff('u1', { conversation })
    const failure = createApiError({ code: 'NETWORK_ERROR', message: 'offline' })
    const list = vi.fn(demo.models.list).mockRejectedValueOnce(failure)
    const conversations = { ...demo.conversations, list: async () => ({ items: [], nextCursor: null }) }
    const { start, now, actions, pages } = openTestChat({
      mode: 'tavern',
      replace: { conversations, models: { ...demo.models, list } },
    })
    const started = start()
    expect(now()).toMatchObject({ conversation, items: [] })
    const stop = await started
    expect(now().loadError).toBe(failure)
    actions.reload()
    await vi.waitFor(() =>
      expect(now()).toMatchObject({ conversation, loadError: null, conversationsLoad: 'ready' }),
    )
    expect(now().items).toHaveLength(1)
    stop()
    await start()
    expect([now().conversation, pages]).toEqual([conversation, []])
  })

  test('bring pictures into their conversation; what was open last never shows', async () => {
    const last = openTestChat()
    await last.start()
    const { conversation: open, conversations } = last.now()
    await last.pass(10_000)
    const other = conversations.find(({ id }) => id !== open?.id) ?? null
    for (const conversation of [other, null]) {
      setChatHandoff('u1', { conversation, images: [{ dataUrl: 'data:,' }] })
      const { start, now, actions } = openTestChat()
      expect(now().conversation).toBe(conversation)
      await start()
      expect(now()).toMatchObject({ conversation, injectAttachments: [{ dataUrl: 'data:,' }] })
      actions.injectConsumed()
      expect(now().injectAttachments).toBeNull()
    }
  })

  test('start the scene that was picked', async () => {
    const { start, now, demo } = openTestChat()
    const [scene] = (await demo.presets.list('scene')).items
    setScenePick('u1', { presetId: scene?.id ?? '', kind: 'scene' })
    await start()
    expect(now()).toMatchObject({
      conversation: null,
      activeScene: { id: scene?.id },
      settings: { systemPrompt: scene?.body },
    })
  })
})

test('deleting the open conversation while it answers stops the answer and leaves a new chat', async () => {
  const script = scriptedStream()
  const { start, now, actions, toasts } = openTestChat({ replace: { chat: { stream: script.stream } } })
  await start()
  const { conversation } = now()
  if (!conversation) throw new Error('The demo opens a chat')
  const sent = actions.send('你好', [], [], 'off', null)
  await settle()
  expect(await actions.deleteConversation(conversation)).toBe(true)
  expect(await sent).toBe('ok')
  expect(now()).toMatchObject({ conversation: null, items: [], phase: 'idle' })
  expect(toasts).toEqual(['会话已删除'])
})

test('a batch deletion goes on after a failure and sums up', async () => {
  const { start, now, actions, toasts, replace } = openTestChat()
  await start()
  const batch = now().conversations.slice(0, 3)
  const refusal = createApiError({ code: 'X', message: '不行', status: 400 })
  const remove = async (id: string) => {
    if (id === batch[1]?.id) throw refusal
  }
  replace({ conversations: { remove } })
  await actions.deleteConversations(batch)
  expect(toasts).toEqual([`已删除 ${batch.length - 1} 个，1 个失败：不行`])
  expect(now().conversations).toContainEqual(batch[1])
  expect(now().conversations).not.toContainEqual(batch[0])
})

test('a conversation keeps the model that was picked for it, also after another page', async () => {
  const { start, actions, now } = openTestChat()
  const stop = await start()
  const stored = now().conversation?.model
  actions.pickModel('other')
  stop()
  const next = openTestChat()
  await next.start()
  expect([next.now().conversation?.model, next.now().activeModelId]).toEqual([stored, 'other'])
  forgetUserMemory()
})

test('whoever comes back finds what was said on another device, also where both have asked at the same time', async () => {
  const { start, now, actions, demo, comeBack } = openTestChat()
  await start()
  const { conversation } = now()
  if (!conversation) throw new Error('The demo opens a chat')
  const { id: conversationId, model } = conversation
  const { id } = await demo.conversations.create({ model }, 'key')
  const asked = { conversationId, model, content: '手机上问的' } as ChatStreamRequest
  for await (const _ of demo.chat.stream(asked, { idempotencyKey: 'k' })) {
  }
  await actions.send('电脑上问的', [], [], 'off', null)
  const { items } = now()
  await comeBack(1000)
  expect(now().items).toBe(items)
  await comeBack(60_000)
  const latest = now().items.slice(items.length - 2)
  expect(latest.map(({ role, content }) => (role === 'user' ? content : role))).toEqual([
    '手机上问的',
    'assistant',
    '电脑上问的',
    'assistant',
  ])
  expect(now().conversations.map(other => other.id)).toContain(id)
})

test('whoever comes back finds the first question of a talk, though it was asked elsewhere', async () => {
  const { start, now, actions, demo, comeBack } = openTestChat()
  await start()
  const model = now().activeModelId ?? ''
  const made = await demo.conversations.create({ model }, 'key')
  actions.switchConversation(made)
  await settle()
  const asked = { conversationId: made.id, model, content: '手机上问的' } as ChatStreamRequest
  for await (const _ of demo.chat.stream(asked, { idempotencyKey: 'k' })) {
  }
  await actions.send('电脑上问的', [], [], 'off', null)
  await comeBack(60_000)
  const questions = now().items.filter(({ role }) => role === 'user')
  expect(questions.map(({ content }) => content)).toEqual(['手机上问的', '电脑上问的'])
})

test('news come also after an answer was stopped here, and as soon as a network is found', async () => {
  const script = scriptedStream()
  const { start, now, actions, demo, replace, comeBack } = openTestChat({
    replace: { chat: { stream: script.stream } },
  })
  await start()
  const sent = actions.send('你好', [], [], 'auto', null)
  await settle()
  await script.send({ type: 'delta', text: '好' })
  actions.stop()
  await sent

  const before = await demo.conversations.messages(now().conversation?.id ?? '')
  const stored = (role: 'user' | 'assistant', requestId: string) =>
    ({ ...before.items[0], id: `${role} ${requestId}`, role, requestId }) as ChatMessage
  const turns = ['req-1', 'req-2'].flatMap(id => [stored('user', id), stored('assistant', id)])
  const page = { ...before, items: [...before.items, ...turns] }
  const offline = createApiError({ code: 'NETWORK_ERROR', message: 'offline' })
  replace({
    conversations: {
      list: vi.fn(demo.conversations.list).mockRejectedValueOnce(offline),
      messages: vi.fn(async () => page).mockRejectedValueOnce(offline),
    },
  })
  const { items } = now()
  await comeBack(60_000)
  expect(now().items).toBe(items)
  await comeBack(1000)
  expect(
    now()
      .items.slice(-4)
      .map(({ requestId }) => requestId),
  ).toEqual(['req-1', 'req-1', 'req-2', 'req-2'])
})

test('the chips of an empty chat stay while it shows', async () => {
  const { start, now, actions } = openTestChat()
  await start()
  actions.newChat()
  const { suggestions } = now()
  expect(suggestions.length).toBeGreaterThan(0)
  actions.pickModel('other')
  expect(now().suggestions).toBe(suggestions)
})

test('a tour asked for elsewhere knows who has talked here before, also on a device new to the chat', async () => {
  markOnboardingDone('u1')
  requestOnboardingReplay('/me')
  const { start, now } = openTestChat()
  await start()
  expect(now().conversations.some(({ demo }) => !demo)).toBe(true)
  expect(requestedWelcomeTour()).toMatchObject({ veteran: true })
})

test('newcomers get the tour, which leaves its marks when it ends', async () => {
  const stop = await openTestChat().start()
  const tour = requestedWelcomeTour()
  expect(tour).not.toBeNull()
  tour?.onFinish()
  expect(requestedWelcomeTour()).toBeNull()
  expect(localStorage.getItem('qc.wb.tour.u1')).not.toBeNull()
  stop()

  markOnboardingDone('u1')
  await openTestChat().start()
  expect(requestedWelcomeTour()).toBeNull()
})
