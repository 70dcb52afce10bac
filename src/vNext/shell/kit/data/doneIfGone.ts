import { toApiError } from '../../../core/errors'

/** For removals: what another tab has removed, or an attempt whose answer was lost, needs no removing. */
export function doneIfGone(failure: unknown): void {
  if (toApiError(failure).status !== 404) throw failure
}
