import { describe, expect, test } from 'vitest'
import type { ConversationsApi } from '../../core/api/QichuanApi'
import type { ChatMessage, Conversation, ConversationPatch } from '../../core/api/types'
import type { MockScenarioId } from '../../core/demo/scenarios'
import { createStillClock } from '../engine/clock'
import { createDemoContext } from '../engine/context'
import { createDemoState } from '../state/create'
import { createConversationsDomain } from './conversations'

function setUp(scenario: MockScenarioId = 'normal') {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  const context = createDemoContext({ clock, state, scenario: () => scenario, session: undefined })
  const [conversation] = state.conversations
  const [message] = state.messages.get(conversation?.id ?? '') ?? []
  if (!conversation || !message) throw new Error('The demo begins with a conversation')
  const conversations: ConversationsApi = createConversationsDomain(context).conversations

  return {
    clock,
    state,
    conversation,
    id: conversation.id,
    conversations,
    talk: () => state.messages.get(conversation.id) ?? [],
    change: (change: Partial<Conversation>) => {
      state.conversations = [{ ...conversation, ...change }]
    },
    fill: (count: number, change: Partial<ChatMessage> = {}) => {
      const messages = Array.from({ length: count }, (_, index) => ({
        ...message,
        id: `m${index}`,
        ...change,
      }))
      state.messages.set(conversation.id, messages)
    },
  }
}

const code = (value: string) => expect.objectContaining({ code: value })

test('lists by kind, pinned ones first; divinations are role-play of their cards', async () => {
  const { state, conversation, conversations } = setUp()
  const talk = (id: string, change: Partial<Conversation>): Conversation => ({
    ...conversation,
    id,
    ...change,
  })
  state.conversations = [
    talk('chat', {}),
    talk('pinned', { pinned: true }),
    talk('tale', { kind: 'roleplay', characterId: 'rp-demo-11' }),
    talk('tarot', { kind: 'roleplay', characterId: 'rp-demo-21' }),
  ]
  const ids = async (query?: Parameters<typeof conversations.list>[0]) =>
    (await conversations.list(query)).items.map(({ id }) => id)
  expect(await ids()).toEqual(['pinned', 'chat', 'tale', 'tarot'])
  expect(await ids({ kind: 'chat', excludeDivination: true })).toEqual(['pinned', 'chat'])
  expect(await ids({ kind: 'roleplay' })).toEqual(['tale', 'tarot'])
  expect(await ids({ kind: 'roleplay', excludeDivination: true })).toEqual(['tale'])
  expect(await ids({ kind: 'divination' })).toEqual(['tarot'])
})

test('a scene gives a new conversation its name and its role, while it is on offer', async () => {
  const { state, conversations } = setUp()
  const [scene] = state.presets.filter(({ kind }) => kind === 'scene')
  const input = { model: 'm', presetId: scene?.id }
  const created = await conversations.create(input, 'key')
  expect(created).toMatchObject({ title: scene?.name, systemPrompt: scene?.body, presetId: scene?.id })
  expect(state.conversations[0]).toEqual(created)

  state.presets = state.presets.map(preset => ({ ...preset, status: 'hidden' }))
  await expect(conversations.create(input, 'other')).rejects.toEqual(code('PRESET_NOT_FOUND'))
  state.presets = state.presets.map(preset => ({ ...preset, ownerUserId: 'somebody', status: 'published' }))
  await expect(conversations.create(input, 'other')).rejects.toEqual(code('PRESET_NOT_FOUND'))
})

describe('settings', () => {
  test.each<[string, ConversationPatch]>([
    ['INVALID_SETTING', { systemPrompt: '长'.repeat(2001), roleplayMemory: '' }],
    ['ROLEPLAY_ONLY', { roleplayMemory: null, contextLimit: 1 }],
    ['ROLEPLAY_ONLY', { replyLength: 'short' }],
    ...[2.5, 1, 51].map((contextLimit): [string, ConversationPatch] => ['INVALID_SETTING', { contextLimit }]),
    ['INVALID_SETTING', { temperature: 2.1, modelGroupId: 'missing' }],
    ['INVALID_SETTING', { topP: 0 }],
    ['GROUP_NOT_FOUND', { title: 'x', modelGroupId: 'missing' }],
  ])('%s refuses %j and changes nothing', async (expected, patch) => {
    const { state, id, conversations } = setUp()
    const before = state.conversations
    await expect(conversations.update(id, patch)).rejects.toEqual(code(expected))
    expect(state.conversations).toBe(before)
  })

  test('role-play has notes and a reply length, whose standard is null', async () => {
    const { id, conversations, change } = setUp()
    change({ kind: 'roleplay', roleplayReplyLength: 'long' })
    await expect(conversations.update(id, { roleplayMemory: '这里违规' })).rejects.toEqual(
      code('PROMPT_BLOCKED'),
    )
    await expect(conversations.update(id, { replyLength: 'short', contextLimit: 0 })).rejects.toEqual(
      code('INVALID_SETTING'),
    )
    const updated = await conversations.update(id, { replyLength: 'standard', topP: 1, temperature: 0 })
    expect(updated).toMatchObject({ roleplayReplyLength: null, topP: 1, temperature: 0 })
    expect(updated).not.toHaveProperty('replyLength')
  })

  test('pinning alone leaves the time of the last change', async () => {
    const { id, conversation, conversations } = setUp()
    const pinned = await conversations.update(id, { pinned: true })
    expect(pinned).toMatchObject({ pinned: true, updatedAt: conversation.updatedAt })
    const renamed = await conversations.update(id, { pinned: true, title: '新名字' })
    expect(renamed.updatedAt > pinned.updatedAt).toBe(true)
  })
})

