import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { createMemorySessionStore } from '../session/memory'
import type { SessionStore } from '../session/types'
import {
  AUTH_EPOCH_KEY,
  createWebSessionStore,
  SESSION_CHANNEL_NAME,
  WEB_SIGNED_OUT_KEY,
} from '../session/web'
import { authLockName, runInPageQueue } from './authLock'
import { createHttpQichuanApi } from './client'
import { type Answer, type LoggedRequest, signIn, startServer, stubDeviceStorage } from './testing'
import type { FetchFn } from './types'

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

/** A backend that refuses every token, after something has happened on the device. */
async function startBackendThat(happens: () => Promise<void>) {
  const server = await startServer(async () => {
    await happens()
    return { status: 401 }
  })
  return { ...server, sent: (url: string) => server.requests.filter(request => request.url === url) }
}

const clientOf = (baseUrl: string, session: SessionStore) => createHttpQichuanApi({ baseUrl, session })

it('renews a session whose token is gone before it asks who is signed in', async () => {
  const { baseUrl, requests } = await backend('two', { json: signIn('two') })
  await clientOf(baseUrl, createWebSessionStore()).auth.me()
  expect(requests.map(request => request.url)).toEqual([REFRESH, '/app/v1/auth/me'])
})

it.each<[string, () => Promise<Response>, number]>([
  ['was left in the middle of its renewal, until the new cookie has come', () => new Promise(() => {}), 1000],
  ['had no network, not at all', () => Promise.reject(new TypeError('Failed to fetch')), 300],
])('waits for a page that %s', async (_, firstAnswer, expected) => {
  vi.useFakeTimers()
  const start = Date.now()
  // The lock of a page that is left is free.
  const locks = { request: (_name: string, _options: object, task: () => unknown) => task() }
  vi.stubGlobal('navigator', { locks })
  const sentAt: number[] = []
  const fetchFn: FetchFn = async () => {
    sentAt.push(Date.now() - start)
    return sentAt.length === 1 ? firstAnswer() : Response.json(signIn('two'))
  }
  for (const _page of ['first', 'next']) {
    const session = createWebSessionStore()
    const api = createHttpQichuanApi({ baseUrl: 'https://api.example.com', session, fetchFn })
    api.auth.me().catch(() => undefined)
    await vi.advanceTimersByTimeAsync(300)
  }
  await vi.advanceTimersByTimeAsync(1000)
  expect(sentAt.slice(0, 2)).toEqual([0, expected])
  vi.useRealTimers()
})

