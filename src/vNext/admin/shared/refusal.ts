import { API_ERROR_CODES, type ApiError, isApiError } from '../../core/errors'

/** The backend's "not for you" to a read, in place of which a page shows `AdminNoAccess`. */
export const refusalOf = ({ error }: { readonly error?: unknown }): ApiError | null =>
  isApiError(error) && error.code === API_ERROR_CODES.FORBIDDEN ? error : null
