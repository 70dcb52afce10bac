import type { ApiError } from '../../../core/errors'

/** Whether a save that failed may have gone through, or still will: only a plain refusal says that it has not. */
export const mayBeStored = ({ status = 0, code }: ApiError): boolean =>
  status < 400 || status >= 500 || code === 'IDEMPOTENCY_IN_PROGRESS'
