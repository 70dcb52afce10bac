import type { AuthResult } from '../api/types'
import { createNetworkError, isApiError } from '../errors'
import { isLogoutDue, markLogoutDue } from '../flags/sessionMarks'
import type { WithAuthLock } from './authLock'
import { askForRenewal, type RenewalParts, readAuthResult } from './renewal'
import { withinTimeLimit } from './timeLimit'
import type { RequestBody, RequestOptions } from './types'

const LOGOUT_PATH = 'app/v1/auth/logout'
const SIGN_IN_LIMIT_MS = 30_000
/** The page signs out when the time is up, whatever the backend has heard. */
const LOGOUT_LIMIT_MS = 8000

/** The calls that begin or end the session, each as one step that no other tab can come between. */
export interface SessionCalls {
  signInUnderLock(path: string, options: RequestOptions): Promise<AuthResult>
  resetUnderLock<Answer>(path: string, options: RequestOptions): Promise<Answer>
  logoutUnderLock(): Promise<void>
}

interface SessionCallParts extends RenewalParts {
  readonly withAuthLock: WithAuthLock
  readonly requestBody: RequestBody
}

export function createSessionCalls(parts: SessionCallParts): SessionCalls {
  const { session, withAuthLock, requestBody } = parts
  const change = (path: string, options: RequestOptions, limitMs = SIGN_IN_LIMIT_MS) =>
    withinTimeLimit(limitMs, signal =>
      requestBody(path, { ...options, method: 'POST', authCookieLockHeld: true, signal }),
    )
  const logout = (options: RequestOptions = {}) =>
    change(LOGOUT_PATH, { ...options, skipAuthRefresh: true }, LOGOUT_LIMIT_MS)

  /** An access token that has run out cannot end the session: a new one is fetched for it. */
  async function endSession(): Promise<void> {
    if (session.getAccessToken()) {
      try {
        await logout()
        return
      } catch (failure) {
        if (!isApiError(failure) || failure.status !== 401) throw failure
      }
    }
    const renewed = await askForRenewal(parts)
    if (renewed === 'unanswered') throw createNetworkError()
    if (renewed !== 'refused') await logout({ bearerToken: renewed.accessToken })
  }

  async function finishLogout(): Promise<void> {
    if (!isLogoutDue()) return
    await withAuthLock(async () => {
      // Whoever has signed in since has replaced the cookie.
      if (!isLogoutDue() || session.canRestore()) return
      await endSession()
      markLogoutDue(false)
    })
  }

  if (session.refreshTransport === 'cookie') {
    const finish = () => {
      finishLogout().catch(() => {
        // Still no connection: the next start tries again.
      })
    }
    finish()
    globalThis.addEventListener?.('online', finish)
  }

  return {
    signInUnderLock: (path, options) =>
      withAuthLock(async lock => {
        const result = readAuthResult(await change(path, { ...options, auth: false }))
        lock.assertCurrent()
        markLogoutDue(false)
        try {
          await session.save(result)
        } catch (failure) {
          logout({ bearerToken: result.accessToken }).catch(() => {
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

    logoutUnderLock: async () => {
      const byCookie = session.refreshTransport === 'cookie'
      try {
        await withAuthLock(async lock => {
          // Marked first: the page may be closed while the backend is being told.
          if (byCookie) markLogoutDue(true)
          try {
            await endSession()
            if (byCookie) markLogoutDue(false)
          } finally {
            lock.assertCurrent()
            await session.clear()
          }
        }, LOGOUT_LIMIT_MS)
      } catch (failure) {
        // Another tab may keep the lock for itself; this device signs out all the same.
        if (session.getUser()) {
          if (byCookie) markLogoutDue(true)
          await session.clear()
        }
        throw failure
      }
    },
  }
}
