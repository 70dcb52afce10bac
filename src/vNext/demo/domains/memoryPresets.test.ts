/*
 * These tests call the memory, preset and suggestion operations directly on a seeded context with
 * a still clock, without the API around them. Several tests overwrite parts of the state to reach
 * a limit or an edge quickly, then check the answer of the next call. Since the clock moves only
 * when told to, the revision and time-window cases have exact results. setUp gives each test a
 * fresh state and context, so these overwrites stay local.
 */
import { describe, expect, test } from 'vitest'
import type { MemoriesApi, PresetsApi, SuggestionsApi } from '../../core/api/QichuanApi'
import type { PresetInput } from '../../core/api/types'
import { createStillClock } from '../engine/clock'
import { createDemoContext } from '../engine/context'
import { createDemoState } from '../state/create'
import { createMemoryPresetsDomain } from './memoryPresets'

function setUp() {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  const context = createDemoContext({ clock, state, scenario: () => 'normal', session: undefined })
  // The declared interface types make the tests see the operations as callers of the API do, not
  // with the narrower types inferred from the code.
  const domain: { memories: MemoriesApi; presets: PresetsApi; suggestions: SuggestionsApi } =
    createMemoryPresetsDomain(context)
  return { clock, state, context, ...domain }
}

const code = (value: string) => expect.objectContaining({ code: value })

describe('memories', () => {
  test('the same words are remembered once, even when the list is full', async () => {
    const { memories, state } = setUp()
    // The outer spaces go and the double space becomes one, but case and punctuation stay in the
    // stored text.
    const created = await memories.create({ content: ' 爱喝  Tea，不加糖 ' }, 'one')
    expect(created).toMatchObject({
      content: '爱喝 Tea，不加糖',
      source: 'manual',
      sourceConversationId: null,
    })
    expect(state.memories[0]).toEqual(created)

    // One created memory and 99 copies of a seeded one make 100, which fills the list.
    state.memories = [created, ...Array(99).fill(state.memories[1])]
    // Case, spaces and punctuation do not count when texts are compared. The match is found before
    // the limit is checked, so a full list still answers with the old memory.
    expect(await memories.create({ content: '爱喝tea不加糖。' }, 'two')).toEqual(created)
    await expect(memories.create({ content: '新的' }, 'three')).rejects.toEqual(code('MEMORY_LIMIT'))
    expect(await memories.clear()).toEqual({ deleted: 100 })
  })

  test('a draft is the beginning of what was said', async () => {
    const { memories, state } = setUp()
    const [conversation] = state.conversations
    const [message] = state.messages.get(conversation?.id ?? '') ?? []
    if (!conversation || !message) throw new Error('The demo begins with a conversation')
    // The first text has a leading space and a line break, the second message has content that is
    // not a string.
    state.messages.set(conversation.id, [
      { ...message, id: 'long', content: ` 我\n${'想'.repeat(80)}` },
      { ...message, id: 'picture', content: { text: '看图', images: [] } },
    ])
    // The line break becomes one space, so 我 and the space take 2 of the 60 characters and 58 are
    // left.
    expect(await memories.draft(conversation.id, 'long')).toEqual({
      draft: `我 ${'想'.repeat(58)}`,
      contentMax: 120,
    })
    expect(await memories.draft(conversation.id, 'picture')).toMatchObject({ draft: '用户提到的一件事' })
    await expect(memories.draft(conversation.id, 'gone')).rejects.toMatchObject({ message: '消息不存在' })
  })

  test('a chat is read for memories every eight messages, while the user wants it', async () => {
    const { memories, state } = setUp()
    const [conversation] = state.conversations
    const [message] = state.messages.get(conversation?.id ?? '') ?? []
    if (!conversation || !message) throw new Error('The demo begins with a conversation')
    const { id, title } = conversation
    // Failed messages count towards the eight as well; what matters is the role.
    state.messages.set(id, Array(8).fill({ ...message, status: 'failed' }))

    await memories.setSettings({ auto: false })
    // A call made while auto is off leaves the count untouched, so the eight messages are still
    // due once it is on again.
    expect(await memories.extract(id)).toEqual({ added: [], updated: [], reason: 'not_due' })
    expect(await memories.setSettings({ auto: true })).toEqual({ enabled: true, auto: true })
    const { added } = await memories.extract(id)
    expect(added).toMatchObject([{ content: `用户在「${title}」里聊过的话题值得记住`, source: 'auto' }])
    // The call before recorded 8 messages, so now 8 - 8 = 0 are new.
    expect(await memories.extract(id)).toMatchObject({ reason: 'not_due' })

    // Sixteen messages are due again, 16 - 8 = 8, but the sentence for this title is already
    // remembered. The null reason tells this apart from a chat that was not due.
    state.messages.set(id, Array(16).fill(message))
    expect(await memories.extract(id)).toEqual({ added: [], updated: [], reason: null })
  })
})

