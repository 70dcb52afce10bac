import { describe, expect, it } from 'vitest'
import { parseDocLines, splitTableRow } from './docBlocks'
import { inlinePlainText, parseInline } from './inlineText'
import { latexToText } from './latexToText'

describe('parseDocLines', () => {
  it('takes every line for itself', () => {
    expect(parseDocLines('# 标题\n正文\n第二行\n  - 子项\n\t2、 序号\n> 引用\n***\n#标签')).toEqual([
      { kind: 'heading', level: 1, text: '标题' },
      { kind: 'para', text: '正文' },
      { kind: 'para', text: '第二行' },
      { kind: 'bullet', text: '子项', indent: 1 },
      { kind: 'ordered', num: '2', text: '序号', indent: 2 },
      { kind: 'quote', text: '引用' },
      { kind: 'hr' },
      { kind: 'para', text: '#标签' },
    ])
  })

  it('reads a table only where a separator follows', () => {
    expect(parseDocLines('| a | b |\n|:-:|--:|\n| 1 | x \\| y |\n文')).toEqual([
      {
        kind: 'table',
        rows: [
          ['a', 'b'],
          ['1', 'x | y'],
        ],
        aligns: ['center', 'right'],
      },
      { kind: 'para', text: '文' },
    ])
    expect(parseDocLines('| a |\n| b |').map(block => block.kind)).toEqual(['para', 'para'])
    expect(splitTableRow('a | b')).toEqual(['a', 'b'])
    expect(splitTableRow('| $P(A|B)$ | $5|$10 | 甲<br>乙 |')).toEqual(['$P(A|B)$', '$5', '$10', '甲\n乙'])
  })

  it('keeps code untouched, to the end where nothing closes it', () => {
    expect(parseDocLines('```js\n  # a\n\n```\n```\n| b |')).toEqual([
      { kind: 'code', lines: ['  # a', ''] },
      { kind: 'code', lines: ['| b |'] },
    ])
  })

  it('finds display formulas without swallowing what follows', () => {
    expect(parseDocLines('$$\na \\times b\n\n= c $$\n\\[ x \\]\n$$y$$ 是高度\n$$$ 很贵\n文')).toEqual([
      { kind: 'math', text: 'a × b\n= c' },
      { kind: 'math', text: 'x' },
      { kind: 'math', text: 'y' },
      { kind: 'para', text: '是高度' },
      { kind: 'para', text: '$$$ 很贵' },
      { kind: 'para', text: '文' },
    ])
  })
})

describe('parseInline', () => {
  it.each([
    [
      'a **b** *c* `d*` ~~e~~',
      [
        { text: 'a ' },
        { text: 'b', bold: true },
        { text: ' ' },
        { text: 'c', italics: true },
        { text: ' ' },
        { text: 'd*', code: true },
        { text: ' ' },
        { text: 'e', strike: true },
      ],
    ],
    ['***b***', [{ text: 'b', bold: true }]],
    [
      '**运行 `x`**',
      [
        { text: '运行 ', bold: true },
        { text: 'x', code: true },
      ],
    ],
    ['[a](https://b.c/?d=1)', [{ text: 'a', href: 'https://b.c/?d=1' }]],
    ['[a](javascript:b)', [{ text: '[a](javascript:b)' }]],
    ['$x^2$', [{ text: 'x^2', italics: true }]],
    ['\\(\\frac{a+b}{2}\\)', [{ text: '(a+b) / 2', italics: true }]],
    ['$5 and $10', [{ text: '$5 and $10' }]],
    ['$HOME/$USER', [{ text: '$HOME/$USER' }]],
    ['$a>b$', [{ text: 'a>b', italics: true }]],
    ['$$x$$\\[y\\]', ['x', 'y'].map(text => ({ text, italics: true }))],
    [
      '$5 = 36 元，$10 = 72 元，$n$ 件',
      [{ text: '$5 = 36 元，$10 = 72 元，' }, { text: 'n', italics: true }, { text: ' 件' }],
    ],
  ])('%s', (text, runs) => expect(parseInline(text)).toEqual(runs))

  it('keeps the address of a link in plain text', () => {
    expect(inlinePlainText('见 [**官网**](https://a.b)')).toBe('见 官网（https://a.b）')
  })
})

it.each([
  ['\\frac{\\sqrt{x^{2}}}{2}', '√(x^(2)) / 2'],
  ['\\left\\{ 1,\\, 2 \\right\\}', '{ 1, 2 }'],
  ['a \\leq b \\\\ \\quad c \\to d', 'a ≤ b\nc → d'],
  ['50\\% \\text{以上}', '50% 以上'],
  [' \\mathbb{R} \\times 2 ', '\\mathbb{R} \\times 2'],
])('reads %s as text', (latex, text) => expect(latexToText(latex)).toBe(text))
