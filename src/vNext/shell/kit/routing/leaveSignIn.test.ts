// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { forgetPageBehind } from './historyEntry'
import { leaveSignIn } from './leaveSignIn'
import { replaceHash, signInHref } from './route'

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
