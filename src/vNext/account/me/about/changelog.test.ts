// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { fetchChangelog, sameVersion } from './changelog'

it.each([
  ['1.1.23', 'v1.1.23', true],
  ['1.1.23', ' 1.1.23.0 ', true],
  ['1.1.23', '1.1.2', false],
  ['1.1.23-beta', '1.1.23', true],
  ['1.1.23-beta.2', '1.1.23', false],
  ['next', ' next', true],
  ['next', '1.0', false],
])('%s and %s name the same release: %s', (a, b, isSame) => {
  expect([sameVersion(a, b), sameVersion(b, a)]).toEqual([isSame, isSame])
})

const answer = (body: string, status = 200) => fetchChangelog(async () => new Response(body, { status }))

it('reads release notes that lack what they should have', async () => {
  const entries = [{ version: '1.0', date: 7, highlights: ['a', null] }, null]
  expect(await answer(JSON.stringify({ entries }))).toEqual([
    { version: '1.0', date: '', highlights: ['a'] },
    { version: '', date: '', highlights: [] },
  ])
  expect(await answer('{}')).toEqual([])
  expect(await answer('null')).toEqual([])
})

it('fails when there are none', async () => {
  await expect(answer('{"entries":[]}', 404)).rejects.toThrow('404')
  await expect(answer('<html>')).rejects.toThrow()
})
