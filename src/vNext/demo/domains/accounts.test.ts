import { expect, test } from 'vitest'
import type { MockScenarioId } from '../../core/demo/scenarios'
import { demoAuthResult } from '../../core/demo/session'
import { createMemorySessionStore } from '../../core/session/memory'
import { createStillClock } from '../engine/clock'
import { networkError } from '../engine/errors'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'

function open(scenario: MockScenarioId = 'normal') {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  const session = createMemorySessionStore(demoAuthResult)
  return { state, session, api: createMockQichuanApi({ getScenario: () => scenario, session, clock, state }) }
}

const REGISTER = { inviteCode: ' qc-guests-4817 ', email: 'new@example.com', password: 'x' }
const WRONG_CODE = ['EMAIL_CODE_INVALID', 400, '验证码不正确（演示环境万能码 908172）'] as const
const SHORT_PASSWORD = ['INVALID_PASSWORD', 400, '新密码至少 10 位'] as const
const NO_PASSWORD = ['WRONG_PASSWORD', 400, '当前密码不正确'] as const

type Api = ReturnType<typeof open>['api']

// Where an input breaks two rules, the first check speaks.
test.each<[string, (api: Api) => Promise<unknown>, readonly [code: string, status: number, message: string]]>(
  [
    [
      'a wrong invitation',
      api => api.auth.register({ ...REGISTER, inviteCode: 'QC-PLUM-8391', emailCode: '1' }, 'k'),
      ['INVALID_INVITE', 409, '邀请码无效或已被使用'],
    ],
    ['a wrong code at sign-up', api => api.auth.register({ ...REGISTER, emailCode: '1' }, 'k'), WRONG_CODE],
    [
      'an address without a dot',
      api => api.auth.sendCode({ email: 'a@b', purpose: 'register' }),
      ['INVALID_ACCOUNT', 400, '请输入有效的邮箱地址'],
    ],
    [
      'a name of blanks',
      api => api.auth.updateMe({ displayName: '   ' }),
      ['INVALID_DISPLAY_NAME', 400, '昵称需为 1–24 个字符'],
    ],
    [
      'no current password',
      api => api.auth.changePassword({ currentPassword: '', newPassword: '' }, 'k'),
      NO_PASSWORD,
    ],
    [
      'a short new password',
      api => api.auth.changePassword({ currentPassword: 'x', newPassword: '123456789' }, 'k'),
      SHORT_PASSWORD,
    ],
    [
      'a wrong code at a reset',
      api => api.auth.resetPassword({ email: 'a@b.c', code: '1', newPassword: '' }, 'k'),
      WRONG_CODE,
    ],
    [
      'a short password at a reset',
      api => api.auth.resetPassword({ email: 'a@b.c', code: '908172', newPassword: '' }, 'k'),
      SHORT_PASSWORD,
    ],
    [
      'a new address without the password',
      api => api.auth.changeEmail({ newEmail: 'a@b.c', code: '1', currentPassword: '' }, 'k'),
      NO_PASSWORD,
    ],
    [
      'a new address with a wrong code',
      api => api.auth.changeEmail({ newEmail: 'a@b.c', code: '1', currentPassword: 'x' }, 'k'),
      WRONG_CODE,
    ],
  ],
)('refuses %s and changes nothing', async (_name, call, [code, status, message]) => {
  const { api, state, session } = open()
  const before = structuredClone([state.me, state.sessions])
  await expect(call(api)).rejects.toEqual({ code, status, message, retryable: false })
  expect([state.me, state.sessions]).toEqual(before)
  expect(session.getUser()).toEqual(demoAuthResult.user)
})

test('a sign-up signs in under its own name and tells the bonus of the campaign', async () => {
  const { api, state, session } = open()
  const result = await api.auth.register({ ...REGISTER, displayName: '小栖' }, 'k')
  expect(result).toMatchObject({
    user: { email: 'new@example.com', displayName: '小栖' },
    signupBonusMicrounits: state.referralConfig.inviteeBonusMicrounits,
  })
  expect(session.getUser()).toEqual(result.user)

  state.referralConfig = { ...state.referralConfig, inviteeBonusMicrounits: 0 }
  expect(await api.auth.register(REGISTER, 'k2')).toMatchObject({
    user: { displayName: '新用户' },
    signupBonusMicrounits: 3_000_000,
  })

  const signedIn = await api.auth.login({ email: 'someone', password: '', deviceName: '平板' })
  expect(signedIn).toMatchObject({
    user: { email: 'someone', displayName: '内测用户 07' },
    session: { deviceName: '平板' },
  })
})

test('sign-in calls run one after the other, past a failure, and the last one holds', async () => {
  const { api, session } = open()
  const order: string[] = []
  const note = (name: string) => () => order.push(`${name}: ${session.getUser()?.email ?? 'nobody'}`)
  await Promise.all([
    api.auth.register({ ...REGISTER, inviteCode: '' }, 'k').catch(note('refused')),
    api.auth.login({ email: 'first', password: 'x' }).then(note('first')),
    api.auth.logout().then(note('out')),
    api.auth.login({ email: 'second', password: 'x' }).then(note('second')),
  ])
  expect(order).toEqual([
    `refused: ${demoAuthResult.user.email}`,
    'first: first',
    'out: nobody',
    'second: second',
  ])
})

test('signing out leaves the session even when the request fails', async () => {
  const { api, session } = open('error')
  await expect(api.auth.logout()).rejects.toEqual(networkError())
  expect(session.getUser()).toBeNull()
})

test('a new password or address signs the other devices out', async () => {
  const { api, state } = open()
  const sessions = state.sessions
  const password = { currentPassword: 'x', newPassword: '1234567890' }
  expect(await api.auth.changePassword(password, 'k')).toMatchObject({
    mustChangePassword: false,
    revokedSessions: 1,
  })
  expect((await api.auth.sessions()).map(({ current }) => current)).toEqual([true])

  state.sessions = sessions
  const address = { newEmail: 'next@example.com', code: '908172', currentPassword: 'x' }
  expect(await api.auth.changeEmail(address, 'k')).toMatchObject({ email: 'next@example.com' })
  expect(await api.auth.sessions()).toHaveLength(1)
})

test('a reset signs out here too', async () => {
  const { api, session } = open()
  const reset = { email: 'a@b.c', code: '908172', newPassword: '1234567890' }
  expect(await api.auth.resetPassword(reset, 'k')).toEqual({ ok: true, revokedSessions: 1 })
  expect(session.getUser()).toBeNull()
})
