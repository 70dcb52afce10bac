import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { createMemorySessionStore } from '../session/memory'
import type { SessionStore } from '../session/types'
import { createWebSessionStore } from '../session/web'
import { authLockName, runInPageQueue } from './authLock'
import { createHttpQichuanApi } from './client'
import { type Answer, type LoggedRequest, signIn, startServer, stubDeviceStorage } from './testing'

const EXPIRED_KEY = 'qc.vnext.sessionExpired'
const REFRESH = '/app/v1/auth/refresh'

let entries: Map<string, string>
beforeEach(() => {
  entries = stubDeviceStorage()
  vi.stubGlobal('navigator', {})
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.resetModules()
})

const tokenOf = (request: LoggedRequest) => request.headers.authorization?.replace('Bearer ', '')

/** A backend that takes one access token at a time; a refresh gets the given answer. */
async function backend(validToken: string, refreshAnswer: Answer) {
  const server = await startServer(request => {
    if (request.url === REFRESH) return refreshAnswer
    return tokenOf(request) === validToken ? { json: { ok: true } } : { status: 401 }
  })
  const sent = (url: string) => server.requests.filter(request => request.url === url)
  return { ...server, sent }
}

const clientOf = (baseUrl: string, session: SessionStore) => createHttpQichuanApi({ baseUrl, session })

describe('a 401 answer', () => {
  it('to three requests at once causes one refresh and three resends', async () => {
    const { baseUrl, sent } = await backend('two', { json: signIn('two') })
    const session = createMemorySessionStore(signIn('one'))
    const api = clientOf(baseUrl, session)
    await Promise.all([api.wallet.get(), api.wallet.get(), api.wallet.get()])
    expect(sent(REFRESH).map(request => request.body)).toEqual(['{"refreshToken":"refresh-one"}'])
    expect(sent('/app/v1/wallet').map(tokenOf)).toEqual(['one', 'one', 'one', 'two', 'two', 'two'])
    expect(session.getRefreshToken()).toBe('refresh-two')
  })

  it.each<[string, Answer]>([
    ['fails on the way', 'cut'],
    ['meets a server error', { status: 503 }],
    ['meets a rate limit', { status: 429 }],
    ['is answered by some sign-in page of the network', { text: '<html>' }],
    ['is answered without a session', { json: {} }],
  ])('keeps the session when the refresh %s', async (_, answer) => {
    const { baseUrl, sent } = await backend('two', answer)
    const session = createMemorySessionStore(signIn('one'))
    const api = clientOf(baseUrl, session)
    await expect(api.wallet.get()).rejects.toMatchObject({ code: 'NETWORK_ERROR', retryable: true })
    expect(session.getAccessToken()).toBe('one')
    expect(entries.has(EXPIRED_KEY)).toBe(false)
    expect(sent(REFRESH)).toHaveLength(1)
  })

  it('ends the session when the refresh is refused', async () => {
    const { baseUrl } = await backend('two', { status: 401 })
    const session = createMemorySessionStore(signIn('one'))
    await expect(clientOf(baseUrl, session).wallet.get()).rejects.toMatchObject({
      code: 'SESSION_EXPIRED',
      status: 401,
    })
    expect(session.getUser()).toBeNull()
    expect(Number(entries.get(EXPIRED_KEY))).toBeGreaterThan(0)
  })

  it('ends the session without asking when there is nothing to refresh with', async () => {
    const { baseUrl, sent } = await backend('two', { json: signIn('two') })
    const session = createMemorySessionStore({ ...signIn('one'), refreshToken: '' })
    await expect(clientOf(baseUrl, session).wallet.get()).rejects.toMatchObject({ code: 'SESSION_EXPIRED' })
    expect(sent(REFRESH)).toHaveLength(0)
  })

  it('needs no refresh when another tab signed in while this one waited for the lock', async () => {
    const { baseUrl, sent } = await backend('other', 'cut')
    const session = createMemorySessionStore(signIn('one'))
    const otherTab = runInPageQueue(authLockName(baseUrl), async () => {
      await vi.waitFor(() => expect(sent('/app/v1/wallet')).toHaveLength(1))
      await new Promise(resolve => setTimeout(resolve, 30))
      await session.save(signIn('other'))
    })
    await clientOf(baseUrl, session).wallet.get()
    await otherTab
    expect(sent('/app/v1/wallet').map(tokenOf)).toEqual(['one', 'other'])
    expect(sent(REFRESH)).toHaveLength(0)
  })

  it('goes on with the session of another tab that overtook a refused refresh', async () => {
    const session = createMemorySessionStore(signIn('one'))
    const { baseUrl, requests } = await startServer(async request => {
      if (tokenOf(request) === 'other') return { json: {} }
      if (request.url === REFRESH) await session.save(signIn('other'))
      return { status: 401 }
    })
    await clientOf(baseUrl, session).wallet.get()
    expect(requests.map(tokenOf)).toEqual(['one', undefined, 'other'])
  })

  it('right after a refresh ends the session, without a second refresh', async () => {
    const { baseUrl, sent } = await backend('nobody has this', { json: signIn('two') })
    const session = createMemorySessionStore(signIn('one'))
    await expect(clientOf(baseUrl, session).wallet.get()).rejects.toMatchObject({ code: 'SESSION_EXPIRED' })
    expect(sent(REFRESH)).toHaveLength(1)
    expect(sent('/app/v1/wallet')).toHaveLength(2)
    expect(session.getUser()).toBeNull()
  })

  it('to a resend whose token was replaced meanwhile is sent once more, and no further', async () => {
    const session = createMemorySessionStore(signIn('one'))
    const { baseUrl, requests } = await startServer(async request => {
      if (request.url === REFRESH) return { json: signIn('two') }
      // Each resend finds that someone else has signed in while it was under way.
      if (tokenOf(request) !== 'one') await session.save(signIn(`${tokenOf(request)}+`))
      return { status: 401 }
    })
    await expect(clientOf(baseUrl, session).wallet.get()).rejects.toMatchObject({ code: 'UNAUTHORIZED' })
    expect(requests.map(tokenOf)).toEqual(['one', undefined, 'two', 'two+'])
    expect(session.getAccessToken()).toBe('two++')
  })
})

