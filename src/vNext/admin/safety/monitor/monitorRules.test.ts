import { expect, it } from 'vitest'
import { highlightTerms } from './highlightTerms'
import { parseBlocklistEntry, sameBlocklistEntry, TERMS_FIELDS } from './terms/blocklistEntry'

it.each([
  ['ab', ['a', 'ab'], '[a]b'],
  ['ab', ['b', 'ab'], '[ab]'],
  ['aaa', ['aa', '', 'aa'], '[aa]a'],
  ['酒后A，酒后a', ['a', '酒'], '[酒]后A，[酒]后[a]'],
  ['什么也没有', ['别的'], '什么也没有'],
  ['没有命中', [], '没有命中'],
])('marks in "%s" the terms %j: %s', (text, terms, expected) => {
  const pieces = highlightTerms(text, terms)
  expect(pieces.map(({ text, isMarked }) => (isMarked ? `[${text}]` : text)).join('')).toBe(expected)
})

const BOTH_SIDES = '组合词条「+」两侧都要有词（如：儿童+裸）'

it.each([
  [' 假钞 ', '假钞'],
  ['a + b+ c', ['a', 'b', 'c']],
  ['𠮷'.repeat(100), '𠮷'.repeat(100)],
  ['  ', '词条不能为空'],
  ['+', BOTH_SIDES],
  ['x++', BOTH_SIDES],
  ['字'.repeat(101), '单条词条不能超过 100 字符'],
  [`a+${'字'.repeat(101)}`, '组合里的单个词不能超过 100 字符'],
])('reads "%s" as %j', (text, expected) => {
  const { entry, error } = parseBlocklistEntry(text)
  expect(entry ?? error).toEqual(expected)
})

it('takes combinations for the same whatever the order of their words, and leaves that order alone', () => {
  const [one, other] = [
    ['乙', '甲'],
    ['甲', '乙'],
  ]
  expect(sameBlocklistEntry(one ?? [], other ?? [])).toBe(true)
  expect(one).toEqual(['乙', '甲'])
  expect(sameBlocklistEntry(['甲', '甲'], ['甲'])).toBe(false)
  expect(sameBlocklistEntry('甲', ['甲'])).toBe(false)
  expect(sameBlocklistEntry('Ab', 'ab')).toBe(false)
})

it('keeps what a colleague has added and taken out while a list was edited', () => {
  const before = ['假钞', '外挂', ['儿童', '裸']]
  const edited = ['假钞', ['裸', '儿童'], '代考']
  const saved = ['外挂', ['儿童', '裸'], '刷单', '代考']
  expect(TERMS_FIELDS.entries.merge?.(before, edited, saved)).toEqual([['裸', '儿童'], '代考', '刷单'])
})
