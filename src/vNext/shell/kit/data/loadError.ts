import { type ApiError, isApiError, toApiError } from '../../../core/errors'

/** What a loader threw, unchanged: the API client's error, or a fault of the loader itself. */
export type LoadError = ApiError | Error

export function asLoadError(thrown: unknown): LoadError {
  return isApiError(thrown) || thrown instanceof Error ? thrown : toApiError(thrown)
}
