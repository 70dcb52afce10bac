import { describe, expect, test } from 'vitest'
import type { ChatMessage, ChatStreamRequest, StreamEvent } from '../../core/api/types'
import type { MockScenarioId } from '../../core/demo/scenarios'
import { createStillClock } from '../engine/clock'
import { createDemoContext } from '../engine/context'
import { createDemoState } from '../state/create'
import { createChatStreamDomain } from './chatStream'
import { replyChunks } from './talks/reply'

function setUp() {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  let scenario: MockScenarioId = 'normal'
  const context = createDemoContext({ clock, state, scenario: () => scenario, session: undefined })
  const { chat } = createChatStreamDomain(context)
  const conversation = state.conversations.at(-1)
  if (!conversation) throw new Error('The demo begins with conversations')

  async function send(change: Partial<ChatStreamRequest> = {}, key = 'key', signal?: AbortSignal) {
    const events: StreamEvent[] = []
    const request = {
      conversationId: conversation?.id ?? '',
      model: 'gpt-5.6-turbo',
      content: '你好',
      tzOffset: 480,
      ...change,
    }
    for await (const event of chat.stream(request, { idempotencyKey: key, signal })) events.push(event)
    return events
  }

  return {
    clock,
    state,
    conversation,
    send,
    play: (next: MockScenarioId) => {
      scenario = next
    },
    talk: (): ChatMessage[] => state.messages.get(conversation.id) ?? [],
  }
}

const kinds = (events: StreamEvent[]) => events.map(({ type }) => type).filter(type => type !== 'delta')
const textOf = (events: StreamEvent[]) =>
  events.map(event => (event.type === 'delta' ? event.text : '')).join('')
const picture = (name: string) => ({ dataUrl: `data:image/png;base64,${name}` })
const file = (length: number, name = 'a.txt') => ({ name, type: 'text', text: '字'.repeat(length) })
const code = (value: string) => expect.objectContaining({ code: value })

test('a reply is cut behind full-width marks and line breaks, and nothing is lost', () => {
  expect(replyChunks('，好。：\n\n一, 二！三；四')).toEqual(['，', '好。：\n\n', '一, 二！三；', '四'])
})

test('a turn streams, is stored and charged once, and replays under its key', async () => {
  const { state, send, talk, clock } = setUp()
  const before = state.wallet.availableMicrounits
  const events = await send({ webSearch: true })
  expect(kinds(events)).toEqual(['usage', 'completed'])
  expect(events.map(({ sequence }) => sequence)).toEqual(events.map((_, index) => index + 1))
  expect(events.at(-1)).toMatchObject({
    requestId: 'req_mock_1',
    messageId: 'mock-msg-1',
    userMessageId: 'mock-usr-1',
    searchStatus: 'ok',
    wallet: { availableMicrounits: before - 320_000 },
  })
  expect(events.at(-1)).not.toHaveProperty('memoryDue')
  expect(talk().map(({ content }) => content)).toEqual(['你好', textOf(events)])
  expect(clock.waits.slice(0, 2)).toEqual([500, 90])

  expect(await send({ webSearch: true })).toEqual(events)
  expect(talk()).toHaveLength(2)
  await expect(send()).rejects.toEqual(code('IDEMPOTENCY_KEY_REUSED'))
})

describe('a turn that fails', () => {
  test('keeps the question, which the same request completes in its place', async () => {
    const { send, play, talk, state, clock } = setUp()
    const balance = state.wallet
    const change = { images: [picture('AA==')], files: [file(3)] }
    play('streamfail')
    const failed = await send(change)
    expect(failed.at(-1)).toMatchObject({ type: 'failed', retryable: true, userMessageId: 'mock-usr-1' })
    expect(textOf(failed)).toBe('已读取 1 个文件（a.txt）。')
    const [question] = talk()
    expect(question).toMatchObject({
      status: 'failed',
      content: {
        text: '你好',
        images: [{ url: picture('AA==').dataUrl }],
        files: [{ name: 'a.txt', chars: 3 }],
      },
    })
    expect(state.wallet).toBe(balance)

    clock.advance(60_000)
    play('normal')
    await expect(send({ ...change, content: '别的' })).rejects.toEqual(code('IDEMPOTENCY_KEY_REUSED'))
    await send({}, 'in between')
    const retried = await send(change)
    expect(retried.at(-1)).toMatchObject({ type: 'completed', userMessageId: 'mock-usr-1' })
    expect(talk()[0]).toEqual({ ...question, status: 'completed', requestId: retried[0]?.requestId })
    expect(talk()).toHaveLength(4)
    await expect(send({ retryOfMessageId: 'mock-usr-1' }, 'late')).rejects.toEqual(
      code('CHAT_RETRY_UNAVAILABLE'),
    )
  })

  test('hints at compaction when the context was too long', async () => {
    const { send, play } = setUp()
    play('ctxtimeout')
    expect(await send()).toEqual([
      expect.objectContaining({ type: 'failed', compactHint: true, sequence: 1 }),
    ])
  })

  test('stores nothing when it was stopped, and its key is free again', async () => {
    const { send, talk } = setUp()
    const stop = new AbortController()
    const running = send({}, 'key', stop.signal)
    stop.abort()
    await expect(running).rejects.toMatchObject({ name: 'AbortError' })
    expect(talk()).toEqual([])
    expect(kinds(await send())).toEqual(['usage', 'completed'])
  })
})

