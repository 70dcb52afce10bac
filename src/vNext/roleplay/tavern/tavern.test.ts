import { describe, expect, it } from 'vitest'
import { fillRoleplayNames } from '../roleplayNames'
import { avatarInitials } from './avatarInitials'
import { chineseNumeral } from './chineseNumeral'
import { cleanScriptTitle, hslColor, scriptCoverDesign } from './coverDesign'
import { roleplayGenre } from './genres'
import { roleplayCardPalette } from './palettes'

it.each([
  [-1, '零'],
  [1, '一'],
  [10, '十'],
  [12, '十二'],
  [20, '二十'],
  [35, '三十五'],
  [99, '九十九'],
  [100, '100'],
])('counts %d as %s', (n, numeral) => {
  expect(chineseNumeral(n)).toBe(numeral)
})

it.each([
  [['悬疑', '塔罗'], '塔罗', '玄机'],
  [[], '设定', '群像'],
  [['设定'], '设定', '星轨'],
  [['江湖', '治愈'], '江湖', '群像'],
])('finds the world of %j', (tags, tag, world) => {
  expect(roleplayGenre(tags)).toEqual({ tag, world })
})

describe('accent colours', () => {
  const card = { id: 'c1', type: 'character', name: '阿岚', tags: ['宫廷'] } as const
  const red = '#8c3a3f'

  it('puts the name before the genre, and the genre of a script before its id', () => {
    expect(roleplayCardPalette({ ...card, type: 'script', tags: ['宫廷'] }).ink).toBe(red)
    expect(roleplayCardPalette({ ...card, type: 'script', tags: ['宫廷'], name: '沈渡' }).ink).toBe('#8a5a30')
  })

  it('spreads characters over the first eight', () => {
    const inks = Array.from(
      { length: 200 },
      (_, id) => roleplayCardPalette({ ...card, tags: [], id: `card-${id}` }).ink,
    )
    expect(new Set(inks).size).toBe(8)
    expect(inks).not.toContain(red)
  })
})

describe('script covers', () => {
  it.each([
    ['纯文字游戏：《雾岛》（完结）v2.0☆新', '雾岛', false],
    ['同人文游', '无题', true],
    ['第一季「夜航」（试玩）', '夜航', false],
    ['“长风驿” V 1.2 - ', '长风驿', false],
    ['《雾岛》二创同人小说', '雾岛', true],
    ['', '无题', false],
  ])('takes the title out of %j', (name, core, isFan) => {
    expect(cleanScriptTitle(name)).toEqual({ core, isFan })
  })

  it('always draws the same cover for the same script', () => {
    // The colours of a published book: a change here repaints every shelf.
    expect(scriptCoverDesign({ name: '长门灯火', tags: ['宫廷'] })).toEqual({
      bg1: 'hsl(355 46% 28%)',
      bg2: 'hsl(355 50% 15%)',
      ink: '#f4dfae',
      sealBg: '#caa24f',
      sealInk: '#3a0d0d',
      seal: '阙',
      core: '长门灯火',
      vertical: true,
      isFan: false,
      tag: '宫廷',
      world: '宫闱',
    })
  })

  it('sets long titles in lines and cuts the longest', () => {
    const design = scriptCoverDesign({ name: '一二三四五六七八九十一二三四五六', tags: [] })
    expect(design).toMatchObject({ core: '一二三四五六七八九十一二三四', vertical: false })
  })

  it('keeps colours in range', () => {
    expect(hslColor(-30, 120, -5)).toBe('hsl(330 100% 0%)')
  })
})

it.each([
  ['沈渡', '沈'],
  ['4.5', '4.'],
  [' GPT-5 ', 'GP'],
  ['k3', 'k'],
  ['', '?'],
])('stands for %j with %j', (name, initials) => {
  expect(avatarInitials(name)).toBe(initials)
})

it('fills in names as they are written', () => {
  expect(fillRoleplayNames('{{CHAR}}看着{{ user }}。{{char}}！', '$&', '你')).toBe('$&看着你。$&！')
  expect(fillRoleplayNames(null, '沈渡', '你')).toBe('')
})
