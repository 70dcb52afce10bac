import { type ApiError, isApiError, isFault, toApiError } from '../../../core/errors'

/** What a loader threw: the API client's error, or one of the loader itself that says in words what is wrong. */
export type LoadError = ApiError | Error

export function asLoadError(thrown: unknown): LoadError {
  return isApiError(thrown) || (thrown instanceof Error && !isFault(thrown)) ? thrown : toApiError(thrown)
}
