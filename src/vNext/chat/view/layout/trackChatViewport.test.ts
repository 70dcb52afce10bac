import { expect, it } from 'vitest'
import { visibleChat } from './trackChatViewport'

it.each([
  ['the keyboard covers half', { top: 0, height: 800 }, { top: 0, height: 400 }, { top: 0, height: 400 }],
  ['a header stands above', { top: 60, height: 740 }, { top: 0, height: 400 }, { top: 0, height: 340 }],
  ['the page was pushed up', { top: 0, height: 800 }, { top: 300, height: 400 }, { top: 300, height: 400 }],
  [
    'never more than the shell has',
    { top: 0, height: 500 },
    { top: 0, height: 800 },
    { top: 0, height: 500 },
  ],
  ['nothing is left', { top: 700, height: 100 }, { top: 0, height: 400 }, { top: 0, height: 0 }],
])('%s', (_, shell, area, expected) => {
  expect(visibleChat(shell, area, 800)).toEqual(expected)
})
