// @vitest-environment jsdom
import { act } from 'react'
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import type { ChatItem } from '../../core/api/types'
import { forgetUserMemory } from '../../core/userMemory'
import { forgetStart } from '../../roleplay/tavernDoor'
import { openTestPart } from '../../testing/openTestPart'
import type { MessageItemProps } from '../message/messageProps'
import { ChatContext, type ChatController } from '../state/chatState'
import { conversation, fakeChat } from '../testing/fakeChat'
import { ChatView } from './ChatView'
import { MessageListPart } from './messageListPart'

vi.mock('../../roleplay/tavernDoor', { spy: true })
const drawn: string[] = []
vi.mock('../message/MessageBody', () => ({
  MessageBody: ({ item }: MessageItemProps) => {
    drawn.push(item.id)
    return <p>{item.content}</p>
  },
}))

beforeAll(MessageListPart.preload)
beforeEach(() => {
  vi.stubGlobal('CSS', { escape: (text: string) => text })
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
})
afterEach(() => {
  forgetUserMemory()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

const closed = { status: () => Promise.reject(new Error('closed')) }

async function open(chat: ChatController) {
  const page = await openTestPart(
    <ChatContext value={chat}>
      <ChatView />
    </ChatContext>,
    { roleplay: closed, checkin: closed },
  )
  drawn.length = 0
  return page
}

const message = (number: number, more: Partial<ChatItem> = {}): ChatItem => ({
  id: `m${number}`,
  serverId: `s${number}`,
  role: number % 2 ? 'assistant' : 'user',
  content: `text ${number}`,
  status: 'completed',
  createdAt: '2026-01-01T00:00:00Z',
  ...more,
})
const history = (length: number) => Array.from({ length }, (_, number) => message(number))

it('draws one message for a piece of an answer, and none for a key or the end of a turn', async () => {
  const earlier = history(299)
  const answer = message(299, { status: 'streaming', content: 'a' })
  const chat = fakeChat({ conversation: conversation('c'), items: [...earlier, answer], phase: 'streaming' })
  const { type } = await open(chat)

  await act(async () => chat.store.setState({ items: [...earlier, { ...answer, content: 'ab' }] }))
  expect(drawn).toEqual(['m299'])

  drawn.length = 0
  await type('textarea', 'x')
  await act(async () => chat.store.setState({ phase: 'idle' }))
  expect(drawn).toEqual([])
})

it('shows the tools of one message at a time, by the keyboard too, and none that cannot work', async () => {
  const items = [message(0), message(1, { serverId: undefined })]
  const { element, find } = await open(fakeChat({ conversation: conversation('c'), items }))
  const [first, second] = element.querySelectorAll<HTMLButtonElement>('.qc-msg-reach')
  await act(async () => first?.click())
  expect(find('在下方重新回答')).toHaveProperty('disabled', false)
  await act(async () => second?.click())
  expect(element.querySelectorAll('[role=toolbar]')).toHaveLength(1)
  expect(find('在下方重新回答')).toHaveProperty('disabled', true)
  expect(find('复制')).toHaveProperty('disabled', false)
})

it('gives a question back that was stopped before the server had it', async () => {
  const takeBack = vi.fn(() => true)
  const question = message(0, { serverId: undefined })
  const items = [question, message(1, { serverId: undefined, status: 'cancelled', content: '' })]
  const { click } = await open(fakeChat({ conversation: conversation('c'), items }, { takeBack }))
  await click('.qc-msg-reach')
  await click('编辑')
  expect(takeBack).toHaveBeenCalledWith(question)
})

it('removes a failed message at the second press, unless the first was long ago', async () => {
  vi.useFakeTimers()
  const deleteMessage = vi.fn(async () => true)
  const items = [message(0, { status: 'failed' })]
  const { click } = await open(fakeChat({ conversation: conversation('c'), items }, { deleteMessage }))
  await click('.qc-msg-reach')
  await click('删除')
  await act(async () => vi.advanceTimersByTime(3000))
  await click('删除')
  expect(deleteMessage).not.toHaveBeenCalled()
  await click('再点一次确认删除')
  expect(deleteMessage).toHaveBeenCalledWith(items[0])
})

it('offers to answer a last question again, unless it was answered before or says itself that it failed', async () => {
  const [question, answer] = history(2)
  const chat = fakeChat({ conversation: conversation('c'), items: [message(2)] })
  const { text } = await open(chat)
  const isOffered = () => text().includes('重新回答')
  expect(isOffered()).toBe(true)

  const show = (...items: (ChatItem | undefined)[]) =>
    act(async () => chat.store.setState({ items: items.filter(item => item !== undefined) }))
  await show(message(2, { status: 'failed' }))
  expect(isOffered()).toBe(false)
  await show(question, answer)
  await show()
  await show(question)
  expect(isOffered()).toBe(false)
})

it('draws the end of a long conversation first, then all of it; in order where a message is looked for', async () => {
  const items = history(60)
  const chat = fakeChat({ conversation: conversation('c') })
  await open(chat)
  await act(async () => chat.store.setState({ items }))
  expect(drawn).toHaveLength(60)
  expect(drawn.indexOf('m59')).toBeLessThan(drawn.indexOf('m0'))

  drawn.length = 0
  const others = items.map(item => ({ ...item, id: `other-${item.id}` }))
  await act(async () =>
    chat.store.setState({ conversation: conversation('d'), items: others, locateMessageId: 's0' }),
  )
  expect(drawn.slice(0, 60)).toEqual(others.map(({ id }) => id))
})

it('lets the card of a story that is opened from the list begin another one', async () => {
  const story = conversation('雪狼', { kind: 'roleplay', characterId: 'wolf' })
  const { click } = await openTestPart(
    <ChatContext value={fakeChat({ conversations: [story] })}>
      <ChatView />
    </ChatContext>,
    { roleplay: closed, checkin: closed },
  )
  await click('会话列表')
  await click('雪狼')
  expect(forgetStart).toHaveBeenCalledWith(story)
})

it.each([
  [0, true],
  [3, false],
])('offers no web search after an answer that could not search %i days ago: %s', async (days, isClosed) => {
  const createdAt = new Date(Date.now() - days * 86_400_000).toISOString()
  const answer = message(1, { createdAt, searchStatus: 'unconfigured' })
  const { has } = await open(fakeChat({ conversation: conversation('c'), items: [message(0), answer] }))
  expect(has('联网搜索：暂未开通')).toBe(isClosed)
})
