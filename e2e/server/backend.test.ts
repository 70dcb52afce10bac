import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { OPERATIONS } from '../../src/vNext/core/api/operations'
import type { QichuanApi } from '../../src/vNext/core/api/QichuanApi'
import type { Row, Slot } from '../../src/vNext/core/api/row'
import { toApiError } from '../../src/vNext/core/errors'
import { createHttpQichuanApi } from '../../src/vNext/core/http/client'
import { createMemorySessionStore } from '../../src/vNext/core/session/memory'
import { createDemoState } from '../../src/vNext/demo/state/create'
import { ACCOUNTS } from './accounts'
import { createApiServer } from './backend'
import { SAMPLE_CALLS } from './sampleCalls'

type Call = (...args: unknown[]) => unknown
type Operations = Readonly<Record<string, Readonly<Record<string, Call>>>>

const operationsOf = (api: QichuanApi) => api as unknown as Operations

const namesOf = (api: QichuanApi) =>
  Object.entries(operationsOf(api)).flatMap(([namespace, operations]) =>
    Object.keys(operations).map(name => `${namespace}.${name}`),
  )

/** The backend opened last, and what it answered last. */
let demo: QichuanApi
let answered: { operation: string; answer: unknown } | undefined

function watch(api: QichuanApi): QichuanApi {
  demo = api
  const watched = Object.entries(operationsOf(api)).map(([namespace, operations]) => [
    namespace,
    Object.fromEntries(
      Object.entries(operations).map(([name, call]) => [
        name,
        (...args: unknown[]) => {
          const answer = call(...args)
          answered = { operation: `${namespace}.${name}`, answer }
          return answer
        },
      ]),
    ),
  ])
  return Object.fromEntries(watched)
}

const server = createServer(createApiServer(watch))
let baseUrl = ''

beforeAll(async () => {
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  baseUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => server.close())

/** A signed-in client with a backend of its own, which answers at once. */
async function open(backend: string) {
  const cookie = `qc_case=${backend}; qc_speed=1e9`
  const fetchFn = (url: string, init?: RequestInit) =>
    fetch(new URL(url, baseUrl), { ...init, headers: { ...init?.headers, cookie } })
  const session = createMemorySessionStore()
  const live = createHttpQichuanApi({ baseUrl, session, fetchFn })
  await live.auth.login({ email: ACCOUNTS.admin, password: 'x' })
  return { live, session, fetchFn }
}

const state = createDemoState(Date.now())
const IDS: Readonly<Record<string, string | undefined>> = {
  sessionId: state.sessions[1]?.id,
  keyId: state.apiKeys[1]?.id,
  conversationId: state.conversations[0]?.id,
  messageId: 'm-demo-001',
  announcementId: state.announcements[0]?.id,
  noticeId: state.notices[0]?.id,
  feedbackId: state.feedback[0]?.id,
  memoryId: state.memories[0]?.id,
  presetId: state.presets[0]?.id,
  suggestionId: state.suggestions[0]?.id,
  imageId: state.gallery[0]?.id,
  sampleId: state.videoSamples[0]?.id,
  characterId: state.roleplay.cards[0]?.id,
  userId: state.adminUsers[0]?.id,
  modelId: state.models[0]?.id,
  groupId: state.modelGroups[1]?.id,
  siteId: state.supplierSites[0]?.id,
  planId: state.supplierTopupPlans[0]?.id,
  sourceId: state.upstreamBalances[0]?.id,
  batchId: state.batches[0]?.id,
  orderNo: state.adminRechargeOrders[0]?.orderNo,
  alertId: state.opsAlerts[0]?.id,
  inviteId: state.adminInvites[0]?.id,
  kind: 'video',
}

/** Something plausible; what a rule refuses must arrive as the same refusal. */
function argumentFor(slot: Slot): unknown {
  switch (slot.to) {
    case 'path':
      return IDS[slot.name] ?? 'none-1'
    case 'field':
    case 'param':
      if (/^(days|hours|windowMinutes)$/.test(slot.name)) return 30
      return slot.name.includes('=') ? true : '1'
    case 'key':
      return 'sample-key'
    case 'body':
      return {}
    case 'params':
      return { limit: 2 }
    case 'signal':
    case 'options':
      return undefined
  }
}

const ROWS: Readonly<Record<string, Readonly<Record<string, Row>>>> = OPERATIONS
const SAMPLES: Readonly<Record<string, Readonly<Record<string, (api: QichuanApi) => unknown>>>> = SAMPLE_CALLS

/** Tried below: what they answer hangs on the session, not on the backend alone. */
const SESSION_OPERATIONS = ['auth.refresh', 'images.contentRequest', 'images.refreshedContentRequest']

it('brings every answer of the demo to the live client as it is', async () => {
  const { live } = await open('names')
  const names = namesOf(live)
  expect(names.toSorted()).toEqual(namesOf(demo).toSorted())
  for (const operation of names) {
    const [namespace = '', name = ''] = operation.split('.')
    if (SESSION_OPERATIONS.includes(operation)) continue
    const sample = SAMPLES[namespace]?.[name]
    const args = ROWS[namespace]?.[name]?.slots.map(argumentFor) ?? []
    const call = sample ?? (api => operationsOf(api)[namespace]?.[name]?.(...args))
    const arrived = await outcomeOf(async () => call((await open(operation)).live))
    // Some operations are made of another one's request; those are asked again, directly.
    const own = answered?.operation === operation ? answered : null
    const given = await outcomeOf(() => (own ? own.answer : call(demo)))
    expect({ operation, ...arrived }).toEqual({ operation, ...given })
    if (sample) expect(Object.keys(arrived), operation).toEqual(['answer'])
  }
}, 60_000)

it('renews the session, and lets a picture be fetched from outside the page', async () => {
  const { live, session, fetchFn } = await open('session')
  const renewed = await live.auth.refresh(session.getRefreshToken() ?? '')
  expect(renewed.user).toEqual(await demo.auth.me())
  const picture = await contentOf(await demo.images.content('img-demo-001'))
  const requests = [
    live.images.contentRequest('img-demo-001'),
    await live.images.refreshedContentRequest('img-demo-001'),
  ]
  // The first one's token ended with the renewal that the second one made.
  expect((await fetchFn(requests[0]?.url ?? '', requests[0])).status).toBe(401)
  expect(await contentOf(await (await fetchFn(requests[1]?.url ?? '', requests[1])).blob())).toEqual(picture)
})

type Outcome = { answer: unknown } | { failure: object }

async function outcomeOf(call: () => unknown): Promise<Outcome> {
  try {
    return { answer: await contentOf(await call()) }
  } catch (error) {
    const { requestId: _, ...failure } = toApiError(error)
    return { failure }
  }
}

/** What can be compared of an answer: the bytes of a file, the events of a stream, a session without tokens. */
async function contentOf(answer: unknown): Promise<unknown> {
  if (answer instanceof Blob) return { type: answer.type, bytes: new Uint8Array(await answer.arrayBuffer()) }
  if (typeof answer !== 'object' || answer === null || Array.isArray(answer)) return answer
  if (Symbol.asyncIterator in answer) {
    const events: unknown[] = []
    for await (const event of answer as AsyncIterable<unknown>) events.push(event)
    return events
  }
  if ('declaredSize' in answer && 'read' in answer && typeof answer.read === 'function') {
    return { size: answer.declaredSize, file: await contentOf(await answer.read()) }
  }
  return 'accessToken' in answer ? { ...answer, accessToken: '', refreshToken: '' } : answer
}
