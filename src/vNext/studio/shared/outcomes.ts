import type { ErrorCode } from '../../core/api/errorCodes'
import { type ApiError, endsAttempts, wasAnswered, wasRefused } from '../../core/errors'

const OUTCOME_UNKNOWN_CODES: readonly ErrorCode[] = ['UPSTREAM_OUTCOME_UNKNOWN', 'MEDIA_DELIVERY_MISMATCH']

/** The backend itself cannot tell what became of the request: it must not be repeated under the same key. */
export const isOutcomeUnknownCode = (code: ErrorCode): boolean => OUTCOME_UNKNOWN_CODES.includes(code)

/** Where nobody has said what became of the first request, asking again finds its outcome. */
export const mayRetry = (error: ApiError): boolean => error.retryable || !wasAnswered(error)

/** Refused for good: there will be neither a result nor a charge. */
export const isDefiniteFailure = (error: ApiError, isRepeat = false): boolean =>
  wasRefused(error) && (!isRepeat || endsAttempts(error))
