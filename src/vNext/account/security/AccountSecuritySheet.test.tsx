// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { DeviceSession, User } from '../../core/api/types'
import { demoAuthResult, demoUser } from '../../core/demo/session'
import { createApiError } from '../../core/errors'
import { loadRememberedAccount, rememberAccount } from '../../core/session/account'
import { createMemorySessionStore } from '../../core/session/memory'
import { laterAnswer, openTestPart } from '../../testing/openTestPart'
import { AccountSecuritySheet } from './AccountSecuritySheet'

const device = (id: string, current = false): DeviceSession => ({
  ...demoAuthResult.session,
  id,
  deviceName: `device ${id}`,
  current,
})

const refusal = (code: string) => createApiError({ code, message: `refused: ${code}` })

/** Over a backend with two further devices, as somebody who signed in with a user name. */
async function openSheet(auth: Partial<QichuanApi['auth']> = {}) {
  let devices = [device('here', true), device('a'), device('b')]
  const sessions = vi.fn(async () => devices)
  const session = createMemorySessionStore({ ...demoAuthResult, user: { ...demoUser, email: 'azhou' } })
  const page = await openTestPart(
    <AccountSecuritySheet open onClose={() => {}} />,
    { auth: { sessions, ...auth } },
    { session },
  )
  await page.until('device b')
  const leave = (...ids: string[]) => {
    devices = devices.filter(({ id }) => !ids.includes(id))
  }
  return { ...page, leave }
}

type Page = Awaited<ReturnType<typeof openSheet>>

async function writePasswords({ type, click }: Page, current: string, next: string, repeated = next) {
  await type('当前密码', current)
  await type('新密码（至少 10 位）', next)
  await type('确认新密码', repeated)
  await click('确认修改')
}

const openPasswords = (page: Page) => page.click('修改密码改密后其他设备需要重新登录')

it('checks a new password before it sends it', async () => {
  const changePassword = vi.fn()
  const page = await openSheet({ changePassword })
  await openPasswords(page)
  const cases = [
    ['', 'short', 'short', '请输入当前密码'],
    ['old-password', '123456789', 'x', '新密码至少 10 位'],
    ['old-password', 'old-password', 'x', '新密码不能与当前密码相同'],
    ['old-password', '1234567890', '1234567891', '两次输入的新密码不一致'],
  ] as const
  for (const [current, next, repeated, fault] of cases) {
    await writePasswords(page, current, next, repeated)
    expect(page.find('[role=alert]').textContent).toBe(fault)
  }
  await page.type('当前密码', 'x')
  expect(page.has('[role=alert]')).toBe(false)
  expect(changePassword).not.toHaveBeenCalled()
})

it('changes the password once, stays signed in and shows that the other devices are gone', async () => {
  const answers = [refusal('NETWORK_ERROR'), refusal('WRONG_PASSWORD')]
  const keys: string[] = []
  const page: Page = await openSheet({
    changePassword: async (_, key) => {
      keys.push(key)
      const failure = answers.shift()
      if (failure) throw failure
      page.leave('a', 'b')
      // The access token had expired: the request renewed it on its way.
      await page.session.save({ ...demoAuthResult, user: { ...demoUser, email: 'azhou' } })
      return { ...demoUser, email: 'azhou', displayName: 'changed', revokedSessions: 2 }
    },
  })
  await openPasswords(page)
  await writePasswords(page, 'wrong-password', 'new-password')
  expect(page.toasts()).toEqual([expect.stringContaining('再试一次也只会生效一次')])
  await page.click('确认修改')
  expect(page.find('[role=alert]').textContent).toContain('刚才那次修改可能已经生效')
  await writePasswords(page, 'old-password', 'new-password')

  await page.until('密码已修改，已下线其他 2 台设备')
  expect(keys[1]).toBe(keys[0])
  expect(keys[2]).not.toBe(keys[0])
  expect(page.session.getUser()).toEqual({ ...demoUser, email: 'azhou', displayName: 'changed' })
  await page.until(() => !document.body.textContent.includes('device b'))
  expect(page.has('当前密码')).toBe(false)
})