it('tells of a new password though the device cannot record that its session is over', async () => {
  const { baseUrl } = await startServer([{ json: { ok: true, revokedSessions: 1 } }])
  const session = {
    ...createMemorySessionStore(signIn('one')),
    clear: () => Promise.reject(new Error('full')),
  }
  const reset = { email: 'a@b.c', code: '123456', newPassword: 'long enough' }
  expect(await clientOf(baseUrl, session).auth.resetPassword(reset, 'key')).toMatchObject({ ok: true })
})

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
    ['is refused by a firewall', { status: 403, text: '<html>' }],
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

  it('gives up a refresh that nobody answers, so that others can go on', async () => {
    vi.useFakeTimers()
    const fetchFn: FetchFn = async (url, init) => {
      if (!url.endsWith(REFRESH)) return new Response(null, { status: 401 })
      return new Promise((_, reject) => {
        init?.signal?.addEventListener('abort', () => reject(init.signal?.reason))
      })
    }
    const session = createMemorySessionStore(signIn('one'))
    const api = createHttpQichuanApi({ baseUrl: 'https://api.example.com', session, fetchFn })
    const answer = expect(api.wallet.get()).rejects.toMatchObject({ code: 'NETWORK_ERROR' })
    await vi.advanceTimersByTimeAsync(20_000)
    await answer
    expect(session.getAccessToken()).toBe('one')
    vi.useRealTimers()
  })

  it.each([{ status: 401 }, { status: 403, json: { code: 'ACCOUNT_DISABLED' } }])(
    'ends the session when the refresh is refused with %o',
    async refusal => {
      const { baseUrl } = await backend('two', refusal)
      const session = createMemorySessionStore(signIn('one'))
      await expect(clientOf(baseUrl, session).wallet.get()).rejects.toMatchObject({
        code: 'SESSION_EXPIRED',
        status: 401,
      })
      expect(session.getUser()).toBeNull()
      expect(Number(entries.get(EXPIRED_KEY))).toBeGreaterThan(0)
    },
  )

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

  it.each<[string, string | null, string[]]>([
    ['refused its renewal', null, ['one', 'two']],
    ['replaced its new token', 'two', ['one', 'two', 'three']],
  ])('survives another tab that %s, when the news of it is late', async (_, lostToken, tokens) => {
    const session = createWebSessionStore()
    await session.save(signIn('one'))
    const renewals: Answer[] = lostToken ? [{ json: signIn(lostToken) }] : [{ status: 401 }]
    const last = tokens.at(-1) ?? ''
    const { baseUrl, requests } = await startServer(request => {
      if (request.url === REFRESH) return renewals.shift() ?? { json: signIn(last) }
      return tokenOf(request) === last ? { json: {} } : { status: 401 }
    })
    await clientOf(baseUrl, session).wallet.get()
    expect(requests.filter(({ url }) => url !== REFRESH).map(tokenOf)).toEqual(tokens)
    expect(session.getAccessToken()).toBe(last)
  })

  it('after a sign-out renews nothing, though the cookie still would', async () => {
    const session = createWebSessionStore()
    await session.save(signIn('one'))
    const { baseUrl, sent } = await startBackendThat(async () => {
      await session.clear()
    })
    await expect(clientOf(baseUrl, session).wallet.get()).rejects.toMatchObject({ status: 401 })
    expect([sent(REFRESH), session.getUser()]).toEqual([[], null])
  })

  it.each<[string, string, () => void]>([
    ['was cut short', '/app/v1/wallet', () => entries.set('qc.vnext.logoutDue', '1')],
    [
      'did not wait for this tab, which slept and hears of it late',
      REFRESH,
      () => {
        entries.set(AUTH_EPOCH_KEY, '2').set(WEB_SIGNED_OUT_KEY, '1')
        const otherTab = new BroadcastChannel(SESSION_CHANNEL_NAME)
        setTimeout(() => otherTab.postMessage({ sender: 'other', type: 'clear', epoch: 2 }), 20)
      },
    ],
  ])('does not bring back who has signed out: the sign-out %s', async (_, during, signOut) => {
    vi.useFakeTimers({ toFake: ['Date'] })
    const session = createWebSessionStore()
    await session.save(signIn('one'))
    const { baseUrl } = await startServer(request => {
      if (request.url === during) signOut()
      vi.setSystemTime(Date.now() + 600_000)
      if (request.url === REFRESH) return { json: signIn('two') }
      return tokenOf(request) === 'two' ? { json: {} } : { status: 401 }
    })
    await expect(clientOf(baseUrl, session).wallet.get()).rejects.toMatchObject({ code: 'SESSION_EXPIRED' })
    expect([session.getUser(), createWebSessionStore().canRestore()]).toEqual([null, false])
    vi.useRealTimers()
  })

  it.each([
    ['after', 'one+'],
    ['in the middle of', undefined],
  ])('asks for another refresh when the phone slept %s the first', async (_, token) => {
    vi.useFakeTimers({ toFake: ['Date'] })
    const session = createMemorySessionStore(signIn('one'))
    const { baseUrl, requests } = await startServer(request => {
      if (tokenOf(request) === token) vi.setSystemTime(Date.now() + 600_000)
      if (request.url === REFRESH) return { json: signIn(`${session.getAccessToken()}+`) }
      return tokenOf(request) === 'one++' ? { json: {} } : { status: 401 }
    })
    await clientOf(baseUrl, session).wallet.get()
    expect(requests.map(tokenOf)).toEqual(['one', undefined, 'one+', undefined, 'one++'])
    vi.useRealTimers()
  })

  it('to what one user sent is not followed by the same in the name of the next', async () => {
    const session = createMemorySessionStore(signIn('one'))
    const next = signIn('next')
    const { baseUrl, requests } = await startBackendThat(() =>
      session.save({ ...next, user: { ...next.user, id: 'next' } }),
    )
    await expect(clientOf(baseUrl, session).wallet.redeem('code', 'key')).rejects.toMatchObject({
      status: 401,
    })
    expect(requests.map(tokenOf)).toEqual(['one'])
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

  it('ends the session on the server also when the access token has run out', async () => {
    const { baseUrl, requests } = await backend('two', { json: signIn('two') })
    const session = createMemorySessionStore(signIn('one'))
    await clientOf(baseUrl, session).auth.logout()
    expect(requests.map(({ url, headers }) => [url.slice(13), headers.authorization])).toEqual([
      ['logout', 'Bearer one'],
      ['refresh', undefined],
      ['logout', 'Bearer two'],
    ])
    expect(session.getUser()).toBeNull()
  })

  it('signs out on the device without a connection, and on the server at the next start', async () => {
    let isOnline = false
    const { baseUrl, requests } = await startServer(request => {
      if (!isOnline) return 'cut'
      return request.url === REFRESH ? { json: signIn('two') } : {}
    })
    const session = createWebSessionStore()
    await session.save(signIn('one'))
    await expect(clientOf(baseUrl, session).auth.logout()).rejects.toMatchObject({ code: 'NETWORK_ERROR' })
    expect([session.getUser(), requests.length]).toEqual([null, 1])

    isOnline = true
    const next = createWebSessionStore()
    clientOf(baseUrl, next)
    await vi.waitFor(() => expect(requests.map(tokenOf)).toEqual(['one', undefined, 'two']))
    expect([next.getUser(), next.canRestore()]).toEqual([null, false])
  })
})

