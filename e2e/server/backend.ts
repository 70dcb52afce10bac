import type { IncomingMessage, ServerResponse } from 'node:http'
import { matchOperation } from '../../src/vNext/core/api/matchOperation'
import { OPERATIONS } from '../../src/vNext/core/api/operations'
import type { QichuanApi } from '../../src/vNext/core/api/QichuanApi'
import type { Row } from '../../src/vNext/core/api/row'
import type { AuthResult, StreamEvent, UpstreamModels } from '../../src/vNext/core/api/types'
import { API_ERROR_CODES, type ApiError, toApiError } from '../../src/vNext/core/errors'
import { createMockQichuanApi } from '../../src/vNext/demo'
import { deviceClock } from '../../src/vNext/demo/engine/clock'
import { createDemoState } from '../../src/vNext/demo/state/create'
import { roleOf, TEMPORARY_PASSWORD } from './accounts'
import { withLastingAnswers } from './lastingAnswers'

const APP_META_PATH = '/downloads/app-meta.json'
const REFRESH_COOKIE = 'qc_refresh'
const CASE_COOKIE = 'qc_case'
/** How many times faster than the demo a backend is; read when its test first calls. */
const SPEED_COOKIE = 'qc_speed'
/** With it, answers go on after their connection was closed; read like the speed. */
const LASTING_COOKIE = 'qc_lasting'
/** Long enough to see a stream arrive, short enough for a test. */
const SPEED = 20
/** Tests call it to let the access token run out, or with `what=session` the whole sign-in. */
const EXPIRE_PATH = '/app/test/expire'

const ROWS: Readonly<Record<string, Readonly<Record<string, Row>>>> = OPERATIONS
const OPEN_OPERATIONS = new Set([
  'auth.register',
  'auth.login',
  'auth.refresh',
  'auth.resetPassword',
  'auth.registerPolicy',
  'auth.sendCode',
])
const SIGN_IN_OPERATIONS = new Set(['auth.register', 'auth.login', 'auth.refresh'])

/** Answers that travel in another form than callers get. */
const WIRE_FORMS: Readonly<Record<string, ((answer: never) => unknown) | undefined>> = {
  'admin.upstreamModels': ({ names, channels }: UpstreamModels) => ({ items: names, channels }),
}

type Operation = (...args: unknown[]) => unknown

interface Backend {
  readonly api: QichuanApi
  readonly state: ReturnType<typeof createDemoState>
  accessToken: string | null
  refreshToken: string | null
}

let tokens = 0

export const isApiAddress = (address: string) => address.startsWith('/app/') || address === APP_META_PATH

/**
 * The demo backend behind the HTTP interface, one for each value of the cookie "qc_case". Tests can look at
 * the API of each as it is opened, or change it.
 */
export function createApiServer(wrapApi = (api: QichuanApi) => api) {
  const backends = new Map<string, Backend>()
  return (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const cookies = readCookies(request)
    const name = cookies.get(CASE_COOKIE) ?? 'shared'
    const wrap = (api: QichuanApi) => wrapApi(cookies.has(LASTING_COOKIE) ? withLastingAnswers(api) : api)
    const backend = backends.get(name) ?? openBackend(Number(cookies.get(SPEED_COOKIE) ?? SPEED), wrap)
    backends.set(name, backend)
    return serve(backend, request, response)
  }
}

export const serveApi = createApiServer()

async function serve(backend: Backend, request: IncomingMessage, response: ServerResponse): Promise<void> {
  const url = new URL(request.url ?? '/', 'http://localhost')
  if (url.pathname === EXPIRE_PATH) {
    backend.accessToken = null
    if (url.searchParams.get('what') === 'session') backend.refreshToken = null
    response.writeHead(204).end()
    return
  }
  if (url.pathname === APP_META_PATH) return sendJson(response, 200, await backend.api.meta.appMeta())
  const body = await readJson(request)
  const operation = matchOperation({
    method: request.method ?? 'GET',
    pathname: url.pathname,
    search: url.search,
    body,
    headers: request.headers,
  })
  const abort = new AbortController()
  response.on('close', () => abort.abort())

  if (!operation)
    return sendError(response, 404, { code: 'NOT_FOUND', message: `No operation: ${request.method} ${url}` })
  const { name, args } = operation
  const isSignedIn =
    backend.accessToken !== null && request.headers.authorization === `Bearer ${backend.accessToken}`
  const [namespace = '', method = ''] = name.split('.')
  const isOpen = OPEN_OPERATIONS.has(name) || ROWS[namespace]?.[method]?.auth === false
  if (!isOpen && !isSignedIn) {
    return sendError(response, 401, { code: 'UNAUTHORIZED', message: '登录状态无效，请重新登录' })
  }
  if (name === 'auth.refresh' && !isRenewable(backend, request, body)) {
    return sendError(response, 401, { code: 'SESSION_EXPIRED', message: '登录已过期，请重新登录' })
  }

  try {
    if (name === 'chat.stream') return await sendStream(response, backend, args, request, abort.signal)
    const operations = backend.api[namespace as keyof QichuanApi] as unknown as Record<string, Operation>
    if (name === 'auth.login') chooseAccount(backend, body)
    const answer = await operations[method]?.(...args)
    if (SIGN_IN_OPERATIONS.has(name))
      return sendSession(response, backend, answer as AuthResult, request, body)
    if (name === 'auth.logout' || name === 'auth.resetPassword') endSession(response, backend)
    await sendAnswer(response, namespace, method, answer)
  } catch (failure) {
    const error = toApiError(failure)
    if (error.code === API_ERROR_CODES.NETWORK) request.socket.destroy()
    else sendError(response, error.status ?? 500, error)
  }
}

