import type { AuthResult } from '../api/types'
import { createNetworkError, isApiError } from '../errors'
import { isLogoutDue, markLogoutDue } from '../flags/sessionMarks'
import type { AuthLockContext, WithAuthLock } from './authLock'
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
  const byCookie = session.refreshTransport === 'cookie'
  const change = (path: string, options: RequestOptions, limitMs = SIGN_IN_LIMIT_MS) =>
    withinTimeLimit(limitMs, signal =>
      requestBody(path, { ...options, method: 'POST', authCookieLockHeld: true, signal }),
    )
  const logout = (options: RequestOptions = {}) =>
    change(LOGOUT_PATH, { ...options, skipAuthRefresh: true }, LOGOUT_LIMIT_MS)

  /** An access token that has run out cannot end the session: a new one is fetched for it. */
  async function tellBackend(): Promise<void> {
    if (session.getAccessToken()) {
      try {
        await logout()
        return
      } catch (failure) {
        if (!isApiError(failure) || failure.status !== 401) throw failure
      }
    }
    const renewed = await askForRenewal(parts, LOGOUT_LIMIT_MS)
    if (renewed === 'unanswered') throw createNetworkError()
    if (renewed !== 'refused') await logout({ bearerToken: renewed.accessToken })
  }

  async function signOut(lock: AuthLockContext): Promise<void> {
    // Marked first: the page may be closed while the backend is being told.
    if (byCookie) markLogoutDue(true)
    try {
      await tellBackend()
      if (byCookie) markLogoutDue(false)
    } finally {
      lock.assertCurrent()
      await session.clear()
    }
  }

  if (byCookie) {
    const finish = () => {
      if (!isLogoutDue()) return
      // Whoever has signed in meanwhile has taken the mark away.
      withAuthLock(lock => (isLogoutDue() ? signOut(lock) : undefined)).catch(() => {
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
        await session.clear().catch(() => {
          // The new password holds all the same, and the backend has ended the session.
        })
        return answer as Answer
      }),

    logoutUnderLock: async () => {
      const userId = session.getUser()?.id
      // Until it is this tab's turn, another one may sign out, and somebody may sign in there.
      let hasLeft = false
      const stopWatching = session.subscribe(() => {
        hasLeft ||= session.getUser()?.id !== userId
      })
      try {
        await withAuthLock(lock => (hasLeft ? undefined : signOut(lock)), LOGOUT_LIMIT_MS)
      } catch (failure) {
        if (!hasLeft) {
          // Another tab keeps the lock for itself, or the device is full: this one signs out all the same.
          if (byCookie) markLogoutDue(true)
          logout().catch(() => {
            // The next start tries again.
          })
          await session.clear()
        }
        throw failure
      } finally {
        stopWatching()
      }
    },
  }
}