it('signs out on the device although another tab keeps the lock, and tells the backend', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('navigator', { locks: { request: () => new Promise(() => {}) } })
  const session = createWebSessionStore()
  await session.save(signIn('one'))
  const fetchFn = vi.fn<FetchFn>(async () => new Response('{}'))
  const signOut = createHttpQichuanApi({ baseUrl: 'https://api.example.com', session, fetchFn }).auth.logout()
  const ended = expect(signOut).rejects.toMatchObject({ code: 'AUTH_COORDINATION_BUSY' })
  await vi.advanceTimersByTimeAsync(8000)
  vi.useRealTimers()
  await ended
  expect([session.getUser(), createWebSessionStore().canRestore()]).toEqual([null, false])
  expect(fetchFn).toHaveBeenCalledExactlyOnceWith(
    'https://api.example.com/app/v1/auth/logout',
    expect.objectContaining({ headers: expect.objectContaining({ Authorization: 'Bearer one' }) }),
  )
})

it('a sign-out that waited for its turn does not end the session of who has signed in meanwhile', async () => {
  const { baseUrl, requests } = await startServer([{}])
  const session = createMemorySessionStore(signIn('one'))
  const next = signIn('next')
  const otherTab = runInPageQueue(authLockName(baseUrl), () =>
    session.save({ ...next, user: { ...next.user, id: 'next' } }),
  )
  await clientOf(baseUrl, session).auth.logout()
  await otherTab
  expect([session.getUser()?.id, requests]).toEqual(['next', []])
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
    await vi.waitFor(() =>
      expect([...entries.keys()].filter(key => key.startsWith('qc.vnext.auth-lock'))).toEqual([]),
    )
  })
})
