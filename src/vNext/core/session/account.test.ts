// @vitest-environment jsdom
import { beforeEach, expect, it } from 'vitest'
import {
  LEGACY_CREDENTIAL_KEY,
  loadRememberedAccount,
  REMEMBERED_ACCOUNT_KEY,
  rememberAccount,
} from './account'

beforeEach(() => localStorage.clear())

const legacy = (account: string) =>
  JSON.stringify({ a: btoa(String.fromCharCode(...new TextEncoder().encode(account))) })

it.each([
  [' ann@example.com ', 'ann@example.com'],
  ['a'.repeat(320), 'a'.repeat(320)],
  ['a'.repeat(321), undefined],
  ['   ', undefined],
])('remembers an account name only when it can be one', (account, expected) => {
  rememberAccount(account)
  expect(loadRememberedAccount()?.account).toBe(expected)
})

it('moves the account of an old version over, unless a newer one is remembered', () => {
  localStorage.setItem(LEGACY_CREDENTIAL_KEY, legacy('安@example.com'))
  expect(loadRememberedAccount()).toEqual({ account: '安@example.com' })
  expect(localStorage.getItem(REMEMBERED_ACCOUNT_KEY)).toBe('{"account":"安@example.com"}')

  localStorage.setItem(LEGACY_CREDENTIAL_KEY, legacy('old@example.com'))
  expect(loadRememberedAccount()).toEqual({ account: '安@example.com' })
  expect(localStorage.getItem(LEGACY_CREDENTIAL_KEY)).toBeNull()
})
