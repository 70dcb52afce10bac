import { describe, expect, test } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { createStillClock } from '../engine/clock'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'
import type { DemoState } from '../state/types'

const PNG = 'data:image/png;base64,iVBORw0KGgo='

function open() {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  return { clock, state, api: createMockQichuanApi({ clock, state }) }
}

async function openAttested() {
  const demo = open()
  await demo.api.roleplay.attest()
  return demo
}

/** Lets a conversation grow to this many messages, the player's and the character's in turn. */
function talk(state: DemoState, conversationId: string, count: number) {
  const [greeting] = state.messages.get(conversationId) ?? []
  if (!greeting) throw new Error('Every story has an opening')
  const rest = Array.from({ length: count - 1 }, (_, index) => ({
    ...greeting,
    id: `floor-${index}`,
    role: index % 2 ? ('assistant' as const) : ('user' as const),
  }))
  state.messages.set(conversationId, [greeting, ...rest])
}

const ids = (cards: { id: string }[]) => cards.map(({ id }) => id)

test('the halls show what is published, in their order', async () => {
  const { api } = open()
  expect(ids(await api.roleplay.plaza('character'))).toEqual(['rp-demo-01', 'rp-demo-02', 'rp-demo-03'])
  const scripts = await api.roleplay.plaza('script')
  expect(ids(scripts)).toEqual(['rp-demo-11', 'rp-demo-12', 'rp-demo-21', 'rp-demo-22', 'rp-demo-23'])
  expect(scripts[1]).toMatchObject({ favorited: true, favoriteCount: 4, official: true, wordCount: 118 })
  expect(scripts[1]).not.toHaveProperty('firstMes')

  await api.roleplay.favorite('rp-demo-01', true)
  expect(await api.roleplay.favorite('rp-demo-01', true)).toEqual({ favorited: true, favoriteCount: 6 })
  expect(await api.roleplay.favorite('rp-demo-01', false)).toEqual({ favorited: false, favoriteCount: 5 })
})

// Where a call breaks two rules, the first check speaks.
test.each<[string, (api: QichuanApi) => Promise<unknown>, string, string]>([
  ['a hidden card', api => api.roleplay.detail('rp-demo-04'), 'NOT_FOUND', '内容不存在'],
  ['the world book of an official card', api => api.roleplay.lore('rp-demo-11'), 'NOT_FOUND', '内容不存在'],
  [
    'a change of an official card',
    api => api.roleplay.update('rp-demo-11', { name: '违规' }),
    'NOT_FOUND',
    '内容不存在',
  ],
  ['publishing one', api => api.roleplay.requestPublish('rp-demo-11'), 'NOT_FOUND', '剧本不存在'],
  [
    'a forbidden word',
    api => api.roleplay.createCharacter({ name: '阿宁', description: '她从违规开始' }),
    'PROMPT_BLOCKED',
    '内容未通过机审：第 3 字起「违规」（演示）。请修改对应位置后重试',
  ],
  ['an unknown model', api => api.roleplay.setModelPreference('none'), 'MODEL_UNAVAILABLE', '模型当前不可用'],
  [
    'a missing picture',
    api => api.roleplay.mediaContent('rp-demo-11', 'portrait'),
    'NOT_FOUND',
    '内容不存在',
  ],
])('%s is refused', async (_, call, code, message) => {
  const { api } = await openAttested()
  await expect(call(api)).rejects.toMatchObject({ code, message, retryable: false })
})

test('whoever has not confirmed their age can look, but neither write nor play', async () => {
  const { api, clock, state } = open()
  const refused = { code: 'ROLEPLAY_ATTEST_REQUIRED', status: 403 }
  await expect(api.roleplay.createCharacter({ name: '违规' })).rejects.toMatchObject(refused)
  await expect(api.roleplay.startConversation('none', undefined, 'k')).rejects.toMatchObject(refused)
  await expect(api.roleplay.tts('none')).rejects.toMatchObject(refused)
  expect(state.roleplay.cards).toHaveLength(9)

  const first = await api.roleplay.attest()
  clock.advance(1000)
  expect(await api.roleplay.attest()).toEqual(first)
})

