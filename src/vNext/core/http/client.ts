import { createIrregularOperations } from '../api/irregular'
import { OPERATIONS } from '../api/operations'
import type { QichuanApi } from '../api/QichuanApi'
import type { Row } from '../api/row'
import type { SessionStore } from '../session/types'
import { authLockName, createAuthLock } from './authLock'
import { createFileMemory } from './fileMemory'
import { createRecover401, createRefresh, refreshFailure } from './refresh'
import { createApiUrlBuilder, createRequestBody, createRequestCore } from './requestCore'
import { rowRequest } from './rowRequest'
import { createSessionCalls } from './sessionCalls'
import { withinTimeLimit } from './timeLimit'
import type { FetchFn } from './types'

export interface HttpClientOptions {
  baseUrl: string
  session: SessionStore
  fetchFn?: FetchFn | undefined
}

/** How long a connection may stay silent before the call counts as unanswered. */
const READ_LIMIT_MS = 30_000
const WRITE_LIMIT_MS = 90_000

/** The live backend behind `QichuanApi`. */
export function createHttpQichuanApi({
  baseUrl,
  session,
  fetchFn = (url, init) => fetch(url, init),
}: HttpClientOptions): QichuanApi {
  const buildApiUrl = createApiUrlBuilder(baseUrl)
  const withAuthLock = createAuthLock(authLockName(baseUrl), session.refreshTransport)
  const refreshParts = { session, fetchFn, buildApiUrl, withAuthLock }
  const refreshSession = createRefresh(refreshParts)
  const recover401 = createRecover401(refreshParts, refreshSession)
  const requestCore = createRequestCore({ session, fetchFn, buildApiUrl, withAuthLock, recover401 })
  const requestBody = createRequestBody(requestCore)
  const remembered = createFileMemory(session)

  const call = async <Answer>(row: Row, args: readonly unknown[]): Promise<Answer> => {
    const { path, options } = rowRequest(row, args)
    if (row.wakes && !session.getAccessToken() && session.canRestore()) {
      const outcome = await refreshSession()
      if (outcome !== 'ok') throw refreshFailure(outcome)
    }
    const limitMs = row.method === 'GET' ? READ_LIMIT_MS : WRITE_LIMIT_MS
    const ask = () =>
      row.patient || row.read === 'file'
        ? requestBody(path, options, row.read)
        : withinTimeLimit(limitMs, (signal, heard) =>
            requestBody(path, { ...options, signal, heard }, row.read),
          )
    const answer = await (row.lasting ? remembered(path, ask) : ask())
    const wanted = row.unwrap ? (answer as Record<string, unknown> | undefined)?.[row.unwrap] : answer
    return wanted as Answer
  }

  const irregular: Partial<Record<string, object>> = createIrregularOperations({
    call,
    requestCore,
    fetchFn,
    buildApiUrl,
    refreshSession,
    getAccessToken: () => session.getAccessToken(),
    ...createSessionCalls({ ...refreshParts, requestBody }),
  })
  const namespaces = Object.entries<Readonly<Record<string, Row>>>(OPERATIONS).map(([namespace, rows]) => {
    const operations = Object.entries(rows).map(([name, row]) => [
      name,
      (...args: unknown[]) => call(row, args),
    ])
    return [namespace, { ...Object.fromEntries(operations), ...irregular[namespace] }]
  })
  // Both tables are checked against the interface where they are written; together they cover it.
  return Object.fromEntries(namespaces) as QichuanApi
}
