import { expect, it, vi } from 'vitest'
import {
  apiErrorFromResponse,
  createApiError,
  createNetworkError,
  isApiError,
  toApiError,
  wasAnswered,
  wasRefused,
} from './errors'

it.each<[string, unknown, string, boolean]>([
  ['Chrome without a network', new TypeError('Failed to fetch'), 'NETWORK_ERROR', true],
  ['Firefox, cut off in the middle', new TypeError('Error in input stream'), 'NETWORK_ERROR', true],
  ['an iPhone in Chinese', new TypeError('似乎已断开与互联网的连接。'), 'NETWORK_ERROR', true],
  ['a failure of the device', new Error('磁盘已满'), 'UNKNOWN', false],
  ['a cancelled request', new DOMException('gone', 'AbortError'), 'ABORTED', false],
  ['an error’s mere fields', { ...createApiError({ code: 'X', message: 'x' }) }, 'UNKNOWN', false],
])('tells what was thrown: %s', (_, thrown, code, retryable) => {
  const error = toApiError(thrown)
  expect(error).toMatchObject({ code, retryable })
  expect(isApiError(error)).toBe(true)
  expect(toApiError(error)).toBe(error)
})

it('keeps the words of a fault in the code from users, and shows them in the console', () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const fault = new TypeError("Cannot read properties of undefined (reading 'id')")
  expect(toApiError(fault).message).toBe('发生未知错误')
  expect(log).toHaveBeenCalledWith(fault)
  log.mockRestore()
})

it.each([
  [409, '<html>', 'CONFLICT', '操作与已有记录冲突，请刷新后重试', false],
  [402, '', 'INSUFFICIENT_BALANCE', '可用余额不足', false],
  [418, '{"code":"","message":"茶壶"}', 'UNKNOWN', '茶壶', false],
  [400, '{"code":"BAD","retryable":true}', 'BAD', '请求失败', false],
  [503, '{"retryable":false}', 'SERVER_ERROR', '服务暂时不可用，请稍后重试', true],
])('reads a refusal with status %i and the body %j', async (status, body, code, message, retryable) => {
  const error = await apiErrorFromResponse(new Response(body, { status }))
  expect(error).toMatchObject({ code, message, status, retryable })
})

it.each([
  ['a gateway that gave up waiting', 504, '<html>', false, false],
  ['one that has a number of its own for it', 524, '<html>', false, false],
  ['a first attempt that still runs', 409, '{"code":"IDEMPOTENCY_IN_PROGRESS"}', false, false],
  ['a fault of the backend', 500, '', true, false],
  ['a supplier that failed', 502, '{"code":"UPSTREAM_ERROR"}', true, false],
  ['a refusal', 409, '', true, true],
])('%s: tells an answer from none, and a refusal from both', async (_, status, body, ...expected) => {
  const error = await apiErrorFromResponse(new Response(body, { status }))
  expect([wasAnswered(error), wasRefused(error)]).toEqual(expected)
  expect([wasAnswered, wasRefused].some(is => is(createNetworkError()))).toBe(false)
  // What the client itself refuses has never left.
  expect(wasRefused(createApiError({ code: 'CONFLICT', message: '已被占用' }))).toBe(true)
})
