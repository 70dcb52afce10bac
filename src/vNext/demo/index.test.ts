import { expect, test } from 'vitest'
import { createStillClock } from './engine/clock'
import { createDemoContext } from './engine/context'
import { DOMAINS } from './index'
import { createDemoState } from './state/create'

test('each of the 287 operations has one domain', () => {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  const context = createDemoContext({ state, clock, scenario: () => 'normal', session: undefined })
  const built = DOMAINS.flatMap(createDomain =>
    Object.entries(createDomain(context)).flatMap(([namespace, operations]) =>
      Object.keys(operations).map(name => `${namespace}.${name}`),
    ),
  )
  expect(built).toHaveLength(new Set(built).size)
  expect(built).toHaveLength(287)
})
