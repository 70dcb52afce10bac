import { API_ERROR_CODES, type ApiError, createApiError, createNetworkError, isApiError } from '../errors'
import { markSessionExpired } from '../flags/sessionMarks'
import { translate } from '../i18n/translate'
import type { SessionStore } from '../session/types'
import { type AuthLockContext, newsArrived, newsSince, type WithAuthLock } from './authLock'
import { askForRenewal, type RenewalParts } from './renewal'
import type { Recover401 } from './types'

/**
 * "ok": the store holds a usable session, renewed here or by someone else; "transient": the renewal may
 * work later; "rejected": the session is over, by the backend's word or the user's.
 */
export type RefreshOutcome = 'ok' | 'transient' | 'rejected'

/** A phone may sleep while a call is under way. After this time the token that it was sent with may have run out. */
const TOKEN_LIFE_MS = 60_000

interface RefreshParts extends RenewalParts {
  withAuthLock: WithAuthLock
}

/** Renews the session once for everyone who asks while the renewal runs. */
export function createRefresh(parts: RefreshParts): () => Promise<RefreshOutcome> {
  const { session, withAuthLock } = parts
  let running: Promise<RefreshOutcome> | null = null

  const refresh = async (): Promise<RefreshOutcome> => {
    const startEpoch = session.getAuthEpoch()
    try {
      return await withAuthLock(lock => renew(parts, startEpoch, lock))
    } catch (failure) {
      if (isApiError(failure) && failure.code === API_ERROR_CODES.STORAGE_BLOCKED) throw failure
      // The lock was busy or lost, or the store refused the change: nobody has refused the session.
      return 'transient'
    }
  }

  return () => {
    running ??= refresh().finally(() => {
      running = null
    })
    return running
  }
}

async function renew(
  parts: RefreshParts,
  startEpoch: number,
  lock: AuthLockContext,
): Promise<RefreshOutcome> {
  const { session } = parts
  const outcomeOfOthers = () => (session.getAccessToken() ? 'ok' : 'rejected')
  // While this tab waited for the lock another one renewed the session, signed in, or signed out.
  if (session.getAuthEpoch() !== startEpoch) return outcomeOfOthers()

  const byCookie = session.refreshTransport === 'cookie'
  if (byCookie && !session.canRestore()) {
    // The cookie may outlive a sign-out that the backend never heard of: no late request may use it.
    if (session.getUser()) await session.clear()
    return 'rejected'
  }
  const askedAt = Date.now()
  const hasCredential = byCookie || Boolean(session.getRefreshToken())
  let answer = hasCredential ? await askForRenewal(parts) : 'refused'
  if (answer === 'refused' && byCookie) {
    // Another tab may have replaced the cookie at the same moment: only a second refusal counts.
    await newsArrived()
    if (session.getAuthEpoch() === startEpoch) answer = await askForRenewal(parts)
  }
  if (answer === 'unanswered') return 'transient'
  // A sign-out does not wait for this tab for long.
  await newsSince(askedAt)
  if (session.getAuthEpoch() !== startEpoch) return outcomeOfOthers()
  if (answer === 'refused') {
    await expireSession(session, lock)
    return 'rejected'
  }
  lock.assertCurrent()
  await session.save(answer)
  return 'ok'
}

async function expireSession(session: SessionStore, lock: AuthLockContext): Promise<void> {
  lock.assertCurrent()
  markSessionExpired()
  await session.clear()
}

/** What a 401 answer leads to: the call is sent again, or its caller gets the error that this throws. */
export function createRecover401(
  parts: RefreshParts,
  refreshSession: () => Promise<RefreshOutcome>,
): Recover401 {
  const { session, withAuthLock } = parts
  return async (options, pass, sent) => {
    await newsSince(sent.at)
    const mayHaveRunOut = !pass.isResend || Date.now() - sent.at > TOKEN_LIFE_MS
    if (mayHaveRunOut && !options.skipAuthRefresh) {
      const askedAt = Date.now()
      const outcome = await refreshSession()
      if (outcome !== 'ok') throw refreshFailure(outcome)
      // Who slept meanwhile may hold a token that has run out again.
      return { ...pass, isResend: Date.now() - askedAt <= TOKEN_LIFE_MS }
    }
    if (options.authCookieLockHeld && options.skipAuthRefresh) throw unauthorized()

    const afterSessionChange = () => {
      if (pass.sessionChanges >= 1) throw unauthorized()
      return { isResend: true, sessionChanges: pass.sessionChanges + 1 }
    }
    const accessToken = session.getAccessToken()
    if (accessToken && (session.getRevision() !== sent.revision || accessToken !== sent.accessToken)) {
      return afterSessionChange()
    }
    const outcome = await withAuthLock(async lock => {
      const isUnchanged =
        session.getAuthEpoch() === sent.epoch && session.getAccessToken() === sent.accessToken
      if (!isUnchanged) return 'ok'
      // The news that another tab has renewed the session may be late. The cookie tells whether it still lives.
      if (session.refreshTransport === 'cookie' && pass.sessionChanges === 0) {
        return renew(parts, sent.epoch, lock)
      }
      await expireSession(session, lock)
      return 'rejected'
    })
    if (outcome !== 'ok') throw refreshFailure(outcome)
    return afterSessionChange()
  }
}

export function refreshFailure(outcome: Exclude<RefreshOutcome, 'ok'>): ApiError {
  if (outcome === 'rejected') {
    return createApiError({
      code: API_ERROR_CODES.SESSION_EXPIRED,
      message: translate('登录已过期，请重新登录'),
      status: 401,
    })
  }
  return createNetworkError()
}

const unauthorized = (): ApiError =>
  createApiError({
    code: API_ERROR_CODES.UNAUTHORIZED,
    message: translate('登录状态无效，请重新登录'),
    status: 401,
  })