it('stays open while a change is on its way, also when another one has come through', async () => {
  const answer = laterAnswer<User & { revokedSessions: number }>()
  const page = await openSheet({
    changePassword: () => answer.promise,
    changeEmail: () => new Promise(() => {}),
  })
  await page.click('换绑邮箱验证码发到新邮箱，换绑后用新邮箱登录')
  await page.type('新邮箱', 'new@example.com')
  await page.type('邮箱验证码', '407318')
  await page.type('当前密码', 'old-password')
  await page.click('确认换绑')
  await openPasswords(page)
  await writePasswords(page, 'old-password', 'new-password')
  await page.press('Escape')
  expect(page.has('放弃未保存的修改？')).toBe(false)
  await page.perform(() => answer.resolve({ ...demoUser, revokedSessions: 0 }))
  expect(page.toasts()).toEqual(['密码已修改'])
  expect(page.find('关闭')).toHaveProperty('disabled', true)
})

it('keeps an answer to itself when somebody else has signed in meanwhile', async () => {
  const other = { ...demoUser, id: 'other' }
  const page: Page = await openSheet({
    changePassword: async () => {
      await page.session.save({ ...demoAuthResult, user: other })
      return { ...demoUser, revokedSessions: 0 }
    },
  })
  await openPasswords(page)
  await writePasswords(page, 'old-password', 'new-password')
  expect(page.session.getUser()).toEqual(other)
  expect(page.toasts()).toEqual([])
})

it('moves the account to a new address, which the sign-in page then remembers', async () => {
  rememberAccount('azhou')
  const changeEmail = vi.fn(async () => ({ ...demoUser, email: 'new@example.com' }))
  changeEmail.mockRejectedValueOnce(refusal('EMAIL_CODE_INVALID'))
  const sendCode = vi.fn(async () => ({ sent: true, cooldownSeconds: 60, expiresInSeconds: 90 }))
  const page = await openSheet({ changeEmail, sendCode })
  await page.click('当前账号未绑定邮箱，忘记密码将无法自助找回，建议尽快绑定')

  await page.type('新邮箱', 'new@example')
  await page.click('获取验证码')
  expect(page.find('[role=alert]').textContent).toBe('请输入有效的新邮箱地址')
  // The code for a mistyped address holds up no other.
  for (const address of ['mew@example.com', ' New@Example.com ']) {
    await page.type('新邮箱', address)
    await page.click('获取验证码')
  }
  expect(sendCode).toHaveBeenLastCalledWith({ email: 'new@example.com', purpose: 'rebind' })
  expect(document.body.textContent).toContain('2 分钟内有效')
  expect(page.has('60s 后重发')).toBe(true)

  await page.type('邮箱验证码', '40 73-18x99')
  await page.type('当前密码', 'old-password')
  await page.click('确认换绑')
  expect(page.find('[role=alert]').textContent).toBe('refused: EMAIL_CODE_INVALID')
  await page.click('确认换绑')
  await page.until('邮箱已换绑')
  expect(changeEmail).toHaveBeenLastCalledWith(
    { newEmail: 'new@example.com', code: '407318', currentPassword: 'old-password' },
    expect.any(String),
  )
  expect(page.session.getUser()?.email).toBe('new@example.com')
  expect(loadRememberedAccount()).toEqual({ account: 'new@example.com' })
  expect(document.body.textContent).not.toContain('当前账号未绑定邮箱')
})

it('signs a device out at the second press, one at a time', async () => {
  const revokeSession = vi.fn(async () => {})
  revokeSession.mockRejectedValueOnce(refusal('SERVER_ERROR'))
  const page = await openSheet({ revokeSession })
  const buttons = () => [...document.querySelectorAll('.qc-devices button')].map(button => button.textContent)
  expect(buttons()).toEqual(['下线', '下线'])
  await page.click('下线')
  await page.click('下线')
  expect(buttons()).toEqual(['下线', '确认下线'])
  const restOfDoubleClick = new MouseEvent('click', { bubbles: true, detail: 2 })
  await page.perform(() => page.find('确认下线').dispatchEvent(restOfDoubleClick))
  expect(revokeSession).not.toHaveBeenCalled()

  await page.click('确认下线')
  expect(page.toasts()).toEqual(['refused: SERVER_ERROR'])
  expect(buttons()).toEqual(['下线', '确认下线'])
  page.leave('b')
  await page.click('确认下线')
  await page.until('已下线该设备')
  expect(revokeSession).toHaveBeenLastCalledWith('b')
  expect(buttons()).toEqual(['下线'])

  // Signed out elsewhere, or by an attempt whose answer was lost.
  revokeSession.mockRejectedValueOnce(createApiError({ code: 'NOT_FOUND', message: 'gone', status: 404 }))
  page.leave('a')
  await page.click('下线')
  await page.click('确认下线')
  expect(buttons()).toEqual([])
})