describe('signing in and out', () => {
  it('keeps the new session; a wrong password is an ordinary error', async () => {
    const { baseUrl, requests } = await startServer([
      { status: 401, json: { code: 'UNAUTHORIZED' } },
      { json: signIn('new') },
    ])
    const session = createWebSessionStore()
    const api = clientOf(baseUrl, session)
    const input = { email: 'a@example.com', password: 'secret', deviceName: 'test' }
    await expect(api.auth.login(input)).rejects.toMatchObject({ code: 'UNAUTHORIZED', status: 401 })
    await api.auth.login(input)
    expect(session.getAccessToken()).toBe('new')
    expect(requests).toHaveLength(2)
    expect(requests[1]?.headers).toMatchObject({ 'x-qichuan-session': 'cookie' })
    expect(requests[1]?.headers.authorization).toBeUndefined()
  })

  it('gives a session back that cannot be kept', async () => {
    const { baseUrl, requests } = await startServer(request =>
      request.url.endsWith('/login') ? { json: signIn('new') } : {},
    )
    const session = { ...createMemorySessionStore(), save: () => Promise.reject(new Error('full')) }
    const input = { email: 'a@example.com', password: 'secret', deviceName: 'test' }
    await expect(clientOf(baseUrl, session).auth.login(input)).rejects.toThrow('full')
    await vi.waitFor(() => expect(requests).toHaveLength(2))
    expect(requests[1]).toMatchObject({
      url: '/app/v1/auth/logout',
      headers: { authorization: 'Bearer new' },
    })
  })

  it.each<[string, Answer, string]>([
    ['refuses', { status: 401 }, 'UNAUTHORIZED'],
    ['cannot be reached', 'cut', 'NETWORK_ERROR'],
  ])('signs out on the device also when the server %s', async (_, answer, code) => {
    const { baseUrl, requests } = await startServer([answer])
    const session = createMemorySessionStore(signIn('one'))
    await expect(clientOf(baseUrl, session).auth.logout()).rejects.toMatchObject({ code })
    expect(session.getUser()).toBeNull()
    expect(requests).toHaveLength(1)
  })
})

describe('two tabs of one browser', () => {
  /** Each tab has its own copy of every module, as in a browser. */
  async function openTab(baseUrl: string) {
    vi.resetModules()
    const { createHttpQichuanApi } = await import('./client')
    const { createWebSessionStore } = await import('../session/web')
    const session = createWebSessionStore()
    return { session, api: createHttpQichuanApi({ baseUrl, session }) }
  }

  const namedLocks = () => {
    let last: Promise<unknown> = Promise.resolve()
    return {
      request: (_name: string, _options: object, task: () => Promise<unknown>) => {
        const run = last.then(task)
        last = run.catch(() => undefined)
        return run
      },
    }
  }

  it.each([
    ['over device storage', undefined],
    ['with named locks', namedLocks()],
  ])('refresh one after the other and end up with one session (%s)', async (_, locks) => {
    vi.stubGlobal('navigator', { locks })
    let running = 0
    let mostAtOnce = 0
    let renewals = 0
    const { baseUrl } = await startServer(async request => {
      if (request.url !== REFRESH) return tokenOf(request) ? { json: {} } : { status: 401 }
      running += 1
      mostAtOnce = Math.max(mostAtOnce, running)
      await new Promise(resolve => setTimeout(resolve, 60))
      running -= 1
      renewals += 1
      return { json: signIn(`token-${renewals}`) }
    })
    const [first, second] = [await openTab(baseUrl), await openTab(baseUrl)]
    await Promise.all([first.api.wallet.get(), second.api.wallet.get()])
    expect(mostAtOnce).toBe(1)
    await vi.waitFor(() => expect(first.session.getAccessToken()).toBe(second.session.getAccessToken()))
    expect([...entries.keys()].filter(key => key.startsWith('qc.vnext.auth-lock'))).toEqual([])
  })
})
