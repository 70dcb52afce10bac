import { expect, it } from 'vitest'
import { highlightCode, isColouredLater } from './highlight'
import hljs from './highlightLibrary'

const minified = 'a'.repeat(2000)

it.each([
  ['one long line', minified, true],
  ['one long line and the break that the reader adds', `${minified}\n`, true],
  ['the short line after a long one', `${minified}\nb\n`, false],
])('colours code that grows only where that is cheap: %s', (_, code, isLater) => {
  expect(isColouredLater(code)).toBe(isLater)
})

it('colours no word that would hold up the page for half a minute', () => {
  expect(highlightCode(hljs, 'int a', 'java')).toContain('hljs-type')
  expect(highlightCode(hljs, 'a'.repeat(100_000), 'java')).toBeNull()
})
