import type { Reading } from '../api/row'
import { apiErrorFromResponse, createNetworkError, isNetworkFailure, toApiError } from '../errors'
import type { SessionStore } from '../session/types'
import type { WithAuthLock } from './authLock'
import { refreshFailure } from './refresh'
import type {
  BuildApiUrl,
  FetchFn,
  Pass,
  Recover401,
  RequestBody,
  RequestCore,
  RequestOptions,
} from './types'

export const NETWORK_RETRY_DELAY_MS = 1000

/** Calls that replace or end the session; of all tabs, one at a time may make them. */
export const SESSION_CHANGING_AUTH_PATHS: readonly string[] = [
  'app/v1/auth/register',
  'app/v1/auth/login',
  'app/v1/auth/refresh',
  'app/v1/auth/logout',
  'app/v1/auth/reset-password',
]

/** Addresses below the base, whose own path stays; an empty base is the page's own origin. */
export function createApiUrlBuilder(baseUrl: string): BuildApiUrl {
  const base = baseUrl.endsWith('/') ? baseUrl : `${baseUrl}/`
  return (path, query = {}) => {
    const url = new URL(path, new URL(base, globalThis.location?.href))
    for (const [name, value] of Object.entries(query)) {
      if (value !== undefined && value !== null && value !== '') url.searchParams.set(name, String(value))
    }
    return url.href
  }
}

/** Minutes east of UTC. */
export function timeZoneOffsetMinutes(): number {
  return 0 - new Date().getTimezoneOffset()
}

export function createRequestCore(parts: {
  session: SessionStore
  fetchFn: FetchFn
  buildApiUrl: BuildApiUrl
  withAuthLock: WithAuthLock
  recover401: Recover401
}): RequestCore {
  const { session, fetchFn, buildApiUrl, withAuthLock, recover401 } = parts

  const send = async (path: string, options: RequestOptions): Promise<Response> => {
    const { signal } = options
    const url = buildApiUrl(path, options.query)
    const init = requestInit(path, options, session)
    try {
      return await fetchFn(url, init)
    } catch (failure) {
      const mayResend = init.method === 'GET' || options.retryOnNetworkError
      if (!mayResend || !isNetworkFailure(failure) || signal?.aborted) throw failure
      await pause(NETWORK_RETRY_DELAY_MS, signal)
      return await fetchFn(url, init)
    }
  }

  return async (path, options = {}) => {
    const needsLock =
      session.refreshTransport === 'cookie' &&
      SESSION_CHANGING_AUTH_PATHS.includes(path) &&
      !options.authCookieLockHeld
    const sender = session.getUser()?.id
    // Any tab may sign out or change the account: what one user sent is not done in the name of the next.
    const assertSender = () => {
      if (sender !== undefined && session.getUser()?.id !== sender) throw refreshFailure('rejected')
    }
    let pass: Pass = { isResend: false, sessionChanges: 0 }
    while (true) {
      const sent = {
        at: Date.now(),
        revision: session.getRevision(),
        epoch: session.getAuthEpoch(),
        accessToken: session.getAccessToken(),
      }
      const answer = needsLock ? withAuthLock(() => send(path, options)) : send(path, options)
      const response = await answer.catch(failure => {
        throw toApiError(failure, options.signal)
      })
      options.heard?.()
      if (response.ok) return response
      if (response.status !== 401 || options.auth === false) throw await apiErrorFromResponse(response)
      assertSender()
      pass = await recover401(options, pass, sent)
      assertSender()
      options.heard?.()
    }
  }
}

function requestInit(path: string, options: RequestOptions, session: SessionStore): RequestInit {
  const headers: Record<string, string> = {}
  // The browser would keep conversations on the disk, where they outlive the sign-out.
  const init: RequestInit = { method: options.method ?? 'GET', headers, cache: 'no-store' }
  if (options.signal) init.signal = options.signal
  if (options.body !== undefined) {
    headers['Content-Type'] = 'application/json'
    init.body = JSON.stringify(options.body)
  }
  if (options.idempotencyKey) headers['Idempotency-Key'] = options.idempotencyKey
  if (options.raw) headers.Accept = 'text/event-stream'
  const token = options.auth === false ? null : (options.bearerToken ?? session.getAccessToken())
  if (token) headers.Authorization = `Bearer ${token}`
  if (session.refreshTransport === 'cookie' && path.startsWith('app/v1/auth/')) {
    headers['X-Qichuan-Session'] = 'cookie'
    init.credentials = 'include'
  }
  return init
}

function pause(ms: number, signal: AbortSignal | undefined): Promise<void> {
  return new Promise((resolve, reject) => {
    const end = () => {
      clearTimeout(timer)
      signal?.removeEventListener('abort', abort)
    }
    const abort = () => {
      end()
      reject(signal?.reason)
    }
    const timer = setTimeout(() => {
      end()
      resolve()
    }, ms)
    signal?.addEventListener('abort', abort)
  })
}

/** Never a page: that is what a firewall answers, and it would be kept as the user's picture or document. */
export async function readFile(response: Response): Promise<Blob> {
  const file = await response.blob()
  if (file.type.startsWith('text/html')) throw createNetworkError()
  return file
}

const BODY_READERS: Record<Reading, (response: Response) => unknown> = {
  json: async response => {
    if (response.status === 202 || response.status === 204) return undefined
    const text = await response.text()
    return text === '' ? undefined : JSON.parse(text)
  },
  always: response => response.json(),
  file: readFile,
  dropped: () => undefined,
}

/** These have no body, though some browsers claim one. */
const EMPTY_STATUSES: readonly number[] = [204, 205]

/** The same answer, which tells of each piece of its body. */
function watched(response: Response, heard: () => void): Response {
  if (!response.body || EMPTY_STATUSES.includes(response.status)) return response
  const watch = new TransformStream<Uint8Array, Uint8Array>({
    transform(piece, body) {
      heard()
      body.enqueue(piece)
    },
  })
  return new Response(response.body.pipeThrough(watch), response)
}

/** Sends a request and reads its answer; a failure of either is an ApiError. */
export function createRequestBody(requestCore: RequestCore): RequestBody {
  return async (path, options = {}, reading = 'json') => {
    const answer = await requestCore(path, options)
    const response = options.heard ? watched(answer, options.heard) : answer
    try {
      return await BODY_READERS[reading](response)
    } catch (failure) {
      // Not the backend's words: a hotel's sign-in page, or that of a firewall.
      throw failure instanceof SyntaxError ? createNetworkError() : toApiError(failure, options.signal)
    }
  }
}
