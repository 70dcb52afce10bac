import type { AuthResult } from '../api/types'
import { API_ERROR_CODES, createApiError, isRetryableStatus } from '../errors'
import { translate } from '../i18n/translate'
import { recordOf } from '../isRecord'
import type { SessionStore } from '../session/types'
import { deviceStorage } from '../storage/safe'
import { withinTimeLimit } from './timeLimit'
import type { BuildApiUrl, FetchFn } from './types'

/** Every sign-in and sign-out of every tab waits behind a renewal. */
const RENEWAL_LIMIT_MS = 20_000
/** When the renewal under way began. It stays on the device where the page is left meanwhile. */
const RENEWING_KEY = 'qc.vnext.renewing'
/** By then the new cookie has come, also for a page that was left. */
const LEFT_RENEWAL_MS = 1000

export interface RenewalParts {
  readonly session: SessionStore
  readonly fetchFn: FetchFn
  readonly buildApiUrl: BuildApiUrl
}

/** "unanswered": nobody answered, or somebody who is not the backend: a firewall, a hotel's sign-in page. */
export type RenewalAnswer = AuthResult | 'refused' | 'unanswered'

/**
 * Asks for a new session with the credential of the present one; the caller holds the auth lock. It goes past
 * the request core, whose 401 handling would ask once more.
 */
export async function askForRenewal(
  { session, fetchFn, buildApiUrl }: RenewalParts,
  limitMs = RENEWAL_LIMIT_MS,
): Promise<RenewalAnswer> {
  const byCookie = session.refreshTransport === 'cookie'
  const refreshToken = session.getRefreshToken()
  const request: RequestInit = {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...(byCookie && { 'X-Qichuan-Session': 'cookie' }) },
    body: JSON.stringify(refreshToken ? { refreshToken } : {}),
    // The old cookie is void once the backend has answered: the new one must arrive although the page is left.
    ...(byCookie && { credentials: 'include', keepalive: true }),
  }
  if (byCookie) {
    await leftRenewalEnded()
    deviceStorage.set(RENEWING_KEY, String(Date.now()))
  }
  try {
    return await withinTimeLimit(limitMs, async signal => {
      const response = await fetchFn(buildApiUrl('app/v1/auth/refresh'), { ...request, signal })
      if (byCookie) deviceStorage.remove(RENEWING_KEY)
      if (isRetryableStatus(response.status)) return 'unanswered'
      if (response.ok) return readAuthResult(await response.json())
      return response.status === 401 || (await isBackendError(response)) ? 'refused' : 'unanswered'
    })
  } catch {
    // A page that is being left fails here, too, but its timers no longer run.
    if (byCookie) setTimeout(() => deviceStorage.remove(RENEWING_KEY))
    return 'unanswered'
  }
}

/** A page was reloaded in the middle of a renewal: its old cookie, sent once more, could end the session. */
async function leftRenewalEnded(): Promise<void> {
  const age = Date.now() - Number(deviceStorage.get(RENEWING_KEY))
  if (age >= 0 && age < LEFT_RENEWAL_MS) {
    await new Promise(resolve => setTimeout(resolve, LEFT_RENEWAL_MS - age))
  }
}

/** Only the backend explains a refusal by a code of its own. */
async function isBackendError(response: Response): Promise<boolean> {
  return typeof recordOf(await response.json().catch(() => null)).code === 'string'
}

/** A session without a token or a user would leave the page half signed in. */
export function readAuthResult(answer: unknown): AuthResult {
  const result = answer as Partial<AuthResult> | null | undefined
  if (typeof result?.accessToken === 'string' && result.accessToken !== '' && result.user?.id) {
    return result as AuthResult
  }
  throw createApiError({ code: API_ERROR_CODES.UNKNOWN, message: translate('请求失败') })
}
