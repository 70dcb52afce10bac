import { API_ERROR_CODES, type ApiError, createApiError, isRetryableStatus } from '../errors'
import { markSessionExpired } from '../flags/sessionMarks'
import { translate } from '../i18n/translate'
import type { SessionStore } from '../session/types'
import type { AuthLockContext, WithAuthLock } from './authLock'
import type { BuildApiUrl, FetchFn, Recover401 } from './requestCore'
import { readAuthResult } from './sessionCalls'

/**
 * "ok": the store holds a usable session, renewed here or by someone else; "transient": the renewal may
 * work later; "rejected": the backend refuses it, and the session is over.
 */
export type RefreshOutcome = 'ok' | 'transient' | 'rejected'

interface RefreshParts {
  session: SessionStore
  fetchFn: FetchFn
  buildApiUrl: BuildApiUrl
  withAuthLock: WithAuthLock
}

/** Renews the session once for everyone who asks while the renewal runs. */
export function createRefresh(parts: RefreshParts): () => Promise<RefreshOutcome> {
  const { session, withAuthLock } = parts
  let running: Promise<RefreshOutcome> | null = null

  const refresh = async (): Promise<RefreshOutcome> => {
    const startEpoch = session.getAuthEpoch()
    try {
      return await withAuthLock(async lock => {
        const outcome = await renew(parts, startEpoch, lock)
        if (outcome === 'rejected') await expireSession(session, lock)
        return outcome
      })
    } catch {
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
  { session, fetchFn, buildApiUrl }: RefreshParts,
  startEpoch: number,
  lock: AuthLockContext,
): Promise<RefreshOutcome> {
  const isSignedIn = () => Boolean(session.getAccessToken())
  // Another tab renewed the session, or signed in, while this one waited for the lock.
  if (session.getAuthEpoch() !== startEpoch && isSignedIn()) return 'ok'

  const byCookie = session.refreshTransport === 'cookie'
  const refreshToken = session.getRefreshToken()
  if (!byCookie && !refreshToken) return 'rejected'

  const sendEpoch = session.getAuthEpoch()
  try {
    // Past the request core: its 401 handling would start another refresh.
    const response = await fetchFn(buildApiUrl('app/v1/auth/refresh'), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...(byCookie && { 'X-Qichuan-Session': 'cookie' }) },
      body: JSON.stringify(refreshToken ? { refreshToken } : {}),
      ...(byCookie && { credentials: 'include' }),
    })
    if (isRetryableStatus(response.status)) return 'transient'
    const result = response.ok ? readAuthResult(await response.json()) : null
    if (session.getAuthEpoch() !== sendEpoch) return isSignedIn() ? 'ok' : 'rejected'
    if (!result) return 'rejected'
    lock.assertCurrent()
    await session.save(result)
    return 'ok'
  } catch {
    // No answer, an unreadable one, or one that could not be kept.
    return 'transient'
  }
}

async function expireSession(session: SessionStore, lock: AuthLockContext): Promise<void> {
  lock.assertCurrent()
  markSessionExpired()
  await session.clear()
}

/** What a 401 answer leads to: the call is sent again, or its caller gets the error that this throws. */
export function createRecover401(
  session: SessionStore,
  withAuthLock: WithAuthLock,
  refreshSession: () => Promise<RefreshOutcome>,
): Recover401 {
  return async (options, pass, sent) => {
    if (!pass.isResend && !options.skipAuthRefresh) {
      const outcome = await refreshSession()
      if (outcome !== 'ok') throw refreshFailure(outcome)
      return { ...pass, isResend: true }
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
    const hasExpired = await withAuthLock(async lock => {
      const isUnchanged =
        session.getAuthEpoch() === sent.epoch && session.getAccessToken() === sent.accessToken
      if (isUnchanged) await expireSession(session, lock)
      return isUnchanged
    })
    if (hasExpired) throw refreshFailure('rejected')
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
  return createApiError({
    code: API_ERROR_CODES.NETWORK,
    message: translate('网络连接失败，若正在使用代理或加速器，可尝试切换节点或将本站设为直连后重试'),
    retryable: true,
  })
}

const unauthorized = () =>
  createApiError({
    code: API_ERROR_CODES.UNAUTHORIZED,
    message: translate('登录状态无效，请重新登录'),
    status: 401,
  })
