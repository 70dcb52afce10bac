import type { ErrorCode } from './api/errorCodes'
import { translate } from './i18n/translate'
import { recordOf } from './isRecord'

export const API_ERROR_CODES = {
  NETWORK: 'NETWORK_ERROR',
  UNAUTHORIZED: 'UNAUTHORIZED',
  SESSION_EXPIRED: 'SESSION_EXPIRED',
  FORBIDDEN: 'FORBIDDEN',
  NOT_FOUND: 'NOT_FOUND',
  CONFLICT: 'CONFLICT',
  INSUFFICIENT_BALANCE: 'INSUFFICIENT_BALANCE',
  RATE_LIMITED: 'RATE_LIMITED',
  SERVER_ERROR: 'SERVER_ERROR',
  STREAM_INTERRUPTED: 'STREAM_INTERRUPTED',
  INVITE_CODE_INVALID: 'INVALID_INVITE',
  RECHARGE_CODE_INVALID: 'INVALID_RECHARGE_CODE',
  STORAGE_BLOCKED: 'DEVICE_STORAGE_BLOCKED',
  UNKNOWN: 'UNKNOWN',
} as const satisfies Record<string, ErrorCode>

/** The one error record of every API call; `message` is what the user reads. */
export interface ApiError {
  readonly code: ErrorCode
  readonly message: string
  readonly status?: number
  readonly requestId?: string
  /** Whether trying the same call again may succeed. */
  readonly retryable: boolean
  /** The failure suggests compacting the conversation before a retry. */
  readonly compactHint?: boolean
}

export const API_ERROR_BRAND = 'qichuan.error'

// A registered symbol, so that parts loaded later agree on it; hidden from spreads, because a copy
// of the fields is not an ApiError.
const BRAND = Symbol.for(API_ERROR_BRAND)

export interface ApiErrorInput {
  code: string
  message: string
  status?: number | undefined
  requestId?: string | undefined
  retryable?: boolean | undefined
  compactHint?: boolean | undefined
}

export function createApiError({
  code,
  message,
  status,
  requestId,
  retryable,
  compactHint,
}: ApiErrorInput): ApiError {
  const error = {
    // The type leaves out what nobody acts on.
    code: code as ErrorCode,
    // The backend explains itself in Chinese.
    message: translate(message),
    ...(status !== undefined && { status }),
    ...(requestId !== undefined && { requestId }),
    retryable: retryable ?? false,
    ...(compactHint !== undefined && { compactHint }),
  }
  return Object.defineProperty(error, BRAND, { value: true })
}

export function isApiError(value: unknown): value is ApiError {
  return typeof value === 'object' && value !== null && Object.hasOwn(value, BRAND)
}

const STATUS_ERRORS = [
  [401, API_ERROR_CODES.UNAUTHORIZED, '登录状态无效，请重新登录'],
  [402, API_ERROR_CODES.INSUFFICIENT_BALANCE, '可用余额不足'],
  [403, API_ERROR_CODES.FORBIDDEN, '当前账号无权执行此操作'],
  [404, API_ERROR_CODES.NOT_FOUND, '资源不存在或已被删除'],
  [409, API_ERROR_CODES.CONFLICT, '操作与已有记录冲突，请刷新后重试'],
  [429, API_ERROR_CODES.RATE_LIMITED, '操作过于频繁，请稍后再试'],
] as const

export function httpStatusCode(status: number): string {
  const known = STATUS_ERRORS.find(([value]) => value === status)
  if (known) return known[1]
  return status >= 500 ? API_ERROR_CODES.SERVER_ERROR : API_ERROR_CODES.UNKNOWN
}

export function httpStatusMessage(status: number): string {
  const known = STATUS_ERRORS.find(([value]) => value === status)
  if (known) return translate(known[2])
  return translate(status >= 500 ? '服务暂时不可用，请稍后重试' : '请求失败')
}

/** The first attempt under the same key still runs. */
const IN_PROGRESS_CODE = 'IDEMPOTENCY_IN_PROGRESS'
/** What a call ends with when nothing came back. All other errors without a status are the client's own refusals. */
const SILENT_CODES: readonly ErrorCode[] = [
  API_ERROR_CODES.NETWORK,
  API_ERROR_CODES.STREAM_INTERRUPTED,
  API_ERROR_CODES.UNKNOWN,
  'ABORTED',
]

/** Only the backend names a cause. A gateway that gave up waiting for it says 502 to 504, or a number of its own. */
const isSilence = ({ status, code }: ApiError): boolean =>
  status === undefined ? SILENT_CODES.includes(code) : status > 500 && code === API_ERROR_CODES.SERVER_ERROR

