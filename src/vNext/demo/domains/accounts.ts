import type { QichuanApi } from '../../core/api/QichuanApi'
import type { AuthResult, User } from '../../core/api/types'
import { demoAuthResult, demoUser } from '../../core/demo/session'
import { APP_BUILD } from '../../core/diagnostics/log'
import { BUILD_SETTINGS } from '../../core/settings'
import type { DemoContext } from '../engine/context'
import { refusal } from '../engine/errors'
import { demoInviteCode, demoRechargeCode } from '../state/seeds/people'

const EMAIL_CODE = '908172'
const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/
const MIN_PASSWORD = 10
const MAX_DISPLAY_NAME = 24
/** What a new account is told it got while the campaign gives nothing. */
const DEFAULT_SIGNUP_BONUS = 3_000_000

function checkEmailCode(code: string) {
  if (code !== EMAIL_CODE) {
    throw refusal(400, 'EMAIL_CODE_INVALID', `验证码不正确（演示环境万能码 ${EMAIL_CODE}）`)
  }
}

function checkCurrentPassword(password: string) {
  if (!password) throw refusal(400, 'WRONG_PASSWORD', '当前密码不正确')
}

function checkNewPassword(password: string) {
  if (password.length < MIN_PASSWORD) {
    throw refusal(400, 'INVALID_PASSWORD', `新密码至少 ${MIN_PASSWORD} 位`)
  }
}

/** Sign-up, sign-in, devices and profile. No password is kept or compared. */
export function createAccountsDomain(context: DemoContext) {
  const { state, session, read, write, writeOnce, runSerializedAuth } = context

  /** Whoever signs in is the demo's user again, in the role that this world was opened in. */
  const demoUserAs = (changes: Partial<User>): User => ({ ...demoUser, role: state.me.role, ...changes })

  /** Sign-in calls answer only once the session store holds their result. */
  const signIn = (call: () => Promise<AuthResult>) =>
    runSerializedAuth(async () => {
      const result = await call()
      await session?.save(result)
      return result
    })

  function dropOtherSessions(): number {
    const kept = state.sessions.filter(({ current }) => current)
    const dropped = state.sessions.length - kept.length
    state.sessions = kept
    return dropped
  }

  return {
    auth: {
      register: (input, key) =>
        signIn(() =>
          writeOnce('auth.register', key, input, () => {
            if (input.inviteCode.trim().toUpperCase() !== demoInviteCode) {
              throw refusal(409, 'INVALID_INVITE', '邀请码无效或已被使用')
            }
            if (input.emailCode !== undefined) checkEmailCode(input.emailCode)
            state.me = demoUserAs({ email: input.email, displayName: input.displayName || '新用户' })
            return {
              ...demoAuthResult,
              user: state.me,
              signupBonusMicrounits: state.referralConfig.inviteeBonusMicrounits || DEFAULT_SIGNUP_BONUS,
            }
          }),
        ),

      login: input =>
        signIn(() =>
          write(() => {
            state.me = demoUserAs({ email: input.email })
            const deviceName = input.deviceName || demoAuthResult.session.deviceName
            return { ...demoAuthResult, user: state.me, session: { ...demoAuthResult.session, deviceName } }
          }),
        ),

      refresh: () => signIn(() => write(() => ({ ...demoAuthResult, user: state.me }))),

      logout: () =>
        runSerializedAuth(async () => {
          try {
            await write(() => {})
          } finally {
            await session?.clear()
          }
        }),

      me: () => read(() => state.me),
      sessions: () => read(() => state.sessions),

      revokeSession: sessionId =>
        write(() => {
          state.sessions = state.sessions.filter(({ id }) => id !== sessionId)
        }),

      registerPolicy: () => read(() => ({ emailVerificationRequired: false, mailConfigured: true })),

      sendCode: input =>
        write(() => {
          if (!EMAIL.test(input.email)) throw refusal(400, 'INVALID_ACCOUNT', '请输入有效的邮箱地址')
          return { sent: true, cooldownSeconds: 60, expiresInSeconds: 600 }
        }),

      updateMe: input =>
        write(() => {
          const displayName = input.displayName.trim()
          if (displayName.length < 1 || displayName.length > MAX_DISPLAY_NAME) {
            throw refusal(400, 'INVALID_DISPLAY_NAME', `昵称需为 1–${MAX_DISPLAY_NAME} 个字符`)
          }
          state.me = { ...state.me, displayName }
          return state.me
        }),

      changePassword: (input, key) =>
        writeOnce('auth.change-password', key, input, () => {
          checkCurrentPassword(input.currentPassword)
          checkNewPassword(input.newPassword)
          state.me = { ...state.me, mustChangePassword: false }
          return { ...state.me, revokedSessions: dropOtherSessions() }
        }),

      resetPassword: (input, key) =>
        runSerializedAuth(async () => {
          const result = await writeOnce('auth.reset-password', key, input, () => {
            checkEmailCode(input.code)
            checkNewPassword(input.newPassword)
            dropOtherSessions()
            return { ok: true, revokedSessions: 1 }
          })
          await session?.clear()
          return result
        }),

      changeEmail: (input, key) =>
        writeOnce('auth.change-email', key, input, () => {
          checkCurrentPassword(input.currentPassword)
          checkEmailCode(input.code)
          state.me = { ...state.me, email: input.newEmail }
          // The user is told that the other devices were signed out.
          dropOtherSessions()
          return state.me
        }),
    },

    meta: {
      appMeta: () => {
        const published = {
          latestAndroidVersion: '1.1.0',
          downloadUrl:
            BUILD_SETTINGS.publicHost && `${BUILD_SETTINGS.publicHost}/downloads/qichuan-latest.apk`,
          inviteCode: demoRechargeCode,
        }
        return read(() => published, {
          emptyValue: { ...published, latestAndroidVersion: APP_BUILD.name },
        })
      },
    },
  } satisfies Pick<QichuanApi, 'auth' | 'meta'>
}
