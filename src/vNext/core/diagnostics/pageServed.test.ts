// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { isPageServed } from './pageServed'

const SCRIPT = 'https://qc.example/assets/chat.js'

it.each([
  ['the application', '<div id="root">', true],
  ['a sign-in page of a hotel', '<form id="wifi">', false],
  ['nothing', null, false],
])('tells whether the server hands out the page when it answers with %s', async (_, page, isServed) => {
  document.head.innerHTML = `<link rel="modulepreload" href="${SCRIPT}">`
  const asked: string[] = []
  vi.stubGlobal('fetch', async (address: string) => {
    asked.push(address)
    if (page === null) throw new TypeError('Failed to fetch')
    return new Response(page)
  })
  expect(await isPageServed()).toBe(isServed)
  // The reload that follows would go without the scripts whose preload has failed.
  expect(asked.includes(SCRIPT)).toBe(isServed)
})
