// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { forgetPageBehind, presentEntry } from './historyEntry'
import { leaveSignIn } from './leaveSignIn'
import { navigateTo, replaceHash, signInHref } from './route'

it.each([
  ['the very page, with its filters', () => {}, '#/usage?apiKeyId=7'],
  ['the page alone, for another user', forgetPageBehind, '#/usage'],
])('leads back to %s', (_case, changeUser, wanted) => {
  replaceHash('#/usage?apiKeyId=7')
  replaceHash(signInHref('/login', '/usage', 'expired'))
  changeUser()
  leaveSignIn()
  expect(location.hash).toBe(wanted)
})

it('leaves no form on the way back to whoever has registered', async () => {
  replaceHash('#/login')
  const { step } = presentEntry()
  navigateTo('/register')
  leaveSignIn()
  await vi.waitFor(() => expect(location.hash).toBe('#/chat'))
  expect(presentEntry().step).toBe(step)
})
