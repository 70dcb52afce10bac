import { API_ERROR_CODES, type ApiError, createApiError } from '../../core/errors'

/** A refusal as the real backend sends it; not worth a retry unless it says so. */
export function refusal(status: number, code: string, message: string, retryable = false): ApiError {
  return createApiError({ status, code, message, retryable })
}

export function networkError(): ApiError {
  return createApiError({
    code: API_ERROR_CODES.NETWORK,
    message: '网络连接失败，若正在使用代理或加速器，可尝试切换节点或将本站设为直连后重试',
    retryable: true,
  })
}

export const adminForbiddenError = () => refusal(403, API_ERROR_CODES.FORBIDDEN, '当前账号无权访问管理后台')

/** `what` is a short noun: 会话, 消息, 图片. */
export const notFoundError = (what: string) => refusal(404, API_ERROR_CODES.NOT_FOUND, `${what}不存在`)