test('a copy has messages of its own and a title that fits', async () => {
  const { id, conversations, change, talk, state } = setUp()
  change({ title: '题'.repeat(118), pinned: true })
  const copy = await conversations.duplicate(id, 'key')
  expect(copy).toMatchObject({ title: `${'题'.repeat(118)}（副`, pinned: false })
  const { items } = await conversations.messages(copy.id)
  expect(items.map(({ content }) => content)).toEqual(talk().map(({ content }) => content))
  const ids = new Set([...items, ...talk()].map(message => message.id))
  expect(ids.size).toBe(2 * items.length)

  await conversations.remove(copy.id)
  expect(state.conversations.map(conversation => conversation.id)).toEqual([id])
  expect((await conversations.messages(copy.id)).items).toEqual(items)
})

test('messages page backwards through the whole talk', async () => {
  const { id, conversations, fill } = setUp()
  fill(250)
  const page = async (cursor?: string, limit?: number) => {
    const { items, nextCursor } = await conversations.messages(id, { cursor, limit })
    return [items[0]?.id, items.length, nextCursor]
  }
  expect(await page()).toEqual(['m200', 50, 'm200'])
  expect(await page('m200', 500)).toEqual(['m0', 200, null])
  expect(await page(undefined, 0)).toEqual(['m249', 1, 'm249'])
  expect(await page('m0')).toEqual([undefined, 0, null])
  expect(await page('gone')).toEqual([undefined, 0, null])
})

test('an edited question keeps its attachments', async () => {
  const { id, conversations, fill, talk } = setUp()
  fill(2, { content: { text: '看图', images: [{ id: 'i', url: 'u' }] } })
  await expect(conversations.updateMessage(id, 'gone', ' ')).rejects.toEqual(code('EMPTY_MESSAGE'))
  await expect(conversations.updateMessage(id, 'gone', 'x')).rejects.toEqual(code('NOT_FOUND'))
  const { content } = await conversations.updateMessage(id, 'm1', ' 再看 ')
  expect(content).toEqual({ text: '再看', images: [{ id: 'i', url: 'u' }] })
  await conversations.deleteMessage(id, 'm0')
  expect(talk().map(message => message.content)).toEqual([content])
})

test('compaction folds all but the newest two messages, or just those two', async () => {
  const { id, conversations, fill, state } = setUp()
  const before = state.wallet.availableMicrounits
  fill(3)
  const first = await conversations.compact(id, 'm', 'one')
  expect(first).toMatchObject({
    compactedCount: 1,
    conversation: { contextFromMessageId: 'm0', contextSummary: first.summary },
    wallet: { availableMicrounits: before - 120_000 },
    usage: { requestId: 'req_compact_1' },
  })
  expect(await conversations.compact(id, 'm', 'two')).toMatchObject({ compactedCount: 2 })
  await expect(conversations.compact(id, 'm', 'three')).rejects.toEqual(code('NOTHING_TO_COMPACT'))
  await expect(setUp('insufficient').conversations.compact('gone', 'm', 'one')).rejects.toEqual(
    code('INSUFFICIENT_BALANCE'),
  )
})

test('the cache figures count successful answers', async () => {
  const { id, state, conversations, fill } = setUp()
  expect(await conversations.contextInsight(id)).toMatchObject({ sampleCount: 1, cacheHitRatePct: 0 })
  const [usage] = state.usage
  if (!usage) throw new Error('The demo begins with usage')
  fill(3, { usage: { ...usage, status: 'succeeded', inputTokens: 300, cachedInputTokens: 100 } })
  expect(await conversations.contextInsight(id)).toEqual({
    platformPromptTokens: 612,
    inputTokens: 900,
    cachedInputTokens: 300,
    sampleCount: 3,
    cacheHitRatePct: 33.3,
    cacheSavedPct: 25,
  })
  fill(1, { usage: null })
  expect(await conversations.contextInsight(id)).toMatchObject({ cacheHitRatePct: null, cacheSavedPct: null })
})

test('search shows each message once, newest first, with what stands around the match', async () => {
  const { id, state, conversations } = setUp()
  const [message] = state.messages.get(id) ?? []
  if (!message) throw new Error('The demo begins with messages')
  const put = (texts: string[]) =>
    state.messages.set(
      id,
      texts.map((content, index) => ({
        ...message,
        id: `m${index}`,
        content,
        createdAt: `2026-09-0${index + 1}`,
      })),
    )
  put([`${'前'.repeat(31)}Kiwi kiwi${'后'.repeat(26)}`, `${'🥝'.repeat(16)}KIWI`, 'kiwi'])
  expect(await conversations.search(' kiwi ', id)).toMatchObject([
    { messageId: 'm2', snippet: 'kiwi' },
    { messageId: 'm1', snippet: `…${'🥝'.repeat(15)}KIWI` },
    { messageId: 'm0', snippet: `…${'前'.repeat(30)}Kiwi kiwi${'后'.repeat(25)}…` },
  ])
  expect(await conversations.search(' ')).toEqual([])
  await conversations.remove(id)
  expect(await conversations.search('kiwi')).toEqual([])
})
