import { describe, expect, it } from 'vitest'
import type { Model, SuggestionChip } from '../../core/api/types'
import { conversation, model } from '../testing/fakeChat'
import { mergeConversationPage, pickDefaultModel } from './conversationRules'
import { draftLine, draftWithQuote, fillTemplate, templateVariables } from './quickCommands'
import { readableText } from './readableText'
import { pickPromptSuggestions } from './suggestions'
import { contextWarningLevel, estimatePromptTokens, estimateTokens } from './tokenEstimate'

it.each<[string, Model[], string]>([
  ['the preferred one', [model({ id: 'a' }), model({ id: 'b' })], 'b'],
  ['one that works', [model({ id: 'a' }), model({ id: 'b', status: 'offline' })], 'a'],
  ['whatever there is', [model({ id: 'p', capabilities: ['image'] })], 'p'],
  ['none', [], ''],
])('starts with %s', (_which, models, id) => expect(pickDefaultModel(models, 'b')).toBe(id))

it('puts a fresh page before the older conversations', () => {
  const [a, b, c] = ['a', 'b', 'c'].map(id => conversation(id)) as [never, never, never]
  expect(mergeConversationPage([a, b], [c, a])).toEqual({ merged: [c, a, b], hasTail: true })
  expect(mergeConversationPage([a], [c, a]).hasTail).toBe(false)
})

it.each([
  ['code that ends in a backtick, whole', 'gql`\n{ 我 }\n`', 'gql`\n{ 我 }\n`'],
  ['a story without the beginning of its board', '门开了。\n\n```stat', '门开了。'],
])('copies %s', (_which, content, copied) => expect(readableText({ content })).toBe(copied))

describe('quick commands', () => {
  it.each([
    ['写{{ 主题 }}，再谈{{主题}}', ['主题'], '写茶，再谈茶'],
    ['{{  }} {{a{b}} {{没填}}', ['没填'], '{{  }} {{a{b}} '],
    ['{{constructor}}', ['constructor'], ''],
  ])('fill %s', (body, names, filled) => {
    expect(templateVariables(body)).toEqual(names)
    expect(fillTemplate(body, { 主题: ' 茶 ' })).toBe(filled)
  })

  it('go before the text they are about', () => {
    expect(draftLine(' 翻译： ')).toBe('翻译：\n')
    expect(draftWithQuote('翻译：', '一\n\r\n二\r\n')).toBe('翻译：\n> 一\n> \n> 二')
  })
})

describe('suggestions for an empty chat', () => {
  const chip = (id: string): SuggestionChip => {
    const category = { c: 'chat', w: 'write', i: 'image', v: 'video' }[
      id[0] ?? ''
    ] as SuggestionChip['category']
    return { id, text: id, prompt: id, category }
  }
  const pick = (ids: string, options = {}) =>
    pickPromptSuggestions(ids.split(' ').map(chip), {
      recentIds: [],
      rand: () => 0,
      hasImageModels: true,
      hasVideoModels: true,
      habit: null,
      ...options,
    })
      .map(({ id }) => id)
      .join(' ')

  it.each([
    ['one of each kind', 'c1 c2 w1 i1 v1', {}, 'c1 w1 i1'],
    ['the other order', 'c1 w1 i1', { rand: () => 0.9 }, 'w1 c1 i1'],
    ['the kind that the user makes', 'c1 w1 i1 v1', { habit: 'video' }, 'c1 w1 v1'],
    ['no kind without a model', 'c1 w1 i1 v1', { habit: 'video', hasVideoModels: false }, 'c1 w1 i1'],
    ['nothing seen lately', 'c1 c2 w1 i1', { recentIds: ['c1'] }, 'c2 w1 i1'],
    ['seen ones before none', 'w1 w2 w3', { recentIds: ['w1', 'w2', 'w3'] }, 'w1 w2 w3'],
    ['never one twice', 'w1', {}, 'w1'],
  ])('%s', (_rule, ids, options, expected) => expect(pick(ids, options)).toBe(expected))
})

it('weighs texts', () => {
  expect(['', 'abc', '你好', '😀'].map(estimateTokens)).toEqual([0, 1, 2, 1])
  expect(estimatePromptTokens('', 2)).toBe(2200)
  expect(contextWarningLevel(85_000, 100_000)).toBe('limit')
  expect(contextWarningLevel(85_000, 0)).toBe('heavy')
})
