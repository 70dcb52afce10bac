import type { ServerResponse } from 'node:http'
import { describe, expect, it } from 'vitest'
import { createMemorySessionStore } from '../session/memory'
import { createHttpQichuanApi } from './client'
import { createApiUrlBuilder, createRequestCore } from './requestCore'
import { type Answer, signIn, startServer } from './testing'

async function connect(answers: Answer[]) {
  const server = await startServer(answers)
  const session = createMemorySessionStore(signIn('one'))
  return { ...server, api: createHttpQichuanApi({ baseUrl: server.baseUrl, session }) }
}

describe('addresses', () => {
  it('keeps the path of the base and leaves out absent and empty values, but not 0', () => {
    const buildApiUrl = createApiUrlBuilder('https://api.example.com/v2')
    expect(buildApiUrl('app/v1/search', { cursor: undefined, limit: 0, q: '', name: 'a b', on: false })).toBe(
      'https://api.example.com/v2/app/v1/search?limit=0&name=a+b&on=false',
    )
  })
})

it('sends cookies with the account paths alone, and only where the session lives in one', async () => {
  const credentials = async (refreshTransport: 'cookie' | 'token') => {
    const inits: (RequestInit | undefined)[] = []
    const api = createHttpQichuanApi({
      baseUrl: 'https://api.example.com',
      session: { ...createMemorySessionStore(), refreshTransport },
      fetchFn: async (_url, init) => {
        inits.push(init)
        return new Response('{}')
      },
    })
    await api.auth.me()
    await api.wallet.get()
    return inits.map(init => [init?.credentials, new Headers(init?.headers).get('X-Qichuan-Session')])
  }
  const none = [undefined, null]
  expect(await credentials('cookie')).toEqual([['include', 'cookie'], none])
  expect(await credentials('token')).toEqual([none, none])
})

describe('network failures', () => {
  it('sends a GET once more after a second, then gives up', async () => {
    const { api, requests } = await connect(['cut'])
    const startedAt = Date.now()
    await expect(api.wallet.get()).rejects.toMatchObject({ code: 'NETWORK_ERROR', retryable: true })
    expect(requests).toHaveLength(2)
    expect(Date.now() - startedAt).toBeGreaterThanOrEqual(990)
  })

  it('sends a write once, except those that may repeat under their key', async () => {
    const { api, requests } = await connect(['cut', 'cut', { json: { wallet: {} } }])
    await expect(api.apiKeys.rotate('k', 'key-1')).rejects.toMatchObject({ code: 'NETWORK_ERROR' })
    expect(requests).toHaveLength(1)
    await api.wallet.redeem('code', 'key-2')
    expect(requests.slice(1).map(request => request.headers['idempotency-key'])).toEqual(['key-2', 'key-2'])
  })

  it('makes no second attempt when the call is cancelled during the pause', async () => {
    const { baseUrl, requests } = await startServer(['cut'])
    const abort = new AbortController()
    const requestCore = createRequestCore({
      session: createMemorySessionStore(),
      fetchFn: async (url, init) => {
        const answer = fetch(url, init)
        answer.catch(() => setTimeout(() => abort.abort(new Error('changed my mind')), 20))
        return answer
      },
      buildApiUrl: createApiUrlBuilder(baseUrl),
      withAuthLock: () => Promise.reject(new Error('no lock needed')),
      recover401: () => Promise.reject(new Error('no 401 here')),
    })
    const startedAt = Date.now()
    await expect(requestCore('app/v1/wallet', { signal: abort.signal })).rejects.toMatchObject({
      code: 'ABORTED',
    })
    expect(Date.now() - startedAt).toBeLessThan(900)
    expect(requests).toHaveLength(1)
  })
})

describe('answers', () => {
  it.each<[string, Answer, unknown]>([
    ['a 204', { status: 204 }, undefined],
    ['a 202, whatever its body', { status: 202, json: { id: 'x' } }, undefined],
    ['an empty 200', {}, undefined],
    ['JSON', { json: { id: 'x' } }, { id: 'x' }],
  ])('%s', async (_, answer, expected) => {
    const { api } = await connect([answer])
    await expect(api.wallet.get()).resolves.toEqual(expected)
  })

  it('of somebody between here and the backend count as none', async () => {
    const page = (to: ServerResponse) =>
      to.setHeader('Content-Type', 'text/html; charset=utf-8').end('<html>Welcome to our hotel')
    const { api } = await connect([page])
    const film = await api.images.openContent('i')
    for (const read of [api.wallet.get, () => api.docs.content('d'), film.read]) {
      await expect(read()).rejects.toMatchObject({ code: 'NETWORK_ERROR', retryable: true })
    }
  })

  it('of a started task are read although their status is 202', async () => {
    const { api } = await connect([{ status: 202, json: { task: { id: 't' } } }])
    await expect(api.videos.generate({ model: 'm', prompt: 'p', seconds: 5 }, 'key')).resolves.toEqual({
      task: { id: 't' },
    })
  })

  it('with an error status carry the server’s own code and message', async () => {
    const { api } = await connect([{ status: 409, json: { code: 'INVALID_RECHARGE_CODE', message: '无效' } }])
    await expect(api.wallet.redeem('x', 'key')).rejects.toMatchObject({
      code: 'INVALID_RECHARGE_CODE',
      message: '无效',
      status: 409,
    })
  })
})
