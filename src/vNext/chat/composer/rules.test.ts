import { describe, expect, it, vi } from 'vitest'
import type { Model, SuggestionChip } from '../../core/api/types'
import { mergeConversationPage, pickDefaultModel } from '../rules/conversationRules'
import { draftLine, draftWithQuote, fillTemplate, templateVariables } from '../rules/quickCommands'
import { pickPromptSuggestions } from '../rules/suggestions'
import { contextWarningLevel, estimatePromptTokens, estimateTokens } from '../rules/tokenEstimate'
import { cameraTempFilePath, isShellLocalFileUrl, isUserCancelError, normalizeCameraMime } from './camera'
import {
  backgroundDecision,
  bindSlot,
  classifyOrigin,
  composerKey,
  createSlotMap,
  unbindSlot,
} from './composerSlots'
import { appendDocsCapped, appendLineToDraft, appendToDraft, type ComposerDoc } from './composerState'
import { conversation, model } from './testing'

const platform = vi.hoisted(() => ({ name: 'android-app' }))
vi.mock('../../core/device/platform', async load => ({
  ...(await load<object>()),
  getNativePlatform: () => platform.name,
}))

describe('where a composer belongs', () => {
  it('keeps a slot and its conversation one to one', () => {
    const map = createSlotMap()
    expect(composerKey(map, 'a', '__new__#1')).toBe('a')
    expect(bindSlot(map, 'a', '__new__#1')).toBe(true)
    expect(bindSlot(map, 'b', '__new__#1')).toBe(false)
    expect(bindSlot(map, 'a', '__new__#2')).toBe(false)
    expect(composerKey(map, 'a', '__new__#2')).toBe('__new__#1')
    expect(unbindSlot(map, 'a')).toBe(true)
    expect(unbindSlot(map, 'a')).toBe(false)
  })

  const here = { key: '__new__#1', userId: 'u', generation: 1 }
  it.each([
    [here, 'current', 'apply'],
    [{ ...here, key: 'b' }, 'stash', 'drop'],
    [{ ...here, generation: 2 }, 'discard', 'drop'],
    [{ ...here, userId: null }, 'discard', 'drop'],
  ])('sorts late results: now in %o', (current, place, action) => {
    expect(classifyOrigin(here, current)).toBe(place)
    expect(backgroundDecision(here, current, createSlotMap()).action).toBe(action)
  })
})

it('joins texts without gaps', () => {
  expect(appendToDraft('  ', '你好')).toBe('你好')
  expect(appendToDraft('先说 \n', '你好')).toBe('先说 你好')
  expect(appendLineToDraft('先说\n\n', '> 引用')).toBe('先说\n> 引用')
})

it('takes the documents that fit', () => {
  const doc = (chars: number) => ({ id: `${chars}`, text: 'x'.repeat(chars) }) as ComposerDoc
  const list = [doc(5)]
  expect(appendDocsCapped(list, [doc(6), doc(4)], 5, 10).map(({ id }) => id)).toEqual(['5', '4'])
  expect(appendDocsCapped(list, [doc(6)], 5, 10)).toBe(list)
})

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
    expect(draftWithQuote('翻译：', '一\n\n二\n')).toBe('翻译：\n> 一\n> \n> 二')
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

describe('photos from the shell', () => {
  it.each([
    ['jpg', '', 'image/jpeg'],
    ['png', 'image/heic', null],
    ['heic', 'IMAGE/PNG; q=1', 'image/png'],
    ['gif', '', null],
  ])('%s reported as "%s" is %s', (format, reported, mime) => {
    expect(normalizeCameraMime(format, reported)).toBe(mime)
  })

  it('tells a changed mind from a fault', () => {
    expect(isUserCancelError(new Error('User cancelled photos app'))).toBe(true)
    expect(isUserCancelError(new Error('Cancelled by system'))).toBe(false)
  })

  const android = '/data/user/0/cn.qichuan/cache/JPEG_20260101_1.jpg'
  const served = (path: string) => `https://localhost/_capacitor_file_${path}`
  it.each([
    ['android-app', `file://${android}`, served(android), true],
    ['android-app', `file://${android}`, served('/data/user/0/cn.qichuan/cache/JPEG_2.jpg'), false],
    [
      'android-app',
      'file:///data/user/0/a/files/JPEG_1.jpg',
      served('/data/user/0/a/files/JPEG_1.jpg'),
      false,
    ],
    ['android-app', `file://host${android}`, served(android), false],
    ['android-app', `file://${android}?x`, served(android), false],
    ['android-app', `file://${android}`, `https://evil.cn/_capacitor_file_${android}`, false],
    [
      'ios-app',
      'file:///private/var/App/tmp/photo-1.jpg',
      'capacitor://localhost/_capacitor_file_/private/var/App/tmp/photo-1.jpg',
      true,
    ],
    [
      'ios-app',
      'file:///App/Documents/photo-1.jpg',
      'capacitor://localhost/_capacitor_file_/App/Documents/photo-1.jpg',
      false,
    ],
  ])('on %s deletes only its own leftovers: %s', (name, path, webPath, isOurs) => {
    platform.name = name
    expect(cameraTempFilePath({ path, webPath })).toBe(isOurs ? path : null)
  })

  it('reads from the device alone', () => {
    expect(isShellLocalFileUrl('http://localhost/_capacitor_file_/a.jpg')).toBe(true)
    for (const address of [
      'http://user@localhost/_capacitor_file_/a',
      'http://localhost/a',
      'file:///a',
      'x',
    ]) {
      expect(isShellLocalFileUrl(address)).toBe(false)
    }
  })
})