describe('a failed question asked again under a new key', () => {
  async function setUpFailure() {
    const demo = setUp()
    demo.play('ctxtimeout')
    await demo.send(
      { images: [picture('AA=='), picture('BB==')], files: [file(1), file(2, 'b.txt')] },
      'first',
    )
    demo.play('normal')
    return demo
  }
  const retry = { retryOfMessageId: 'mock-usr-1', retryExpectedRequestId: 'req_mock_1' }

  test.each([
    ['all attachments when nothing else is said', {}, ['AA==', 'BB=='], ['a.txt', 'b.txt']],
    ['new pictures in place of the old ones', { images: [picture('CC==')] }, ['CC=='], ['a.txt', 'b.txt']],
    [
      'the chosen ones in front of the new',
      { retryImageIndexes: [1], retryFileIndexes: [1], images: [picture('CC==')] },
      ['BB==', 'CC=='],
      ['b.txt'],
    ],
  ])('takes %s', async (_, change, images, files) => {
    const { send, talk } = await setUpFailure()
    await send({ ...retry, ...change }, 'again')
    const content = talk()[0]?.content
    expect(content).toMatchObject({ images: images.map(name => ({ url: picture(name).dataUrl })) })
    expect(content).toHaveProperty(
      'files',
      files?.map(name => expect.objectContaining({ name })),
    )
  })

  test.each<[string, Partial<ChatStreamRequest>]>([
    ['INVALID_CHAT_RETRY', { ...retry, regenerateOfMessageId: 'x' }],
    ['INVALID_CHAT_RETRY', { retryImageIndexes: [0] }],
    ['MESSAGE_NOT_FOUND', { retryOfMessageId: 'x', retryImageIndexes: [9] }],
    ['INVALID_CHAT_RETRY', { ...retry, retryExpectedRequestId: ' ', retryFileIndexes: [9] }],
    ['CHAT_RETRY_CONFLICT', { ...retry, retryExpectedRequestId: 'x', retryFileIndexes: [9] }],
    ...[[0, 0], [-1], [0.5], [2]].map((retryImageIndexes): [string, Partial<ChatStreamRequest>] => [
      'INVALID_CHAT_RETRY',
      { ...retry, retryImageIndexes, files: Array(6).fill(file(1)) },
    ]),
    ['TOO_MANY_IMAGES', { images: Array(6).fill(picture('')), files: Array(6).fill(file(1)) }],
    ['TOO_MANY_FILES', { files: Array(6).fill(file(200_001)) }],
    ['FILE_TOO_LARGE', { files: [file(200_001)] }],
    ['FILE_TOO_LARGE', { files: Array(3).fill(file(200_000)) }],
    ['EMPTY_MESSAGE', { ...retry, content: '', retryImageIndexes: [], retryFileIndexes: [] }],
  ])('is refused with %s (case %#)', async (expected, change) => {
    const { send, talk } = await setUpFailure()
    const before = talk()
    await expect(send(change, 'again')).rejects.toEqual(code(expected))
    expect(talk()).toEqual(before)
  })

  test('runs once at a time', async () => {
    const { send } = await setUpFailure()
    const running = send(retry, 'one')
    await expect(send(retry, 'two')).rejects.toEqual(code('CHAT_RETRY_IN_PROGRESS'))
    expect(kinds(await running)).toEqual(['usage', 'completed'])
  })
})

test('another answer goes behind the one it repeats, without a new question', async () => {
  const { send, talk, play } = setUp()
  await send({}, 'first')
  await send({}, 'second')
  const events = await send({ content: '', regenerateOfMessageId: 'mock-msg-1' }, 'third')
  expect(talk().map(({ id }) => id)).toEqual([
    ...['mock-usr-1', 'mock-msg-1', 'mock-msg-3'],
    ...['mock-usr-2', 'mock-msg-2'],
  ])
  expect(textOf(events)).toMatch(/^（重新回答）这是/)
  expect(events.at(-1)).not.toHaveProperty('userMessageId')

  play('slow')
  await expect(send({ regenerateOfMessageId: 'gone' }, 'fourth')).rejects.toMatchObject({
    message: '要重新回答的消息不存在',
  })
})

test('a turn is charged in its price group, which must have the model', async () => {
  const { state, send, conversation } = setUp()
  const [open] = state.modelGroups
  if (!open) throw new Error('The demo begins with price groups')
  const hidden = { ...open, id: 'hidden', visible: false, multiplierMicros: 1_500_000, modelIds: ['m'] }
  state.modelGroups = [open, hidden]
  await expect(send({ group: 'hidden', model: 'm' })).rejects.toEqual(code('GROUP_NOT_FOUND'))
  state.conversations = [{ ...conversation, modelGroupId: 'hidden' }]
  await expect(send({ group: 'hidden' })).rejects.toEqual(code('MODEL_NOT_IN_GROUP'))
  expect((await send({ group: 'hidden', model: 'm' })).at(-1)).toMatchObject({
    groupId: 'hidden',
    usage: { costMicrounits: 480_000, groupMultiplierMicros: 1_500_000 },
  })
})

test('a script goes on with choices and a status board', async () => {
  const { state, send, conversation, talk } = setUp()
  state.conversations = [
    { ...conversation, kind: 'roleplay', characterId: 'rp-demo-11', systemPrompt: '守夜人\n- 少说话' },
  ]
  await send({}, 'first')
  const [message] = talk()
  if (!message) throw new Error('The question is stored')
  state.messages.set(conversation.id, Array(18).fill(message))
  const events = await send({}, 'second')
  expect(textOf(events)).toMatch(/^【角色设定生效】守夜人\n/)
  expect(textOf(events).match(/^\d\. \S+ \*\*.+\*\*(：[^。]+)?。$/gm)).toHaveLength(4)
  expect(events.at(-1)).toMatchObject({
    timelineDue: true,
    stateboard: { 时间地点: '民宿大堂 · 夜', 体力: '40/100', 理智: 35, 金钱: 400, 进度: '第3章' },
  })
  expect(talk().at(-1)).toHaveProperty('stateboard.进度', '第3章')
})
