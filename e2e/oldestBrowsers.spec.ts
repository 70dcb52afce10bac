import { answerEnded, expect, lastMessage, say, startNewChat, test } from './chat/fixtures'

/** What has come into browsers after Chrome 111, Safari 16.4 or Firefox 121, as far as one might call it. */
const NEWER = {
  globalThis: ['CloseWatcher', 'Iterator', 'Temporal', 'navigation', 'requestIdleCallback', 'scheduler'],
  Array: ['fromAsync'],
  Object: ['groupBy'],
  Map: ['groupBy'],
  Promise: ['try', 'withResolvers'],
  RegExp: ['escape'],
  URL: ['canParse', 'parse'],
  AbortSignal: ['any'],
  Intl: ['DurationFormat', 'Segmenter'],
  Uint8Array: ['fromBase64', 'fromHex'],
  'Uint8Array.prototype': ['toBase64', 'toHex'],
  'Map.prototype': ['getOrInsert', 'getOrInsertComputed'],
  'Set.prototype': ['difference', 'intersection', 'isSubsetOf', 'isSupersetOf', 'union'],
  'Iterator.prototype': ['every', 'filter', 'find', 'flatMap', 'forEach', 'map', 'reduce', 'some', 'toArray'],
  'Document.prototype': ['startViewTransition'],
  'Element.prototype': ['moveBefore'],
  'HTMLDialogElement.prototype': ['requestClose'],
  'Response.prototype': ['bytes'],
  'ReadableStream.prototype': ['values'],
}

test('the application starts and answers in the oldest browsers that it promises to run in', async ({
  page,
}) => {
  const errors: Error[] = []
  page.on('pageerror', error => errors.push(error))
  await page.addInitScript(newer => {
    const places = Object.entries(newer).map(([place, names]) => {
      const [type = '', member] = place.split('.')
      const owner = Reflect.get(globalThis, type)
      return [member ? owner[member] : owner, names] as const
    })
    for (const [place, names] of places) for (const name of names) delete place[name]
  }, NEWER)
  await page.goto('/#/chat')
  await startNewChat(page)
  await say(page, '你好')
  await answerEnded(page)
  await expect(lastMessage(page)).toContainText(/\S/)
  expect(errors).toEqual([])
})

test('an older browser is told so in both languages, and gets no broken page', async ({ page }) => {
  await page.addInitScript(() => {
    CSS.supports = () => false
  })
  await page.goto('/')
  await expect(page.getByText('这个浏览器太旧')).toBeVisible()
  await expect(page.getByText('This browser is too old')).toBeVisible()
  await expect(page.getByRole('button')).toHaveCount(0)
})