describe('presets', () => {
  // Without its outer spaces the name has exactly sixteen characters, and the blank intro is
  // stored as null.
  const command: PresetInput = {
    kind: 'command',
    name: ' 十六个字的名字十六个字的名字刚好 ',
    intro: ' ',
    body: '正文',
  }

  test('official ones come first, then the newest of one’s own', async () => {
    const { presets, state, clock } = setUp()
    const first = await presets.create(command, 'one')
    // Without this step both presets would carry the same time and 'newest' would decide nothing.
    clock.advance(1)
    const second = await presets.create(command, 'two')
    expect(first).toMatchObject({ name: '十六个字的名字十六个字的名字刚好', intro: null, official: false })
    const { items } = await presets.list('command')
    // The seed's twelve official commands run from 10 to 120 in steps of ten.
    expect(items.map(({ sortOrder }) => sortOrder).slice(0, 12)).toEqual(
      Array.from({ length: 12 }, (_, index) => 10 * (index + 1)),
    )
    expect(items.slice(12)).toEqual([second, first])
    expect(items[0]).not.toHaveProperty('ownerUserId')

    // Hiding affects the official presets alone: the user's own two remain listed.
    state.presets = state.presets.map(preset => ({ ...preset, status: 'hidden' }))
    expect((await presets.list()).items).toHaveLength(2)
  })

  test('there are at most fifty of one’s own', async () => {
    const { presets } = setUp()
    // A different key for each call makes these fifty separate creations.
    for (let index = 0; index < 50; index++) await presets.create(command, `key ${index}`)
    await expect(presets.create(command, 'one more')).rejects.toEqual(code('PRESET_LIMIT'))
  })

  test('a save must name the revision it started from', async () => {
    const { presets } = setUp()
    const { id, updatedAt } = await presets.create(command, 'key')
    // The empty name would be refused too, so this also shows that the revision is asked for
    // first.
    await expect(presets.update(id, { name: '' })).rejects.toEqual(code('PRESET_REVISION_REQUIRED'))
    const saved = await presets.update(id, { intro: '说明', expectedUpdatedAt: updatedAt })
    // The clock has not moved since the creation, so the new time is the old one plus a
    // millisecond.
    expect(Date.parse(saved.updatedAt)).toBe(Date.parse(updatedAt) + 1)
    await expect(presets.update(id, { name: '', expectedUpdatedAt: updatedAt })).rejects.toEqual(
      code('PRESET_CONFLICT'),
    )
    const [official] = (await presets.list()).items
    // An official preset is answered as though it did not exist.
    await expect(presets.remove(official?.id ?? '')).rejects.toMatchObject({ message: '预设不存在' })
  })

  test('a default model that is gone must be changed before anything else is saved', async () => {
    const { presets, state } = setUp()
    const model = state.models.find(
      ({ status, capabilities }) => status === 'available' && capabilities.includes('text'),
    )
    const preset = await presets.create({ ...command, defaultModel: model?.id ?? null }, 'key')
    // With no models left, the preset's stored default is no longer valid, although the change
    // does not mention it.
    state.models = []
    const change = { name: '新名字', expectedUpdatedAt: preset.updatedAt }
    await expect(presets.update(preset.id, change)).rejects.toEqual(code('MODEL_NOT_FOUND'))
    expect(await presets.update(preset.id, { ...change, defaultModel: null })).toMatchObject({
      name: '新名字',
      defaultModel: null,
    })
  })
})

test('a suggestion shows from its first moment up to its last', async () => {
  const { suggestions, state, context } = setUp()
  const [chip] = state.suggestions
  if (!chip) throw new Error('The demo begins with suggestions')
  const now = context.nowText()
  // One chip starts at this very moment and is shown; one ends at it and is not. The null prompt
  // falls back to the chip's text.
  state.suggestions = [
    { ...chip, id: 'begins', startsAt: now, prompt: null },
    { ...chip, id: 'ends', endsAt: now },
    { ...chip, id: 'later', startsAt: '2027-01-01' },
  ]
  const { text, category } = chip
  expect(await suggestions.list()).toEqual({ items: [{ id: 'begins', text, category, prompt: text }] })
})
