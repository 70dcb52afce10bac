import type { Nodes } from 'mdast'
import { expect, it } from 'vitest'
import { closeLooseEnd } from './looseEnd'
import { prepareMarkdown } from './prepareMarkdown'
import { parseMarkdown } from './syntax'
import { tidyAnswer } from './tidyAnswer'

it.each([
  ['这是**重', '这是**重**'],
  ['这是**', '这是'],
  ['**重点*', '**重点**'],
  ['*她退后', '*她退后*'],
  ['*她退后*', '*她退后*'],
  ['*注：价格 2*3', '*注：价格 2*3'],
  ['**运行 `x', '**运行 `x`**'],
  ['**注意：**内容 2 ** 3', '**注意：**内容 2 ** 3'],
  ['得 2**3', '得 2**3'],
  ['得 $2^{n}*3$', '得 $2^{n}*3$'],
  ['见 [链接](https://a', '见 链接'],
  ['![图](https://a', ''],
  ['水是 H<sub>2</su', '水是 H'],
  ['如下：\n-', '如下：\n'],
  ['如下：\n- 一', '如下：\n- 一'],
  ['- 一\n**二', '- 一\n'],
  ['- 一\n**二：** 三', '- 一\n**二：** 三'],
  ['设 $x^2 + 1', '设 '],
  ['故 $S_{\\triangle} = 1', '故 '],
  ['设 $a / b', '设 '],
  ['沿 $1\\', '沿 '],
  ['得 $50 ', '得 '],
  ['高 $ h $，宽 $ b', '高 $ h $，宽 '],
  [`故 $${'\\frac{a}{b} + '.repeat(8)}`, '故 '],
  ['设 $x$，则 $2 n', '设 $x$，则 '],
  ['设 $x$，付 $5 for', '设 $x$，付 $5 for'],
  ['得 $2x + 3$', '得 $2x + 3$'],
  ['得 $2 \\times AB$', '得 $2 \\times AB$'],
  ['has $500 and \\(\\frac{1', 'has $500 and '],
  ['设 $x$，付 $5，$', '设 $x$，付 $5，'],
  ['得\n$\na = b', '得\n'],
  ['设 $x$ 与 \\[\na', '设 $x$ 与 '],
  ['得\n\\begin{align}\na', '得\n'],
  ['共 $5 and', '共 $5 and'],
  ['目录 $HOME is', '目录 $HOME is'],
  ['表\n| a | b |\n', '表\n'],
  ['表\n|名称|价', '表\n'],
  ['|x| < 3', '|x| < 3'],
  ['| a | b |\n|---|', ''],
  ['| a | b |\n|---|---|', '| a | b |\n|---|---|'],
  ['```py\n2 **', '```py\n2 **'],
  ['```py', ''],
  ['```py\nx\n``', '```py\nx\n'],
  ['便宜（$$），', '便宜（$$），'],
  ['用 $API_KEY', '用 $API_KEY'],
  ['甲 $5，乙 $x^2', '甲 $5，乙 '],
  ['一个 \\( 没有关上', '一个 \\( 没有关上'],
  ['| a | b |\n|---|---|\n| 1 | 2 |\n|', '| a | b |\n|---|---|\n| 1 | 2 |\n'],
])('%j is shown as %j', (text, shown) => expect(closeLooseEnd(text)).toBe(shown))

const ANSWER = `价格便宜（$$），但 **味道** 好，设 \\(x^2\\) 与 $API_KEY。

$$
E = mc^2
$$

| 地点 | 海拔 |
| --- | ---: |
| 成都 | 500 m |
| **拉萨** | \`3\` |

\`\`\`python
print("$1, $2")
\`\`\`

1. 第一 ~~旧（价）~~新
2. 打开 www.12306.cn，登录
   - [x] 好

> *她退后一步*，说：“共 $5，*走吧*。”

|名称|价格|
|---|---|
|甲|5|

![图](/a.png)
`

it('shows at every length a beginning of the finished answer, and never takes a line back', () => {
  const wordsOf = (nodes: readonly Nodes[]): string =>
    nodes
      .map(node => {
        if ('children' in node) return wordsOf(node.children)
        return 'value' in node ? node.value.replace(/\s/g, '') : ''
      })
      .join('')
  const shown = (text: string, isGrowing: boolean) =>
    wordsOf(parseMarkdown(tidyAnswer(prepareMarkdown(text, [], isGrowing), isGrowing)))
  const finished = shown(ANSWER, false)
  let before = ''
  for (let length = 1; length <= ANSWER.length; length++) {
    const now = shown(ANSWER.slice(0, length), true)
    expect(finished.startsWith(now), ANSWER.slice(0, length)).toBe(true)
    expect(now.length, ANSWER.slice(0, length)).toBeGreaterThanOrEqual(before.length - 1)
    before = now
  }
})
