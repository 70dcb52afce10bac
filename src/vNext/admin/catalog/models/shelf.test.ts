/*
 * Checks two pure functions against one small shelf: how models are grouped and ordered in three
 * modes, and which defaults a module offers. Expected models are written as ids joined by spaces,
 * so a row tests membership and order at once.
 */
import { expect, it } from 'vitest'
import type { AdminModel } from '../../../core/api/types'
import { adminModel } from '../../../testing/records/models'
import { MODULE_DEFAULT_KINDS, moduleDefaultOptions } from './moduleDefaults'
import { type GroupMode, groupShelfModels } from './shelfGroups'

/**
 * The name equals the id, so that expected labels can be written as ids. `vary` is spread last and
 * can override each of these defaults, even with null.
 */
const model = (id: string, vary: Partial<AdminModel>): AdminModel =>
  adminModel({ id, displayName: id, status: 'available', capabilities: ['text'], vendor: '智谱', ...vary })

/**
 * The order matters: "off" stands before "chat", so the tests fail if models that are up are not
 * moved to the front. "voice" has a blank vendor and "lost" has neither vendor nor provider, which
 * covers both fallbacks of the vendor label.
 */
const SHELF = [
  model('voice', { capabilities: ['tts'], vendor: ' ', provider: 'mock' }),
  model('off', { status: 'offline' }),
  model('chat', { status: 'degraded' }),
  model('lost', { status: 'maintenance', vendor: null, provider: '' }),
  model('both', { capabilities: ['image', 'text'] }),
  model('image', { capabilities: ['image'], vendor: 'Google' }),
]

// Each group is its label, the number of its models that are up, and its ids. A degraded model
// counts as up, hence 2 for "chat both off lost".
it.each<[GroupMode, [label: string, online: number, ids: string][]]>([
  [
    'billing',
    [
      ['聊天文字类（按 token 计费）', 2, 'chat both off lost'],
      ['生图类（按次计费）', 1, 'image'],
      ['配音类（按千字计费）', 1, 'voice'],
    ],
  ],
  [
    // Whoever sells nothing comes last, the largest before the others, then by name.
    'vendor',
    [
      ['智谱', 2, 'chat both off'],
      ['栖川', 1, 'voice'],
      ['Google', 1, 'image'],
      ['未分类', 0, 'lost'],
    ],
  ],
  [
    'status',
    [
      ['正常', 3, 'voice both image'],
      ['波动', 1, 'chat'],
      ['维护中', 0, 'lost'],
      ['已下线', 0, 'off'],
    ],
  ],
])('the shelf by %s', (mode, expected) => {
  const groups = groupShelfModels(SHELF, mode)
  expect(
    groups.map(({ label, online, models }) => [label, online, models.map(({ id }) => id).join(' ')]),
  ).toEqual(expected)
})

it.each([
  ['chat', null, [], 'chat both'],
  ['image', null, [], 'image'],
  // Still chosen, but no longer to be had
  ['image', 'both', [], 'both（已下架） image'],
  ['chat', 'off', [], 'off（已下架） chat both'],
  ['chat', 'deleted', [], 'deleted（已下架） chat both'],
  ['roleplay', 'both', ['chat'], 'both（不在酒馆名单内） chat'],
  ['roleplay', 'off', ['chat'], 'off（已下架） chat'],
])('%s starts with %s and offers, of %j: %s', (name, current, allowed, expected) => {
  const kind = MODULE_DEFAULT_KINDS.find(({ kind }) => kind === name)
  if (!kind) throw new Error(name)
  // "both" can make images but has a price of 0, so the image module does not offer it and shows
  // it as lapsed when it is the current choice.
  const shelf = SHELF.map(item => ({
    ...item,
    imagePricePerImageMicrounits: item.id === 'image' ? 300_000 : 0,
  }))
  const [none, ...choices] = moduleDefaultOptions(kind, shelf, allowed, current)
  expect(none).toEqual({ value: '', label: '不指定（回落第一个可用）' })
  expect(choices.map(({ label }) => label).join(' ')).toBe(expected)
})
