// @vitest-environment jsdom
import mermaid from 'mermaid'
import { expect, it } from 'vitest'
import { mendDiagram } from './mendDiagram'

it.each([
  'graph TD\nA[提交 (Submit)] -->|返回 {a}| B{x[i] > 0?}\nsubgraph 前端 (React)\nB --> end[说"好"] %% 完\nend',
  'flowchart LR\nA([开始 (1)]):::b --> C[/api/users] & D[(库 (主))]',
  'graph TD\nsubgraph 一、前端（React）\nA["a[0] - b"] --> B{len(a) == 0}\nend',
  'sequenceDiagram\nA->>B: SYN=1; seq=x',
  'sequenceDiagram\nA->>B: 扣款成功; 余额 100 -> 80',
  'sequenceDiagram\nA->>B: x\n\n  style A fill:#eee',
  'pie\n"甲": 45%',
  'xychart\nx-axis [1月, "2, 3月"]\nbar [1, 2]',
])('gives the renderer words that it can read: %j', async source => {
  await expect(mermaid.parse(source)).rejects.toThrow()
  expect(await mermaid.parse(mendDiagram(source, mermaid.detectType(source)))).toBeTruthy()
})

it.each([
  ['甲 (A) 和乙(B)', '甲 #40;A#41; 和乙#40;B#41;'],
  ['O(1) 查找', 'O#40;1#41; 查找'],
  ['甲((乙 (B)))', '甲((乙 #40;B#41;))'],
  ...['root (甲)', 'a(b)', 'a(b) %% 注', '甲((乙))', '::icon(fa fa-book)'].map(right => [right, right]),
])('keeps the words beside the brackets of a mind map, but for the name of a shape: %s', (line, mended) => {
  expect(mendDiagram(`mindmap\n  ${line}`, 'mindmap')).toBe(`mindmap\n  ${mended}`)
})

it.each([
  ['flowchart-v2', 'A[the end] --> end', 'A["the end"] --> End'],
  [
    'sequence',
    '---\ntitle: C#\n---\nsequenceDiagram; A->>B: x; B->>A: y\nA->>B: C# #quot;a#quot;; b',
    '---\ntitle: C#\n---\nsequenceDiagram; A->>B: x; B->>A: y\nA->>B: C#35; #quot;a#quot;#59; b',
  ],
  [
    'sequence',
    'sequenceDiagram\nactor A as "甲"\nA->>B: 一\\n二 "\\n"',
    'sequenceDiagram\nactor A as 甲\nA->>B: 一<br/>二 "\\n"',
  ],
  ['sequence', 'sequenceDiagram\nloop C#\nA->>B: x\nend', 'sequenceDiagram\nloop C#35;\nA->>B: x\nend'],
  ...[
    'participant A; participant B',
    'class ->> A: x',
    'A->>B: a\\r\\nb',
    'A->>B: $$\\nabla$$',
    'A->>B: a as "b"',
    'A->>B: x; %% a',
  ].map(right => ['sequence', `sequenceDiagram\n${right}`, `sequenceDiagram\n${right}`]),
  // At once, however long the line is.
  [
    'sequence',
    `sequenceDiagram\nA->>B: x;${'-'.repeat(9000)}`,
    `sequenceDiagram\nA->>B: x#59;${'-'.repeat(9000)}`,
  ],
  ['pie', 'pie title 100%\n"a": 1%', 'pie title 100%\n"a": 1'],
])('leaves alone what was right: %s', (type, source, mended) => {
  expect(mendDiagram(source, type)).toBe(mended)
})
