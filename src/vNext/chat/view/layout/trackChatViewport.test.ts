import { expect, it } from 'vitest'
import { visibleChatHeight } from './trackChatViewport'

it.each([
  ['the keyboard covers half', { top: 0, height: 800 }, { top: 0, height: 400 }, 400],
  ['a header stands above', { top: 60, height: 740 }, { top: 0, height: 400 }, 340],
  ['the page is pushed up under the keyboard', { top: -100, height: 800 }, { top: 100, height: 400 }, 400],
  ['never more than the shell has', { top: 0, height: 500 }, { top: 0, height: 800 }, 500],
  ['nothing is left', { top: 700, height: 100 }, { top: 0, height: 400 }, 0],
])('%s', (_, shell, viewport, expected) => {
  expect(visibleChatHeight(shell, viewport, 800)).toBe(expected)
})
