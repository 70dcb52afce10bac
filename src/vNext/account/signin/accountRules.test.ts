import { expect, it } from 'vitest'
import { codeDigits, isValidAccount } from './accountRules'

it.each([
  ['ab', true],
  ['林'.repeat(32), true],
  ['林'.repeat(33), false],
  ['a', false],
  ['lin zhou', false],
  [' lin@example.com ', true],
  ['lin@example', false],
  ['lin@.com', false],
  ['lin@example.', false],
  ['lin@a@example.com', false],
  ['l in@example.com', false],
])('judges the account "%s"', (account, valid) => {
  expect(isValidAccount(account)).toBe(valid)
})

it('keeps the first six digits of a pasted code', () => {
  expect(codeDigits('验证码 908 172，9 分钟内有效')).toBe('908172')
})