describe("a user's own card", () => {
  test('a script is published by a reviewer and hidden by a change', async () => {
    const { api } = await openAttested()
    const { roleplay, admin } = api
    const script = await roleplay.createScript({
      name: '雪夜',
      intro: ' 一盏灯 ',
      scriptText: '【世界】雪😀',
    })
    expect(script).toMatchObject({
      status: 'hidden',
      official: false,
      description: '一盏灯',
      wordCount: 6,
      firstMes: '*你翻开了《雪夜》*\n准备好了就说「开始」，我来当你的游戏主持人。',
      reviewAction: 'pass',
    })

    const { request } = await roleplay.requestPublish(script.id)
    await expect(roleplay.requestPublish(script.id)).rejects.toMatchObject({
      code: 'ROLEPLAY_REQUEST_PENDING',
    })
    expect((await roleplay.withdrawPublish(request.id)).request.status).toBe('withdrawn')
    await expect(roleplay.withdrawPublish(request.id)).rejects.toMatchObject({
      code: 'ROLEPLAY_REQUEST_SETTLED',
      message: '该申请已处理过，撤不回了',
    })

    const again = await roleplay.requestPublish(script.id)
    await admin.approveRoleplayPublishRequest(again.request.id, '写得好')
    expect(ids(await roleplay.plaza('script'))).toContain(script.id)
    await expect(admin.approveRoleplayPublishRequest(again.request.id)).rejects.toMatchObject({
      message: '该申请已处理过',
    })

    const changed = await roleplay.update(script.id, { intro: ' ', scriptText: '【世界】' })
    expect(changed).toMatchObject({
      name: '雪夜',
      intro: null,
      wordCount: 4,
      status: 'hidden',
      publishRequest: { status: 'approved', note: '写得好' },
    })
    expect(ids(await roleplay.plaza('script'))).not.toContain(script.id)
  })

  test('a character stays private', async () => {
    const { api } = await openAttested()
    const card = await api.roleplay.createCharacter({ name: ' ', tags: ['日常'], voiceId: 'anna' })
    expect(card).toMatchObject({ name: '未命名', firstMes: '你好呀。', scriptText: null, wordCount: null })
    await expect(api.roleplay.requestPublish(card.id)).rejects.toMatchObject({
      code: 'ROLEPLAY_ONLY_SCRIPT_PUBLISH',
    })
    await expect(api.admin.updateRoleplayCard(card.id, { status: 'published' })).rejects.toMatchObject({
      code: 'ROLEPLAY_USER_CARD_NO_PUBLISH',
    })
    await api.admin.batchRoleplayCards([card.id], 'publish')
    expect(ids(await api.roleplay.plaza('character'))).not.toContain(card.id)
    expect(ids(await api.roleplay.mine('character'))).toEqual([card.id])
  })

  test('an uploaded picture takes the place of the drawn one until it is removed', async () => {
    const { api } = await openAttested()
    const drawn = await api.roleplay.createCharacter({ name: '阿宁' })
    const svg = 'data:image/svg+xml;base64,PHN2Zy8+'
    await expect(api.roleplay.uploadMedia(drawn.id, 'avatar', svg)).rejects.toMatchObject({
      code: 'INVALID_ROLEPLAY_MEDIA',
    })
    expect((await api.roleplay.uploadMedia(drawn.id, 'avatar', PNG)).avatarUrl).toBe(PNG)
    expect((await api.roleplay.mediaContent(drawn.id, 'avatar')).type).toBe('image/png')
    expect((await api.roleplay.removeMedia(drawn.id, 'avatar')).avatarUrl).toBe(drawn.avatarUrl)
  })

  test('every change of its world book hides it', async () => {
    const { api } = await openAttested()
    const { id } = await api.roleplay.createScript({ name: '雪夜', scriptText: '【世界】雪' })
    const change = async <T>(call: () => Promise<T>) => {
      await api.admin.batchRoleplayCards([id], 'publish')
      const result = await call()
      expect(await api.roleplay.detail(id)).toMatchObject({ status: 'hidden' })
      return result
    }
    const entry = await change(() =>
      api.roleplay.createLore(id, { name: '灯', content: '从不熄灭', mode: 'keyword', keywords: ['灯'] }),
    )
    expect(entry).toMatchObject({ characterId: id, enabled: true, sortOrder: 0 })
    const changed = { ...entry, content: '熄过一次', enabled: false }
    await change(() => api.roleplay.updateLore(id, entry.id, changed))
    expect(await api.roleplay.lore(id)).toEqual([changed])
    await expect(api.roleplay.updateLore(id, 'none', { ...entry, content: '违规' })).rejects.toMatchObject({
      message: '世界书条目不存在',
    })
    await change(() => api.roleplay.deleteLore(id, entry.id))
    expect(await api.roleplay.lore(id)).toEqual([])
  })
})

