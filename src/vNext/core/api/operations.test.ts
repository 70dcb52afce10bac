import { describe, expect, it } from 'vitest'
import { demoAuthResult } from '../demo/session'
import { createHttpQichuanApi } from '../http/client'
import { createMemorySessionStore } from '../session/memory'
import { matchOperation } from './matchOperation'
import { OPERATIONS } from './operations'
import type { QichuanApi } from './QichuanApi'
import type { Row, Slot } from './row'

interface Sent {
  method: string | undefined
  path: string
  body: string | undefined
  headers: Record<string, string>
}

/** A client whose requests end in a list; every one gets the same answer. */
function recordingApi(answer: unknown = {}, session = createMemorySessionStore(demoAuthResult)) {
  const sent: Sent[] = []
  const api = createHttpQichuanApi({
    baseUrl: 'https://api.example.com',
    session,
    fetchFn: async (url, init) => {
      const { pathname, search } = new URL(url, 'https://api.example.com')
      sent.push({
        method: init?.method,
        path: pathname + search,
        body: init?.body as string | undefined,
        headers: { ...(init?.headers as Record<string, string>) },
      })
      return new Response(JSON.stringify(answer))
    },
  })
  return { api, sent }
}

describe('requests of single operations', () => {
  it.each<[string, (api: QichuanApi) => Promise<unknown>, method: string, path: string, body?: string]>([
    ['an id with special characters', api => api.apiKeys.reveal('a/b?c'), 'GET', 'api-keys/a%2Fb%3Fc/secret'],
    ['a limit of 0', api => api.images.list({ limit: 0 }), 'GET', 'images?limit=0'],
    [
      'a flag that is set',
      api => api.conversations.list({ kind: 'chat', excludeDivination: true }),
      'GET',
      'conversations?kind=chat&excludeDivination=1',
    ],
    [
      'a flag that is not',
      api => api.conversations.list({ excludeDivination: false }),
      'GET',
      'conversations',
    ],
    ['archived groups', api => api.admin.modelGroups(true), 'GET', 'admin/model-groups?includeArchived=true'],
    [
      'a fixed parameter',
      api => api.conversations.messages('c', { cursor: 'm' }),
      'GET',
      'conversations/c/messages?cursor=m&imageRefs=1',
    ],
    [
      'a fixed field',
      api => api.conversations.updateMessage('c', 'm', 'text'),
      'PATCH',
      'conversations/c/messages/m',
      '{"imageRefs":true,"content":"text"}',
    ],
    ['the user’s own days', api => api.usage.daily(30), 'GET', 'usage/daily?days=30&tzOffset=480'],
    ['an empty object', api => api.checkin.claim('key'), 'POST', 'checkin', '{}'],
    [
      'no model',
      api => api.roleplay.startConversation('c', undefined, 'key'),
      'POST',
      'roleplay/characters/c/conversations',
      '{}',
    ],
    [
      'a cleared model',
      api => api.roleplay.setModelPreference(null),
      'PUT',
      'roleplay/model-preference',
      '{"model":null}',
    ],
    ['no body', api => api.images.sync('i'), 'POST', 'images/i/sync'],
    ['no provider', api => api.admin.clearWebSearchConfig(), 'DELETE', 'admin/web-search'],
    ['a favourite', api => api.roleplay.favorite('c', true), 'PUT', 'roleplay/characters/c/favorite'],
    ['no favourite', api => api.roleplay.favorite('c', false), 'DELETE', 'roleplay/characters/c/favorite'],
    [
      'a disabled invitation',
      api => api.admin.setInviteDisabled('i', true),
      'POST',
      'admin/invites/i/disable',
    ],
  ])('%s', async (_, call, method, path, body) => {
    const { api, sent } = recordingApi()
    await call(api)
    expect(sent).toEqual([expect.objectContaining({ method, path: `/app/v1/${path}`, body })])
  })

  it.each(['', '.', '..'])('are refused before sending when an id is "%s"', async id => {
    const { api, sent } = recordingApi()
    await expect(api.memories.remove(id)).rejects.toMatchObject({ code: 'NOT_FOUND' })
    await expect(api.admin.deleteModelAlias('model', id)).rejects.toMatchObject({ code: 'NOT_FOUND' })
    await expect(api.images.openContent(id)).rejects.toMatchObject({ code: 'NOT_FOUND' })
    expect(sent).toEqual([])
  })

  it('carry the access token, except those of a signed-out user', async () => {
    const { api, sent } = recordingApi()
    await api.auth.sendCode({ email: 'a@example.com', purpose: 'rebind' })
    await api.auth.sendCode({ email: 'a@example.com', purpose: 'reset' })
    await api.auth.registerPolicy()
    await api.meta.appMeta()
    expect(sent.map(request => 'Authorization' in request.headers)).toEqual([true, false, false, false])
    expect(sent[3]).toMatchObject({ path: '/downloads/app-meta.json', headers: {} })
  })
})

