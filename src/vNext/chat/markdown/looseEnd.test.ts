import { expect, it } from 'vitest'
import { closeLooseEnd } from './looseEnd'

it.each([
  ['这是**重', '这是**重**'],
  ['这是**', '这是'],
  ['**重点*', '**重点**'],
  ['**运行 `x', '**运行 `x`**'],
  ['**注意：**内容 2 ** 3', '**注意：**内容 2 ** 3'],
  ['见 [链接](https://a', '见 链接'],
  ['![图](https://a', ''],
  ['如下：\n-', '如下：\n'],
  ['如下：\n- 一', '如下：\n- 一'],
  ['设 $x^2 + 1', '设 '],
  ['设 $x$ 与 \\[\na', '设 $x$ 与 '],
  ['共 $5 and', '共 $5 and'],
  ['目录 $HOME is', '目录 $HOME is'],
  ['表\n| a | b |\n', '表\n'],
  ['| a | b |\n|---|', ''],
  ['| a | b |\n|---|---|', '| a | b |\n|---|---|'],
  ['```py\n2 **', '```py\n2 **'],
])('%j is shown as %j', (text, shown) => expect(closeLooseEnd(text)).toBe(shown))
