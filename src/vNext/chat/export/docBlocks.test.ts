import { describe, expect, it } from 'vitest'
import { parseDocLines } from './docBlocks'
import { inlinePlainText, parseInline } from './inlineText'
import { latexToText } from './latexToText'
import { splitTableRow } from './tableRow'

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

  it('finds the items that an item lies in, however wide their indentation', () => {
    const blocks = parseDocLines('* a\n\t+ b\n\t\t+ c\n10. d\n    - e\n      - f')
    expect(blocks.map(block => 'indent' in block && block.indent)).toEqual([0, 1, 2, 0, 1, 2])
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
    expect(parseDocLines('a | b\n--|--\n1 | 2\n\n文\n===').map(block => block.kind)).toEqual([
      'table',
      'heading',
    ])
    expect(splitTableRow(`a | b${' '.repeat(200_000)}c`)[0]).toBe('a')
    expect(parseDocLines('|a|b|\n|-|-|\n> c | d | e').map(block => block.kind)).toEqual(['table', 'quote'])
    expect(splitTableRow('| `` `a` `` | `b` | \\` | \\` |')).toHaveLength(4)
    expect(splitTableRow('| ``a | b`` | c |')).toHaveLength(2)
    expect(parseDocLines('|a|b|\n|-|-|\n|1|c\nd|\n|2|3|')).toHaveLength(1)
    expect(splitTableRow('| $P(A|B)$ | $5|$10 | 甲<br>乙 |')).toEqual(['$P(A|B)$', '$5', '$10', '甲\n乙'])
  })

  it('keeps code untouched, to the end where nothing closes it', () => {
    expect(parseDocLines('```js\n  # a\n\n```\n```\n| b |')).toEqual([
      { kind: 'code', lines: ['  # a', ''] },
      { kind: 'code', lines: ['| b |'] },
    ])
    expect(parseDocLines('````md\n```js\na\n```\n````\n1. c\n   ```\n   d\n     e\n   ```')).toEqual([
      { kind: 'code', lines: ['```js', 'a', '```'] },
      { kind: 'ordered', num: '1', text: 'c', indent: 0 },
      { kind: 'code', lines: ['d', '  e'] },
    ])
  })

  it('ends code where the page does, and keeps its shape where it stands before its marks', () => {
    expect(parseDocLines('```md\n```js\na\n```\nb\n```\n1. c\n   ```\nd:\n  e\n   ```')).toEqual([
      { kind: 'code', lines: ['```js', 'a', '```', 'b'] },
      { kind: 'ordered', num: '1', text: 'c', indent: 0 },
      { kind: 'code', lines: ['d:', '  e'] },
    ])
  })

  it('knows code without marks by its indentation', () => {
    expect(parseDocLines('1) a\n    > b\n    - c').slice(1)).toEqual([
      { kind: 'quote', text: 'b' },
      { kind: 'bullet', text: 'c', indent: 1 },
    ])
    expect(parseDocLines('def f():\n    # a')[1]).toEqual({ kind: 'para', text: '    # a' })
  })

  it('finds display formulas without swallowing what follows', () => {
    expect(parseDocLines('$$\na \\times b\n\n= c $$\n\\[ x \\]\n$$y$$ 是高度\n$$$ 很贵\n文')).toEqual([
      { kind: 'math', latex: 'a \\times b\n= c', text: 'a × b = c' },
      { kind: 'math', latex: 'x', text: 'x' },
      { kind: 'math', latex: 'y', text: 'y' },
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
    ['3 * 4 * 5，2*3*4，x**2 + y**2', [{ text: '3 * 4 * 5，2*3*4，x**2 + y**2' }]],
    ['*.txt 和 *.md', [{ text: '*.txt 和 *.md' }]],
    ['\\*a\\*<br>b', [{ text: '*a*\nb' }]],
    [
      '**运行 `x`**',
      [
        { text: '运行 ', bold: true },
        { text: 'x', code: true },
      ],
    ],
    ['[a](https://b.c/?d=1)', [{ text: 'a', href: 'https://b.c/?d=1' }]],
    ['[a](https://b.c/d_(e))', [{ text: 'a', href: 'https://b.c/d_(e)' }]],
    ['[a](javascript:b)', [{ text: '[a](javascript:b)' }]],
    ['$x^2$', [{ text: 'x²', latex: 'x^2' }]],
    ['$-2$', [{ text: '−2', latex: '-2' }]],
    ['$5 and $10', [{ text: '$5 and $10' }]],
    ['$HOME/$USER', [{ text: '$HOME/$USER' }]],
    ['$a>b$', [{ text: 'a > b', latex: 'a>b' }]],
    ['$$x$$\\[y\\]', ['x', 'y'].map(text => ({ text, latex: text }))],
    [
      '$5 = 36 元，$10 = 72 元，$n$ 件',
      [{ text: '$5 = 36 元，$10 = 72 元，' }, { text: 'n', latex: 'n' }, { text: ' 件' }],
    ],
    [
      '$2n - 1$ 与 $\\{\\$3\\}$，$25 + $30 = **$55**',
      [
        { text: '2n − 1', latex: '2n - 1' },
        { text: ' 与 ' },
        { text: '{$3}', latex: '\\{\\$3\\}' },
        { text: '，$25 + $30 = ' },
        { text: '$55', bold: true },
      ],
    ],
    ['甲（火锅，$$$）、乙（小吃，$）', [{ text: '甲（火锅，$$$）、乙（小吃，$）' }]],
    ['（川菜，$$）、（粤菜，$$）H<sub>2</sub>O', [{ text: '（川菜，$$）、（粤菜，$$）H₂O' }]],
  ])('%s', (text, runs) => expect(parseInline(text)).toEqual(runs))

  it('keeps the address of a link in plain text', () => {
    expect(inlinePlainText('见 [**官网**](https://a.b)')).toBe('见 官网（https://a.b）')
  })
})

it.each([
  ['\\frac{1}{2}mv^2', '½mv²'],
  ['\\frac{a}{b}c + \\frac{a+b}{2a}', '(a/b)c + (a+b)/(2a)'],
  ['\\frac{5}{9}(F - 32)', '(5/9)(F − 32)'],
  ['\\frac{\\sqrt{x^{2}}}{y}', '(√(x²))/y'],
  ['\\omega \\in \\mathbb{R}, \\vec{a} \\cdot \\vec{b}', 'ω ∈ ℝ, a⃗·b⃗'],
  ['\\begin{pmatrix}1 & 2\\\\3 & 4\\end{pmatrix}', '(1, 2; 3, 4)'],
  ['\\begin{aligned}a &\\leq b\\\\ c &\\to d\\end{aligned}', 'a ≤ b\nc → d'],
  ['\\lim_{x\\to 0}\\frac{\\sin x}{x}', 'lim_(x→0) (sin x)/x'],
  ['50\\% \\text{以上 constructor}', '50%以上 constructor'],
  [' \\unknown{R} ', '\\unknown{R}'],
])('reads %s as text', (latex, text) => expect(latexToText(latex)).toBe(text))
