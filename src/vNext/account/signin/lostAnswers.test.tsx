// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { createApiError, createNetworkError } from '../../core/errors'
import { signIn } from '../../core/session/testing'
import { openTestPart, sessionOf } from '../../testing/openTestPart'
import { LoginPage } from './LoginPage'
import { RegisterPage } from './RegisterPage'
import { ResetPasswordPage } from './ResetPasswordPage'

const asGuest = { session: sessionOf(null) }

it('a reset whose answer was lost is the same one when it is sent again', async () => {
  const resetPassword = vi
    .fn<QichuanApi['auth']['resetPassword']>()
    .mockRejectedValueOnce(createNetworkError())
  const page = await openTestPart(<ResetPasswordPage />, { auth: { resetPassword } }, asGuest)
  await page.type('邮箱', 'Lin@Example.com')
  await page.type('邮箱验证码', '407318')
  await page.type('新密码', 'new-password')
  await page.type('确认新密码', 'new-password')
  await page.click('重置密码')
  expect(page.text()).toContain('再试一次也只会生效一次')
  await page.click('重试')
  expect(page.text()).toContain('密码已重置')
  const [first, second] = resetPassword.mock.calls
  expect(first?.[0].email).toBe('lin@example.com')
  expect(second).toEqual(first)
})

it('an invitation used by a registration whose answer was lost is not called wrong', async () => {
  const register = vi
    .fn<QichuanApi['auth']['register']>()
    .mockRejectedValueOnce(createNetworkError())
    .mockRejectedValue(createApiError({ code: 'INVALID_INVITE', message: '邀请码无效', status: 400 }))
  const registerPolicy = async () => ({ emailVerificationRequired: false, mailConfigured: false })
  const page = await openTestPart(<RegisterPage />, { auth: { register, registerPolicy } }, asGuest)
  await page.type('邀请码', 'QC-1')
  await page.type('账号', 'azhou')
  await page.type('密码', 'a-long-password')
  await page.type('确认密码', 'a-long-password')
  await page.click('[type=checkbox]')
  await page.click('注册并登录')
  expect(page.text()).toContain('再试一次也只会生效一次')
  await page.type('昵称（可选）', '阿舟')
  await page.click('注册并登录')
  expect(page.text()).toContain('请先直接登录试试')
  expect(document.activeElement).toBe(page.find('邀请码'))
})

it('whoever fetches the code from the mail finds what was typed, though the page was loaded anew', async () => {
  const registerPolicy = async () => ({ emailVerificationRequired: true, mailConfigured: true })
  const sendCode = async () => ({ sent: true, cooldownSeconds: 60, expiresInSeconds: 600 })
  const login = async () => signIn('lin')
  const page = await openTestPart(<RegisterPage />, { auth: { registerPolicy, sendCode, login } }, asGuest)
  await page.type('邀请码', 'QC-1')
  await page.type('邮箱', 'lin@example.com')
  await page.click('获取验证码')
  await page.show(null)
  await page.show(<RegisterPage />)
  const typed = () => ['邀请码', '邮箱'].map(label => (page.find(label) as HTMLInputElement).value)
  expect(typed()).toEqual(['QC-1', 'lin@example.com'])

  // Whoever signs in after all may leave the device to somebody else.
  await page.show(<LoginPage />)
  await page.type('账号', 'lin@example.com')
  await page.type('密码', 'a-long-password')
  await page.click('登录')
  await page.show(<RegisterPage />)
  expect(typed()).toEqual(['', ''])
})
