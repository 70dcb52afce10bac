// @vitest-environment jsdom
import { act } from 'react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApiError } from '../../core/errors'
import { openTestPart } from '../../testing/openTestPart'
import { type EmailCode, useEmailCode } from './useEmailCode'

const sendCode = vi.fn()
let code: EmailCode

function Form() {
  code = useEmailCode({ purpose: 'reset', sentTexts: { plain: 'sent', withMinutes: 'sent for {m}' } })
  return null
}

beforeEach(async () => {
  vi.useFakeTimers()
  await openTestPart(<Form />, { auth: { sendCode } })
})
afterEach(() => vi.useRealTimers())

it('counts down to the next request, also after a refusal that came too early', async () => {
  sendCode.mockResolvedValueOnce({ cooldownSeconds: 2, expiresInSeconds: 600 })
  await act(() => code.send(' Lin@Example.com '))
  expect(sendCode).toHaveBeenCalledWith({ email: 'lin@example.com', purpose: 'reset' })
  expect(code).toMatchObject({ secondsLeft: 2, hint: 'sent for 10', isSending: false })
  await act(async () => vi.advanceTimersByTime(2000))
  expect(code.secondsLeft).toBe(0)

  sendCode.mockRejectedValueOnce(createApiError({ code: 'CODE_COOLDOWN', message: 'wait' }))
  await act(() => code.send('lin@example.com'))
  expect(code).toMatchObject({ secondsLeft: 60, error: 'wait', hint: null })
})

it('says nothing about a code for an address that has been changed since', async () => {
  let answer = (_: object) => {}
  sendCode.mockReturnValueOnce(new Promise(resolve => (answer = resolve)))
  await act(async () => void code.send('lni@example.com'))
  expect(code.isSending).toBe(true)
  await act(async () => code.reset())
  await act(async () => answer({ cooldownSeconds: 60 }))
  expect(code).toMatchObject({ isSending: false, secondsLeft: 0, hint: null })
})
