import { API_ERROR_CODES, type ApiError } from '../../core/errors'

const OUTCOME_UNKNOWN_CODES: readonly unknown[] = ['UPSTREAM_OUTCOME_UNKNOWN', 'MEDIA_DELIVERY_MISMATCH']

/** The backend itself cannot tell what became of the request: it must not be repeated under the same key. */
export const isOutcomeUnknownCode = (code: unknown): boolean => OUTCOME_UNKNOWN_CODES.includes(code)

/** The first attempt still runs, and will be charged. */
const IN_PROGRESS_CODE = 'IDEMPOTENCY_IN_PROGRESS'
/** Answers that come before the backend looks at what is asked: they say nothing of an earlier attempt. */
const TURNED_AWAY_STATUSES: readonly number[] = [401, 408, 429]

/** Refused for good: there will be neither a result nor a charge. */
export function isDefiniteFailure({ code, status = 0 }: ApiError, isRepeat = false): boolean {
  if (code === API_ERROR_CODES.NETWORK || code === IN_PROGRESS_CODE) return false
  if (isRepeat && TURNED_AWAY_STATUSES.includes(status)) return false
  return status >= 1 && status <= 499
}