describe('a story', () => {
  test('opens with the card speaking to the player', async () => {
    const { api, state } = await openAttested()
    await api.roleplay.setModelPreference('gpt-5.6-turbo')
    const start = () => api.roleplay.startConversation('rp-demo-01', undefined, 'k')
    const { conversation, character } = await start()
    expect(await start()).toEqual({ conversation, character })
    expect(character.playerCount).toBe(27)
    expect(conversation).toMatchObject({ title: '沈渡', kind: 'roleplay', model: 'gpt-5.6-turbo' })
    expect(state.conversations[0]).toEqual(conversation)

    const { items } = await api.conversations.messages(conversation.id)
    expect(items).toHaveLength(1)
    expect(items[0]?.content).toContain('沈渡没有回头')
    expect(items[0]?.content).toContain('演示用户，上来吧')

    const second = await api.roleplay.startConversation('rp-demo-01', 'other', 'k2')
    expect(second.conversation.model).toBe('other')
    expect(second.character.playerCount).toBe(27)
  })

  test('is folded from its tenth message on, and never its newest six', async () => {
    const { api, state } = await openAttested()
    const { conversation } = await api.roleplay.startConversation('rp-demo-11', undefined, 'k')
    const fold = (key: string) => api.roleplay.timeline(conversation.id, undefined, key)
    const balance = state.wallet.availableMicrounits

    await expect(api.roleplay.memoryDraft(conversation.id, undefined, 'm')).rejects.toMatchObject({
      code: 'MEMORY_NOT_READY',
    })
    talk(state, conversation.id, 9)
    await expect(fold('a')).rejects.toMatchObject({ code: 'TIMELINE_NOT_DUE' })
    talk(state, conversation.id, 10)
    expect((await fold('a')).segment).toMatchObject({ seq: 1, floorCount: 4 })
    talk(state, conversation.id, 30)
    const { segment, segments, usage, wallet } = await fold('b')
    expect(segment).toMatchObject({ seq: 2, floorCount: 16 })
    expect(segment.summary).toContain('第 5–20 楼')
    expect(segments).toHaveLength(2)
    expect(usage).toMatchObject({ costMicrounits: 2000, model: conversation.model })
    expect(state.usage[0]).toEqual(usage)

    const { draft } = await api.roleplay.memoryDraft(conversation.id, undefined, 'm')
    expect(draft.split('\n')[1]).toBe('· 与「雾港来信」的冒险已进行 30 楼')
    expect(wallet.availableMicrounits).toBe(balance - 4000)
    expect(state.wallet.availableMicrounits).toBe(balance - 5500)
  })

  test('a chart is cast once the player has asked', async () => {
    const { api, state } = await openAttested()
    const { conversation } = await api.roleplay.startConversation('rp-demo-22', undefined, 'k')
    expect(await api.roleplay.divination(conversation.id)).toBeNull()
    talk(state, conversation.id, 2)
    const chart = await api.roleplay.divination(conversation.id)
    expect(chart).toMatchObject({ kind: 'bazi', payload: { kind: 'bazi', gender: 'female' } })
  })
})

describe('the voice of a reply', () => {
  async function openReply(content: string, price = 300_000) {
    const demo = await openAttested()
    const { state, api } = demo
    state.roleplay.settings.ttsPricePerKcharMicrounits = price
    const { conversation } = await api.roleplay.startConversation('rp-demo-01', undefined, 'k')
    const [greeting] = state.messages.get(conversation.id) ?? []
    if (!greeting) throw new Error('Every story has an opening')
    greeting.content = content
    return { ...demo, replyId: greeting.id }
  }

  test('is paid for once, by the letters that are spoken', async () => {
    const { api, state, replyId } = await openReply(`*他笑了笑*\n\n${'好'.repeat(12)}  ${'啊'.repeat(12)}`)
    const before = state.wallet
    const { audio, wallet } = await api.roleplay.tts(replyId)
    expect(audio).toMatchObject({ charCount: 25, costMicrounits: 7500, cached: false, mime: 'audio/wav' })
    expect(wallet.availableMicrounits).toBe(before.availableMicrounits - 7500)
    expect(wallet.lifetimeSpentMicrounits).toBe(before.lifetimeSpentMicrounits + 7500)
    expect(await api.roleplay.tts(replyId)).toEqual({ audio: { ...audio, cached: true }, wallet })
    expect((await api.roleplay.ttsContent(audio.id)).type).toBe('audio/wav')
  })

  test.each([
    ['a mere gesture', '*他笑了笑*', 300_000, 'ROLEPLAY_TTS_EMPTY'],
    ['a voice beyond the balance', '好', 1e15, 'INSUFFICIENT_BALANCE'],
  ])('%s is refused', async (_, content, price, code) => {
    const { api, replyId } = await openReply(content, price)
    await expect(api.roleplay.tts(replyId)).rejects.toMatchObject({ code })
  })

  test('ordinary chats have none, nor do questions', async () => {
    const { api, state } = await openAttested()
    const messages = [...state.messages.values()].flat()
    const find = (wanted: string) => messages.find(({ role }) => role === wanted)?.id ?? ''
    await expect(api.roleplay.tts(find('assistant'))).rejects.toMatchObject({ code: 'ROLEPLAY_TTS_ONLY' })
    await expect(api.roleplay.tts(find('user'))).rejects.toMatchObject({ message: '消息不存在' })
  })
})
