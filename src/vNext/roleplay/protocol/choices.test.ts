import { describe, expect, it } from 'vitest'
import { parseReplyChoices, shortChoiceLabel, stripChoiceList } from './choices'
import { extractQuickReplies } from './quickReplies'

const digitsOf = (reply: string) =>
  parseReplyChoices(reply)
    .map(choice => choice.value)
    .join('')

describe('story options', () => {
  it('reads what each button says and does', () => {
    const reply =
      '风停了。\n\n1. **询问老板**：打听失踪的船。\n2、自由行动：写下你想做的事\n```stateboard\n{}\n```'
    expect(parseReplyChoices(reply)).toEqual([
      {
        value: '1',
        action: '询问老板',
        label: '询问老板',
        text: '询问老板：打听失踪的船',
        full: '1. 询问老板：打听失踪的船',
        custom: false,
      },
      {
        value: '2',
        action: '自由行动',
        label: '自由行动',
        text: '自由行动：写下你想做的事',
        full: '2. 自由行动：写下你想做的事',
        custom: true,
      },
    ])
    expect(stripChoiceList(reply)).toBe('风停了。')
  })

  const list = '1. 进门\n2. 等待\n3. 离开'
  it.each([
    ['a plain list', list, '123', true],
    ['blank lines between', '1. 进门\n\n\n2. 等待', '12', true],
    ['a question behind it', `${list}\n\n你怎么选？`, '123', false],
    ['three lines behind it', `${list}\n选吧\n选吧\n选吧`, '', false],
    ['prose behind it', `${list}\n他走了。`, '', false],
    ['rules', `游戏规则如下\n\n${list}`, '', true],
    ['rules three lines above', `游戏规则如下\n\n\n${list}`, '123', true],
    ['an enumeration', '1. 进门；\n2. 等待；\n3. 离开', '', true],
    ['one semicolon in two', '1. 进门；\n2. 等待', '', true],
    ['one semicolon in three', '1. 进门；\n2. 等待\n3. 离开', '123', true],
    ['an earlier list in the story', `1. 甲信\n他读完了信。\n${list}`, '', false],
    ['single letters', '1. A\n2. B', '', false],
    ['two digits', '10. 进门\n11. 等待', '', false],
    ['a digit twice', '1. 进门\n1. 开窗\n2. 等待', '12', false],
    ['five options', `${list}\n4. 睡觉\n5. 喝酒`, '1234', false],
    ['one option', '1. 进门', '', false],
    ['a digit on its own line', '选择：\n1. 进门\n2.\n等待\n3. 离开', '', false],
    ['half an option', '1. 进门\n2', '', false],
  ])('%s', (_, reply, digits, isHidden) => {
    expect(digitsOf(reply)).toBe(digits)
    expect(stripChoiceList(reply) !== reply).toBe(isHidden)
  })

  it('takes the words of a lonely digit from the next line', () => {
    const reply = '1.\n\n进门\n2. 等待\n3. 离开'
    expect(parseReplyChoices(reply).map(choice => choice.full)).toEqual(['1. 进门', '2. 等待', '3. 离开'])
  })

  it('cuts long captions between characters', () => {
    expect(shortChoiceLabel('🌊'.repeat(24))).toBe('🌊'.repeat(24))
    expect(shortChoiceLabel('🌊'.repeat(25))).toBe(`${'🌊'.repeat(23)}…`)
  })

  it('stays quick on text that was made to be slow', () => {
    const started = performance.now()
    for (const reply of [
      '\n'.repeat(40_000),
      `1.${' '.repeat(40_000)}x`,
      '说'.repeat(40_000),
      '```stateboard '.repeat(9_000),
    ]) {
      parseReplyChoices(reply)
      stripChoiceList(reply)
      extractQuickReplies(reply)
    }
    expect(performance.now() - started).toBeLessThan(1000)
  })
})

describe('quick replies', () => {
  it.each([
    ['你可以回复「开门」或「离开」', ['开门', '离开']],
    ['说「开始」，下船。', ['开始']],
    ['准备好了就说“**出发**”、“再等等”', ['出发', '再等等']],
    ['他说「别走」', []],
    ['请输入「一二三四五六七八九」', []],
    ['请回复「好吧」或「1」或「走」', ['走']],
    ['请说「走」，或者输入『走』', ['走']],
    ['请说「甲」、「乙」、「丙」、「丁」', ['甲', '乙', '丙']],
    ['请说「开', []],
  ])('%s', (reply, phrases) => {
    expect(extractQuickReplies(reply)).toEqual(phrases)
  })
})
