import type { MockScenarioId } from '../../core/demo/scenarios'
import { withMedia } from '../media/clip'
import type { DemoClock } from './clock'
import { copyRecords } from './copies'
import { adminForbiddenError } from './errors'
import { failureOf, type TimedOperation, waitOf } from './scenarioEffects'

/** Reads and changes the state in one step; gets the scenario that the call began in. */
export type CallBody<T> = (scenario: MockScenarioId) => T

export interface ReadOptions<T> {
  /** What the call answers while there is no data; null counts as a value. */
  emptyValue?: T
}

/** How operations run. Every call reads the scenario once, at its start, and answers copies of the state. */
export interface Calls {
  read<T>(body: CallBody<T>, options?: ReadOptions<NoInfer<T>>): Promise<T>
  write<T>(body: CallBody<T>): Promise<T>
  /** A read that only administrators may make. */
  adminRead<T>(body: CallBody<T>, options?: ReadOptions<NoInfer<T>>): Promise<T>
  /** The wait and the failure of an operation with a timing of its own; answers the scenario it began in. */
  begin(operation: TimedOperation, signal?: AbortSignal | null): Promise<MockScenarioId>
}

export function createCalls(scenario: () => MockScenarioId, clock: DemoClock): Calls {
  const calls: Calls = {
    async begin(operation, signal) {
      const current = scenario()
      await clock.wait(waitOf(operation, current), signal)
      const failure = failureOf(operation, current)
      if (failure) throw failure
      return current
    },
    async read(body, { emptyValue } = {}) {
      const current = await calls.begin('read')
      return withMedia(
        copyRecords(current === 'empty' && emptyValue !== undefined ? emptyValue : body(current)),
      )
    },
    async write(body) {
      return withMedia(copyRecords(body(await calls.begin('write'))))
    },
    async adminRead(body, options) {
      if (scenario() !== 'forbidden') return calls.read(body, options)
      await clock.wait(waitOf('read', 'forbidden'))
      throw adminForbiddenError()
    },
  }
  return calls
}
