import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { OPERATIONS } from '../../src/vNext/core/api/operations'
import type { QichuanApi } from '../../src/vNext/core/api/QichuanApi'
import type { Row, Slot } from '../../src/vNext/core/api/row'
import { toApiError } from '../../src/vNext/core/errors'
import { createHttpQichuanApi } from '../../src/vNext/core/http/client'
import { createMemorySessionStore } from '../../src/vNext/core/session/memory'
import { createMockQichuanApi } from '../../src/vNext/demo'
import { createStillClock } from '../../src/vNext/demo/engine/clock'
import { createDemoState } from '../../src/vNext/demo/state/create'
import { serveApi } from './backend'

type Operations = Record<string, Record<string, (...args: unknown[]) => Promise<unknown>>>

const server = createServer((request, response) => void serveApi(request, response))
let overHttp: Operations
let direct: Operations

const clock = createStillClock(Date.now())
const state = createDemoState(clock.now())

beforeAll(async () => {
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  const live = createHttpQichuanApi({
    baseUrl: `http://127.0.0.1:${port}`,
    session: createMemorySessionStore(),
  })
  const demo = createMockQichuanApi({ clock, state })
  const account = { email: 'linzhou@example.com', password: 'river', deviceName: 'Test' }
  await Promise.all([live.auth.login(account), demo.auth.login(account)])
  overHttp = live as QichuanApi & Operations
  direct = demo as QichuanApi & Operations
})
afterAll(() => server.close())

const IDS: Readonly<Record<string, string | undefined>> = {
  conversationId: state.conversations[0]?.id,
  modelId: state.models[0]?.id,
  userId: state.adminUsers[0]?.id,
  keyId: state.apiKeys[0]?.id,
  kind: 'chat',
}

/** Something plausible for each argument; what a rule refuses must be refused alike over both ways. */
function argumentFor(slot: Slot, operation: string): unknown {
  switch (slot.to) {
    case 'path':
      return IDS[slot.name] ?? 'none-1'
    case 'field':
    case 'param':
      if (/^(days|hours|windowMinutes)$/.test(slot.name)) return 30
      return slot.name.includes('=') ? true : '1'
    case 'key':
      return `key-${operation}`
    case 'body':
      return {}
    case 'params':
      return { limit: 2 }
    case 'signal':
    case 'options':
      return undefined
  }
}

const rows = Object.entries<Readonly<Record<string, Row>>>(OPERATIONS).flatMap(([namespace, named]) =>
  Object.entries(named).map(([name, row]) => ({ namespace, name, row })),
)

it('answers every operation over HTTP as it does directly', async () => {
  expect(rows).toHaveLength(271)
  for (const { namespace, name, row } of rows) {
    const operation = `${namespace}.${name}`
    const args = row.slots.map(slot => argumentFor(slot, operation))
    const call = (api: Operations) => outcomeOf(() => api[namespace]?.[name]?.(...args))
    expect({ operation, ...(await call(overHttp)) }).toEqual({ operation, ...(await call(direct)) })
  }
}, 60_000)

async function outcomeOf(call: () => Promise<unknown> | undefined): Promise<object> {
  try {
    return { answer: shapeOf(await call()) }
  } catch (failure) {
    const { code, message } = toApiError(failure)
    // A wrong type in the arguments crashes both; where exactly is no part of the interface.
    return code === 'UNKNOWN' ? { code } : { code, message }
  }
}

/** What a record consists of, without the ids and times that differ between two backends. */
function shapeOf(value: unknown): unknown {
  if (value instanceof Blob) return `${value.size} bytes of ${value.type}`
  if (Array.isArray(value)) return value.map(shapeOf)
  if (typeof value !== 'object' || value === null) return value === null ? null : typeof value
  return Object.fromEntries(
    Object.entries(value)
      .filter(([, field]) => field !== undefined)
      .map(([name, field]) => [name, shapeOf(field)]),
  )
}
