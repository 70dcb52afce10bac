import { expect, it } from 'vitest'
import { isColouredLater } from './highlight'

const minified = 'a'.repeat(2000)

it.each([
  ['one long line', minified, true],
  ['one long line and the break that the reader adds', `${minified}\n`, true],
  ['the short line after a long one', `${minified}\nb\n`, false],
])('colours code that grows only where that is cheap: %s', (_, code, isLater) => {
  expect(isColouredLater(code)).toBe(isLater)
})
