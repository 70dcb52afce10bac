import { expect, test, vi } from 'vitest'
import type { MockScenarioId } from '../../core/demo/scenarios'
import { type Calls, createCalls } from './calls'
import { createStillClock, mockDelay } from './clock'
import { adminForbiddenError, networkError } from './errors'
import type { TimedOperation } from './scenarioEffects'

function play(scenario: MockScenarioId) {
  const clock = createStillClock()
  return { clock, calls: createCalls(() => scenario, clock) }
}

const upstream = { code: 'UPSTREAM_ERROR', status: 502, retryable: true }

test.each<[MockScenarioId, keyof Calls, number, unknown]>([
  ['normal', 'read', 400, 'data'],
  ['slow', 'read', 2200, 'data'],
  ['empty', 'read', 400, null],
  ['error', 'read', 400, networkError()],
  ['forbidden', 'read', 400, 'data'],
  ['normal', 'write', 600, 'data'],
  ['slow', 'write', 2600, 'data'],
  ['empty', 'write', 600, 'data'],
  ['error', 'write', 600, networkError()],
  ['empty', 'adminRead', 400, null],
  ['forbidden', 'adminRead', 400, adminForbiddenError()],
])('%s: a %s waits %i ms', async (scenario, kind, wait, outcome) => {
  const { clock, calls } = play(scenario)
  const body = vi.fn(() => 'data' as string | null)
  const call =
    kind === 'write' ? calls.write(body) : calls[kind as 'read' | 'adminRead'](body, { emptyValue: null })
  expect(await call.catch(error => error)).toEqual(outcome)
  expect(clock.waits).toEqual([wait])
  expect(body).toHaveBeenCalledTimes(outcome === 'data' ? 1 : 0)
})

test.each<[TimedOperation, number, number, unknown]>([
  ['images.generate', 1200, 3200, { ...upstream, message: '上游绘图服务暂时不可用，请稍后重试' }],
  ['videos.generate', 900, 2600, { ...upstream, message: '上游视频服务暂时不可用，请稍后重试' }],
  ['speech.transcribe', 700, 3200, networkError()],
  ['chat.stream', 500, 1800, 'error'],
  ['docs.job', 500, 500, 'error'],
])('%s waits and fails in its own way', async (operation, normal, slow, failure) => {
  const waits = await Promise.all(
    (['normal', 'slow'] as const).map(async scenario => {
      const { clock, calls } = play(scenario)
      await calls.begin(operation)
      return clock.waits[0]
    }),
  )
  expect(waits).toEqual([normal, slow])
  expect(
    await play('error')
      .calls.begin(operation)
      .catch(error => error),
  ).toEqual(failure)
})

test('the scenario is the one in which a call began', async () => {
  let scenario: MockScenarioId = 'normal'
  const calls = createCalls(() => scenario, createStillClock())
  const call = calls.write(begunIn => begunIn)
  scenario = 'error'
  expect(await call).toBe('normal')
})

test('a caller cannot change the state through what it was given', async () => {
  const state = { list: [{ name: 'kept' }], file: new Blob(['x']) }
  const given = await play('normal').calls.read(() => state)
  given.list.push({ name: 'added' })
  expect(state.list).toHaveLength(1)
  expect(given.file).toBe(state.file)
})

test('an aborted wait fails as an abort, before and while it runs', async () => {
  const controller = new AbortController()
  const running = mockDelay(60_000, controller.signal)
  controller.abort()
  const failure = { name: 'AbortError', message: 'Aborted' }
  await expect(running).rejects.toMatchObject(failure)
  await expect(mockDelay(60_000, controller.signal)).rejects.toMatchObject(failure)
})
