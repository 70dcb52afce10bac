import type { MockScenarioId } from '../../core/demo/scenarios'
import { createPromiseQueue, type PromiseQueue } from '../../core/promiseQueue'
import type { SessionStore } from '../../core/session/types'
import type { DemoState } from '../state/types'
import { type CallBody, type Calls, createCalls } from './calls'
import type { DemoClock } from './clock'
import { createIdempotency, type Idempotency } from './idempotency'

/** What every domain works with: one per client. */
export interface DemoContext extends Calls, Idempotency {
  readonly state: DemoState
  readonly clock: DemoClock
  /** The store that sign-in calls save into and clear. */
  readonly session: SessionStore | undefined
  /** The demo user's id when the client was made, which stays while `state.me` changes. */
  readonly userId: string
  /** The present moment as the records write it. */
  nowText(): string
  /** A write that happens once per key. */
  writeOnce<T>(action: string, key: string, requestBody: unknown, body: CallBody<T>): Promise<T>
  /** Sign-in calls run one at a time, in the order they were made. */
  readonly runSerializedAuth: PromiseQueue
}

export interface ContextParts {
  state: DemoState
  clock: DemoClock
  scenario: () => MockScenarioId
  session: SessionStore | undefined
}

export function createDemoContext({ state, clock, scenario, session }: ContextParts): DemoContext {
  const calls = createCalls(scenario, clock)
  const idempotency = createIdempotency()
  return {
    ...calls,
    ...idempotency,
    state,
    clock,
    session,
    userId: state.me.id,
    nowText: () => new Date(clock.now()).toISOString(),
    writeOnce: (action, key, requestBody, body) =>
      idempotency.idempotent(action, key, requestBody, () => calls.write(body)),
    runSerializedAuth: createPromiseQueue(),
  }
}
