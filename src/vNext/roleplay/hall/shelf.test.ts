import { describe, expect, it } from 'vitest'
import { roleCard } from '../../testing/records/roleCards'
import { shelfCategoryOf } from './shelfCategories'
import { filterShelf, scriptMetaLabels, shelfTabs } from './shelfFilter'

const script = (name: string, tags: string[], favorited = false) =>
  roleCard({ id: name, type: 'script', name, intro: null, tags, favorited })

it.each([
  [['BL', '宫廷'], '古风宫廷'],
  [['同人'], '影视同人'],
  [['同人', '动漫'], '动漫同人'],
  [['悬疑推理'], '惊悚怪谈'],
  [['悬疑推理剧'], '其他'],
  [[], '其他'],
])('puts %j under %s', (tags, category) => {
  expect(shelfCategoryOf(tags)).toBe(category)
})

it('has a tab for each category with scripts, the fullest first, and for favourites if there are any', () => {
  const shelf = [
    script('a', []),
    script('b', ['校园']),
    script('c', ['武侠']),
    script('d', ['武侠']),
    script('e', ['历史']),
  ]
  const keys = (scripts: Parameters<typeof shelfTabs>[0]) =>
    shelfTabs(scripts).map(({ key, count }) => `${key} ${count}`)
  expect(keys(shelf)).toEqual(['全部 5', '武侠 2', '历史 1', '校园 1', '其他 1'])
  expect(keys([script('a', [], true)])).toEqual(['全部 1', '__fav__ 1', '其他 1'])
})

it.each([
  ['全部', ' MIST ', ['Mist Isle', 'b']],
  ['惊悚怪谈', 'mist', ['b']],
  ['__fav__', '', ['c']],
  ['全部', '', ['Mist Isle', 'b', 'c']],
])('finds in %s what matches "%s"', (category, query, found) => {
  const shelf = [script('Mist Isle', []), script('b', ['悬疑', 'mist']), script('c', [], true)]
  expect(filterShelf(shelf, category, query).map(({ name }) => name)).toEqual(found)
})

describe('facts', () => {
  const t = (key: string, vars: Readonly<Record<string, string | number>> = {}) =>
    key.replace(/\{(\w+)\}/g, (_, name: string) => String(vars[name]))

  it.each([
    [12_345, 0, ['12.3千字']],
    [12_000, 1286, ['12千字', '1,286 人玩过']],
    [50, 0, ['0.1千字']],
    [null, 0, []],
  ])('of %s characters and %d players', (wordCount, playerCount, labels) => {
    expect(scriptMetaLabels({ wordCount, playerCount }, t)).toEqual(labels)
  })
})