function openBackend(speed: number, wrapApi: (api: QichuanApi) => QichuanApi): Backend {
  const state = createDemoState(Date.now())
  // No pop-up lies over the page while a test works on it.
  for (const { id } of state.announcements) state.announcementAcks.add(id)
  const clock = {
    ...deviceClock,
    wait: (ms: number, signal?: AbortSignal | null) => deviceClock.wait(ms / speed, signal),
  }
  const api = wrapApi(createMockQichuanApi({ clock, state }))
  return { api, state, accessToken: null, refreshToken: null }
}

const fieldOf = (body: unknown, name: string): unknown =>
  typeof body === 'object' && body !== null ? Reflect.get(body, name) : undefined

/** Browsers keep the refresh token in a cookie, the phone shell sends it itself. */
const usesCookie = ({ headers }: IncomingMessage) => headers['x-qichuan-session'] === 'cookie'

function isRenewable({ refreshToken }: Backend, request: IncomingMessage, body: unknown): boolean {
  const sent = usesCookie(request) ? readCookies(request).get(REFRESH_COOKIE) : fieldOf(body, 'refreshToken')
  return refreshToken !== null && sent === refreshToken
}

/** The demo signs its user in again in the role that the state has. */
function chooseAccount({ state }: Backend, body: unknown): void {
  state.me = { ...state.me, role: roleOf(fieldOf(body, 'email')) }
}

function sendSession(
  response: ServerResponse,
  backend: Backend,
  result: AuthResult,
  request: IncomingMessage,
  body: unknown,
): void {
  if (fieldOf(body, 'password') === TEMPORARY_PASSWORD) {
    backend.state.me = { ...backend.state.me, mustChangePassword: true }
  }
  tokens += 1
  backend.accessToken = `access-${tokens}`
  backend.refreshToken = `refresh-token-${String(tokens).padStart(8, '0')}`
  const { refreshToken: _, ...answer } = {
    ...result,
    accessToken: backend.accessToken,
    user: backend.state.me,
  }
  if (usesCookie(request)) {
    response.setHeader(
      'Set-Cookie',
      `${REFRESH_COOKIE}=${backend.refreshToken}; HttpOnly; Path=/app/v1/auth; SameSite=Strict`,
    )
    sendJson(response, 200, answer)
  } else sendJson(response, 200, { ...answer, refreshToken: backend.refreshToken })
}

function endSession(response: ServerResponse, backend: Backend): void {
  backend.accessToken = null
  backend.refreshToken = null
  response.setHeader('Set-Cookie', `${REFRESH_COOKIE}=; Max-Age=0; Path=/app/v1/auth`)
}

async function sendStream(
  response: ServerResponse,
  backend: Backend,
  args: readonly unknown[],
  request: IncomingMessage,
  signal: AbortSignal,
): Promise<void> {
  const idempotencyKey = String(request.headers['idempotency-key'])
  const [body] = args as Parameters<QichuanApi['chat']['stream']>
  const events: AsyncIterable<StreamEvent> = backend.api.chat.stream(body, { idempotencyKey, signal })
  for await (const event of events) {
    if (!response.headersSent)
      response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' })
    response.write(`event: ${event.type}\ndata: ${JSON.stringify(event)}\n\n`)
  }
  response.end()
}

async function sendAnswer(
  response: ServerResponse,
  namespace: string,
  method: string,
  answer: unknown,
): Promise<void> {
  if (answer instanceof Blob) {
    response.writeHead(200, {
      'Content-Type': answer.type || 'application/octet-stream',
      'Content-Length': answer.size,
    })
    response.end(Buffer.from(await answer.arrayBuffer()))
    return
  }
  const field = ROWS[namespace]?.[method]?.unwrap
  const toWire = WIRE_FORMS[`${namespace}.${method}`]
  if (answer === undefined) response.writeHead(204).end()
  else if (toWire) sendJson(response, 200, toWire(answer as never))
  else sendJson(response, 200, field ? { [field]: answer } : answer)
}

function sendError(
  response: ServerResponse,
  status: number,
  { code, message }: Pick<ApiError, 'code' | 'message'>,
): void {
  if (response.headersSent) response.destroy()
  else sendJson(response, status, { code, message, requestId: `req-${Date.now()}` })
}

function sendJson(response: ServerResponse, status: number, body: unknown): void {
  response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(body))
}

function readCookies({ headers }: IncomingMessage): Map<string, string> {
  const pairs = (headers.cookie ?? '').split(';').map(pair => pair.trim().split('='))
  return new Map(pairs.map(([name = '', value = '']) => [name, value]))
}

async function readJson(request: IncomingMessage): Promise<unknown> {
  let text = ''
  // Otherwise a character that falls between two pieces would be lost.
  request.setEncoding('utf8')
  for await (const chunk of request) text += chunk
  return text ? JSON.parse(text) : undefined
}
