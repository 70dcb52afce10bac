import type { AuthResult } from '../api/types'
import { API_ERROR_CODES, createApiError } from '../errors'
import { translate } from '../i18n/translate'
import type { SessionStore } from '../session/types'
import type { WithAuthLock } from './authLock'
import type { RequestBody, RequestOptions } from './requestCore'

const LOGOUT_PATH = 'app/v1/auth/logout'

/** The calls that begin or end the session, each as one step that no other tab can come between. */
export interface SessionCalls {
  signInUnderLock(path: string, options: RequestOptions): Promise<AuthResult>
  resetUnderLock<Answer>(path: string, options: RequestOptions): Promise<Answer>
  logoutUnderLock(): Promise<void>
}

export function createSessionCalls(
  session: SessionStore,
  withAuthLock: WithAuthLock,
  requestJson: RequestBody,
): SessionCalls {
  const change = (path: string, options: RequestOptions) =>
    requestJson(path, { ...options, method: 'POST', authCookieLockHeld: true })

  return {
    signInUnderLock: (path, options) =>
      withAuthLock(async lock => {
        const result = readAuthResult(await change(path, { ...options, auth: false }))
        lock.assertCurrent()
        try {
          await session.save(result)
        } catch (failure) {
          change(LOGOUT_PATH, { bearerToken: result.accessToken, skipAuthRefresh: true }).catch(() => {
            // The caller gets the failure that matters; an unused session ends by itself.
          })
          throw failure
        }
        return result
      }),

    resetUnderLock: <Answer>(path: string, options: RequestOptions) =>
      withAuthLock(async lock => {
        const answer = await change(path, { ...options, auth: false })
        lock.assertCurrent()
        await session.clear()
        return answer as Answer
      }),

    logoutUnderLock: () =>
      withAuthLock(async lock => {
        try {
          await change(LOGOUT_PATH, { skipAuthRefresh: true })
        } finally {
          lock.assertCurrent()
          await session.clear()
        }
      }),
  }
}

/** A session without a token or a user would leave the page half signed in. */
export function readAuthResult(answer: unknown): AuthResult {
  const result = answer as Partial<AuthResult> | null | undefined
  if (typeof result?.accessToken === 'string' && result.accessToken !== '' && result.user?.id) {
    return result as AuthResult
  }
  throw createApiError({ code: API_ERROR_CODES.UNKNOWN, message: translate('请求失败') })
}
