import { describe, expect, it } from 'vitest'
import type { Stateboard } from '../../core/api/types'
import { diffStateBoard, formatMeterDelta } from './diffStateBoard'
import { parseMeter } from './meter'
import { firstStateBoardMeters, parseStateBoard } from './parseStateBoard'
import { stripStateBoard } from './stripStateBoard'

const board = '```stateboard\n{"体力": 80}\n```'

describe('hiding the state board', () => {
  it.each([
    ['a finished block', `她笑了。\n\n${board}\n`, '她笑了。', '她笑了。'],
    ['a block that has just begun', '她笑了。\n```stateboard', '她笑了。\n```stateboard', '她笑了。'],
    ['a block that is about to begin', '她笑了。\n```st', '她笑了。\n```st', '她笑了。'],
    ['half a board', '她笑了。\n```stateboard\n{"体', '她笑了。\n```stateboard\n{"体', '她笑了。'],
    ['a block with prose behind it', `${board}\n她笑了。 `, `${board}\n她笑了。`, ''],
    [
      'a code block that ends the reply',
      '看：\n```json\n{}\n```',
      '看：\n```json\n{}\n```',
      '看：\n```json\n{}\n```',
    ],
    ['an opening fence without a line of its own', '```stateboard {}```', '```stateboard {}```', ''],
    ['a half block before a finished one', `甲\n\`\`\`stateboard {\n${board}`, '甲\n```stateboard {', '甲'],
  ])('%s', (_, reply, finished, streaming) => {
    expect(stripStateBoard(reply)).toBe(finished)
    expect(stripStateBoard(reply, true)).toBe(streaming)
  })
})

describe('parseMeter', () => {
  it.each([
    [100, 100, '100'],
    [72.5, 72.5, '72.5'],
    ['100.5%', 100, '100.5%'],
    [' 50 ／ 100 ', 50, '50/100'],
    ['130/100', 100, '130/100'],
    ['-5/10', 0, '-5/10'],
  ])('reads %j as a gauge', (value, pct, label) => {
    expect(parseMeter(value)).toMatchObject({ pct, label })
  })

  it.each([[100.5], [-1], ['5/0'], ['50％'], ['很高'], [true], [null], [[1]], [{ a: 1 }]])(
    'reads %j as no gauge',
    value => {
      expect(parseMeter(value)).toBeNull()
    },
  )
})

describe('parseStateBoard', () => {
  it('sorts the values by how they are shown, in the order of the board', () => {
    const parsed = parseStateBoard({
      时间地点: '酉时 · 大堂',
      在场角色: ['老邢'],
      灯油: '6/10',
      银两: 1200,
      信任: { 校尉: 35, 琴女: '冷淡' },
      行囊: ['印信'],
      声望: 40,
      线索: null,
    })
    expect(parsed).toMatchObject({
      scene: '酉时 · 大堂',
      present: ['老邢'],
      relations: [
        {
          key: '信任',
          pairs: [
            { name: '校尉', meter: { pct: 35 } },
            { name: '琴女', meter: null },
          ],
        },
      ],
      lists: [{ key: '行囊', items: ['印信'] }],
      texts: [
        { key: '银两', text: '1200' },
        { key: '线索', text: null },
      ],
    })
    expect(firstStateBoardMeters(parsed, 1).map(entry => entry.key)).toEqual(['灯油'])
  })

  it('treats reserved keys of another type like any other', () => {
    const parsed = parseStateBoard({ 时间地点: 7, 在场角色: '老邢' })
    expect(parsed).toMatchObject({
      scene: null,
      present: [],
      meters: [{ key: '时间地点' }],
      texts: [{ text: '老邢' }],
    })
  })
})

describe('diffStateBoard', () => {
  const changeOf = (before: Stateboard[string], after: Stateboard[string]) =>
    diffStateBoard({ 键: before }, { 键: after }).byKey.get('键')

  it.each<[string, Stateboard[string], Stateboard[string], unknown]>([
    ['a number', 45, 50, { kind: 'delta', delta: 5 }],
    ['another way to write the same number', 70, '70/100', undefined],
    ['a text that became a number', 'abc', 5, { kind: 'text' }],
    ['a list in another order', ['刀', '灯'], ['灯', '刀'], undefined],
    ['a list', ['刀', '灯'], ['灯', '信'], { kind: 'items', added: ['信'], removed: ['刀'] }],
    ['records in a list', [{ a: 1 }], [{ a: 2 }], { kind: 'items', added: [{ a: 2 }], removed: [{ a: 1 }] }],
    ['words about a person', { 阿岚: '冷淡' }, { 阿岚: '好奇' }, undefined],
    [
      'people',
      { 阿岚: 10 },
      { 阿岚: '15%', 老邢: '友善' },
      { kind: 'sub', subs: new Map([['阿岚', 5]]), addedNames: ['老邢'] },
    ],
  ])('%s', (_, before, after, change) => {
    expect(changeOf(before, after)).toEqual(change)
  })

  it('knows the names that every object has from those of a board', () => {
    const current = JSON.parse('{"constructor": 1, "__proto__": {"toString": 2}}')
    const { changed, byKey } = diffStateBoard({}, current)
    expect([changed, byKey.get('constructor'), byKey.get('__proto__')]).toEqual([
      2,
      { kind: 'new' },
      { kind: 'new' },
    ])
    expect(diffStateBoard({ 人: {} }, { 人: { toString: 2 } }).byKey.get('人')).toMatchObject({
      addedNames: ['toString'],
    })
  })

  it('finds no change without a board before, and none in what is gone', () => {
    expect(diffStateBoard(null, { 体力: 1 }).changed).toBe(0)
    expect(diffStateBoard({ 体力: 1 }, {}).changed).toBe(0)
  })
})

it.each([
  [0.125, '+0.13'],
  [-0.125, '-0.12'],
  [-12, '-12'],
  [0.004, '0'],
  [0.005, '+0.01'],
])('writes a change of %d as %s', (delta, text) => {
  expect(formatMeterDelta(delta)).toBe(text)
})