/**
 * Whether the backend itself has said what became of a call. Where it has not, or a first attempt still runs, the
 * call may be carried out all the same, and keeps its idempotency key.
 */
export const wasAnswered = (error: ApiError): boolean => error.code !== IN_PROGRESS_CODE && !isSilence(error)

/** Whether it is certain that nothing was done. A backend that failed has answered, too, but may have done its work. */
export const wasRefused = (error: ApiError): boolean => wasAnswered(error) && (error.status ?? 0) < 500

/** Turned away before the backend has looked at what is asked: sign-in, patience, too many calls. */
const TURNED_AWAY_STATUSES: readonly unknown[] = [401, 408, 429]

/**
 * Whether an idempotency key has served, and may go. A call that was turned away says nothing of an earlier attempt
 * under the same key, whose answer may have been lost.
 */
export const endsAttempts = (error: ApiError): boolean =>
  wasAnswered(error) && !TURNED_AWAY_STATUSES.includes(error.status)

export const isOffline = (): boolean => globalThis.navigator?.onLine === false

/**
 * A write's failure in words that say what may have become of it. `isRepeatable`: sent again, it is carried out
 * only once. `wasOffline`: there was no line when it was sent, so that it has not left the device.
 */
export function writeFailure(error: ApiError, isRepeatable: boolean, wasOffline = isOffline()): ApiError {
  if (!isSilence(error) || error.code === API_ERROR_CODES.UNKNOWN || wasOffline) return error
  const message = isRepeatable
    ? translate('没有等到回复，可能已经生效；再试一次也只会生效一次')
    : translate('没有等到回复，可能已经生效；请先核对，再决定要不要重试')
  return createApiError({ ...error, message })
}

export function isRetryableStatus(status: number): boolean {
  return status === 429 || status >= 500
}

const nonEmptyText = (value: unknown): string | undefined =>
  typeof value === 'string' && value !== '' ? value : undefined

export async function apiErrorFromResponse(response: Response): Promise<ApiError> {
  const body = recordOf(await response.json().catch(() => null))
  return createApiError({
    code: nonEmptyText(body.code) ?? httpStatusCode(response.status),
    message: nonEmptyText(body.message) ?? httpStatusMessage(response.status),
    status: response.status,
    requestId: nonEmptyText(body.requestId),
    retryable: isRetryableStatus(response.status),
  })
}

/**
 * What a browser's fetch throws when no answer came, or only a part of one, as far as its message tells it
 * from a fault in the code. iPhones say it in the language of the phone.
 */
const NETWORK_FAILURES = [
  /failed to fetch|fetch failed|load failed|network ?error|network request failed|terminated/i,
  /error in (input|body) stream|connection was lost|appears to be offline|could not connect/i,
  /hostname could not be found|timed out|ssl error/i,
  /网络连接|互联网|服务器|请求超时/,
]

export function isNetworkFailure(value: unknown): boolean {
  if (value instanceof DOMException) return value.name === 'NetworkError'
  return value instanceof TypeError && NETWORK_FAILURES.some(failure => failure.test(value.message))
}

const isAbort = (value: unknown): boolean =>
  typeof value === 'object' && value !== null && 'name' in value && value.name === 'AbortError'

/** No answer, or one that is not the backend's own. */
export function createNetworkError(): ApiError {
  return createApiError({
    code: API_ERROR_CODES.NETWORK,
    message: translate('网络连接失败，若正在使用代理或加速器，可尝试切换节点或将本站设为直连后重试'),
    retryable: true,
  })
}

const FAULTS = [TypeError, ReferenceError, RangeError, SyntaxError]

/** Whether something is wrong in the code, or in an answer that it took for another. No user can read the message. */
export const isFault = (value: unknown): boolean =>
  FAULTS.some(Fault => value instanceof Fault) && !isNetworkFailure(value)

/** Any thrown value as an ApiError. An abort with a reason of its own is told by the signal that carried it. */
export function toApiError(value: unknown, signal?: AbortSignal | null): ApiError {
  if (isApiError(value)) return value
  if (isAbort(value) || (signal?.aborted && value === signal.reason)) {
    return createApiError({ code: 'ABORTED', message: translate('请求已中止') })
  }
  if (isNetworkFailure(value)) return createNetworkError()
  const hasFault = isFault(value)
  if (hasFault) console.error(value)
  return createApiError({
    code: API_ERROR_CODES.UNKNOWN,
    message: value instanceof Error && !hasFault ? value.message : translate('发生未知错误'),
  })
}
