import { expect, test } from 'vitest'
import { assembleApi, missingOperations, OPERATION_NAMES } from './engine/api'
import { createStillClock } from './engine/clock'
import { createDemoContext } from './engine/context'
import { DOMAINS } from './index'
import { createDemoState } from './state/create'

const clock = createStillClock()
const context = createDemoContext({
  state: createDemoState(clock.now()),
  clock,
  scenario: () => 'normal',
  session: undefined,
})
const parts = DOMAINS.map(createDomain => createDomain(context))

test('no operation has two domains, and each is one of the interface', () => {
  const built = parts.flatMap(part =>
    Object.entries(part).flatMap(([namespace, operations]) =>
      Object.keys(operations).map(name => `${namespace}.${name}`),
    ),
  )
  expect(built).toHaveLength(new Set(built).size)
  expect(built).toHaveLength(OPERATION_NAMES.length - missingOperations(parts).length)
})

/** Lower it when a domain is added; at 0 the refusals can go. */
const STILL_REFUSED = 266

test('no more operations are refused than are known to be missing', () => {
  expect(OPERATION_NAMES).toHaveLength(287)
  expect(missingOperations(parts).length).toBeLessThanOrEqual(STILL_REFUSED)
})

test('what no domain answers is refused, also where it would be a stream', async () => {
  const api = assembleApi([])
  const refusal = { code: 'NOT_IMPLEMENTED' }
  await expect(api.wallet.get()).rejects.toMatchObject(refusal)
  const stream = api.chat.stream(
    { conversationId: 'c', model: 'm', content: '', tzOffset: 0 },
    { idempotencyKey: 'k' },
  )
  await expect(stream[Symbol.asyncIterator]().next()).rejects.toMatchObject(refusal)
})
