import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../api/QichuanApi'
import { createMemorySessionStore } from '../session/memory'
import { createHttpQichuanApi } from './client'
import { signIn } from './testing'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

const connect = (answer: (signal: AbortSignal | null | undefined) => Promise<Response>) =>
  createHttpQichuanApi({
    baseUrl: 'https://api.example.com',
    session: createMemorySessionStore(signIn('one')),
    fetchFn: (_url, init) => answer(init?.signal),
  })

const silence = (signal: AbortSignal | null | undefined) =>
  new Promise<Response>((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)))

it.each<[string, number, (api: QichuanApi) => Promise<unknown>]>([
  ['a list', 30_000, api => api.apiKeys.list()],
  ['a write', 90_000, api => api.apiKeys.rotate('k', 'key')],
  ['a file', Number.POSITIVE_INFINITY, api => api.notices.imageContent('n')],
  ['a generation', Number.POSITIVE_INFINITY, api => api.images.generate({} as never, 'key')],
])('%s is given up after %d ms without a word', async (_, limitMs, call) => {
  const ended = vi.fn()
  call(connect(silence)).catch(ended)
  await vi.advanceTimersByTimeAsync(Math.min(limitMs, 600_000) - 1)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  if (limitMs === Number.POSITIVE_INFINITY) expect(ended).not.toHaveBeenCalled()
  else expect(ended).toHaveBeenCalledWith(expect.objectContaining({ code: 'NETWORK_ERROR', retryable: true }))
})

it('a long answer on a slow line may take its time, as long as it goes on', async () => {
  const pieces = ['{"items"', ':[]', '}']
  const body = new ReadableStream<Uint8Array>({
    async pull(stream) {
      await new Promise(resolve => setTimeout(resolve, 25_000))
      const piece = pieces.shift()
      if (piece === undefined) stream.close()
      else stream.enqueue(new TextEncoder().encode(piece))
    },
  })
  const read = connect(async () => new Response(body)).apiKeys.list()
  await vi.advanceTimersByTimeAsync(100_000)
  await expect(read).resolves.toEqual([])
})

it('a phone that slept takes the answer that lies ready when it wakes', async () => {
  const read = connect(async signal => {
    await Promise.race([new Promise(resolve => setTimeout(resolve, 30_001)), silence(signal)])
    return new Response('{"items":[]}')
  }).apiKeys.list()
  vi.setSystemTime(Date.now() + 600_000)
  await vi.advanceTimersByTimeAsync(30_001)
  await expect(read).resolves.toEqual([])
})

it('an empty answer is none to be watched, whatever body the browser claims', async () => {
  const answer = new Response(null, { status: 204 })
  Object.defineProperty(answer, 'body', { value: new ReadableStream() })
  await expect(connect(async () => answer).apiKeys.remove('k', 'key')).resolves.toBeUndefined()
})
