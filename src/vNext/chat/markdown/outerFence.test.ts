import { expect, it } from 'vitest'
import { widenOuterFences } from './outerFence'

it.each([
  ['steps with code in them', '```md\n1. a\n   ```\n   b\n   ```\n2. c\n```\nd', true],
  ['blocks that name a file, too', '```md\n```ts title="a.ts"\na\n```\n```js:b.js\nb\n```\n```\nc', true],
  ['a heading as an example', '```md\n# a\n```\nb\n```\nc\n```\nd', false],
  ['a blank line at its end', '```md\na\n\n```\nb:\n```\nc\n```\nd', false],
])('holds a Markdown text together only where it has blocks of its own: %s', (_, text, hasBlocks) => {
  const widened = text.replace('```md', '````md').replace(/```(?=\n.$)/, '````')
  expect(widenOuterFences(text, false)).toBe(hasBlocks ? widened : text)
})