describe('answers that are reshaped', () => {
  it('the default models', async () => {
    const list = (answer: object) => recordingApi({ items: [], ...answer }).api.models.list()
    expect(await list({ defaultModelId: 'a', other: 1 })).toEqual({
      items: [],
      defaultModelId: 'a',
      defaultModelIds: { chat: 'a', image: null, video: null, roleplay: null },
    })
    expect(await list({ defaultModelId: 'a', defaultModelIds: { chat: 'b', video: 'v' } })).toMatchObject({
      defaultModelId: 'b',
      defaultModelIds: { chat: 'b', video: 'v' },
    })
  })

  it('the admin’s lists', async () => {
    const { api } = recordingApi({ items: ['x'], total: '3' })
    expect(await api.admin.upstreamModels()).toEqual({ names: ['x'], channels: {} })
    expect(await api.admin.roleplayCards('script')).toEqual({ items: ['x'], nextCursor: null })
    expect(await api.admin.models()).toEqual(['x'])
  })

  it('a picture for a downloader outside the page', async () => {
    const { api, sent } = recordingApi({}, createMemorySessionStore())
    const url = 'https://api.example.com/app/v1/images/i/content'
    expect(api.images.contentRequest('i')).toEqual({ url, headers: {} })
    expect(sent).toEqual([])
  })
})

describe('matchOperation', () => {
  const SAMPLES: Record<Slot['to'], unknown> = {
    path: 'a/b',
    param: 'value',
    params: { cursor: 'c', limit: 20 },
    body: { field: 1 },
    field: 'value',
    key: 'key-1',
    signal: undefined,
    options: undefined,
  }
  const NUMBERS = ['days', 'hours', 'windowMinutes']
  const sample = (slot: Slot) => {
    if (slot.to !== 'param') return SAMPLES[slot.to]
    return slot.name.includes('=') || (NUMBERS.includes(slot.name) ? 7 : SAMPLES.param)
  }

  const match = ({ method = '', path, body, headers }: Sent) => {
    const { pathname, search } = new URL(path, 'https://api.example.com')
    return matchOperation({
      method,
      pathname,
      search,
      body: body && JSON.parse(body),
      headers: { 'idempotency-key': headers['Idempotency-Key'] },
    })
  }

  it('finds every plain operation and its arguments from the request that it makes', async () => {
    for (const [namespace, rows] of Object.entries<Record<string, Row>>(OPERATIONS)) {
      for (const [name, row] of Object.entries(rows)) {
        const { api, sent } = recordingApi()
        const operations = api[namespace as keyof QichuanApi] as unknown as Record<
          string,
          (...args: unknown[]) => unknown
        >
        const args = row.slots.map(sample)
        await operations[name]?.(...args)
        expect(sent.map(match), `${namespace}.${name}`).toEqual([{ name: `${namespace}.${name}`, args }])
      }
    }
  })

  it('finds the others and refuses what nobody serves', async () => {
    const { api, sent } = recordingApi({ items: [] })
    await api.roleplay.favorite('c', false)
    await api.admin.setInviteDisabled('i', false)
    await api.admin.roleplayCards('script', { limit: 5 })
    await api.models.list()
    expect(sent.map(match)).toEqual([
      { name: 'roleplay.favorite', args: ['c', false] },
      { name: 'admin.setInviteDisabled', args: ['i', false] },
      { name: 'admin.roleplayCards', args: ['script', { limit: 5 }] },
      { name: 'models.list', args: [] },
    ])
    expect(matchOperation({ method: 'GET', pathname: '/app/v1/nothing' })).toBeNull()
    expect(matchOperation({ method: 'DELETE', pathname: '/app/v1/memories/' })).toBeNull()
  })
})
