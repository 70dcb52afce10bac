import type { Reading } from '../api/row'

export type FetchFn = (url: string, init?: RequestInit) => Promise<Response>
export type ApiQuery = Readonly<Record<string, unknown>>
export type BuildApiUrl = (path: string, query?: ApiQuery) => string

export interface RequestOptions {
  method?: string | undefined
  /** Absent and empty values are left out. */
  query?: ApiQuery | undefined
  body?: unknown
  idempotencyKey?: string | undefined
  signal?: AbortSignal | undefined
  /** Asks for an event stream. */
  raw?: boolean
  /** False: no token is sent, and a 401 answer is an ordinary error. */
  auth?: boolean | undefined
  /** Sent in place of the session's own token. */
  bearerToken?: string
  /** A GET is sent once more after a network failure; this allows it for other methods. */
  retryOnNetworkError?: boolean | undefined
  skipAuthRefresh?: boolean
  /** The caller holds the auth lock; asking for it again would never end. */
  authCookieLockHeld?: boolean
  /** Called whenever something of the answer has come. */
  heard?: (() => void) | undefined
}

/** What the session was when a request went out. */
export interface SessionSnapshot {
  readonly at: number
  readonly revision: number
  readonly epoch: number
  readonly accessToken: string | null
}

/** How often, and why, a call has been sent again after a 401 answer. */
export interface Pass {
  readonly isResend: boolean
  readonly sessionChanges: number
}

/** Answers how to send the call again, or throws what its caller gets. */
export type Recover401 = (options: RequestOptions, pass: Pass, sent: SessionSnapshot) => Promise<Pass>

export type RequestCore = (path: string, options?: RequestOptions) => Promise<Response>
export type RequestBody = (path: string, options?: RequestOptions, reading?: Reading) => Promise<unknown>
