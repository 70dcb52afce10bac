import { expect, test } from 'vitest'
import { createStillClock } from './engine/clock'
import { createDemoContext } from './engine/context'
import { DOMAINS } from './index'
import { createDemoState } from './state/create'

test('no operation has two domains', () => {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  const context = createDemoContext({ state, clock, scenario: () => 'normal', session: undefined })
  const built = DOMAINS.flatMap(createDomain =>
    Object.entries(createDomain(context)).flatMap(([namespace, operations]) =>
      Object.keys(operations).map(name => `${namespace}.${name}`),
    ),
  )
  expect(built).toEqual([...new Set(built)])
})
