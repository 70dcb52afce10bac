import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { laterAnswer } from '../../testing/laterAnswer'
import { createPayStatusPoller, PAY_POLL_INTERVAL_MS } from './payPolling'

const timers = {
  setInterval: (callback: () => void, ms: number) => Number(setInterval(callback, ms)),
  clearInterval: (id: number) => clearInterval(id),
}
const probe = vi.fn<(orderNo: string) => Promise<boolean>>()
const onPaid = vi.fn()
const onGiveUp = vi.fn()
const open = () => createPayStatusPoller({ probe, onPaid, onGiveUp, timers })
const pass = (rounds: number) => vi.advanceTimersByTimeAsync(rounds * PAY_POLL_INTERVAL_MS)

beforeEach(() => {
  vi.useFakeTimers()
  for (const mock of [probe, onPaid, onGiveUp]) mock.mockReset()
  probe.mockResolvedValue(false)
})
afterEach(() => {
  vi.useRealTimers()
})

it('asks a hundred times, whatever fails, and gives up at the next', async () => {
  const poller = open()
  probe.mockRejectedValueOnce(new Error('offline'))
  poller.start('a')
  await vi.advanceTimersByTimeAsync(2999)
  expect(probe).not.toHaveBeenCalled()
  await pass(100)
  expect(probe).toHaveBeenCalledTimes(100)
  expect([onGiveUp.mock.calls, poller.polling()]).toEqual([[], ['a']])
  await pass(1)
  expect(probe).toHaveBeenCalledTimes(100)
  expect([onGiveUp.mock.calls, poller.polling()]).toEqual([[['a']], []])
})

it('tells of a payment once, though several questions were out', async () => {
  const poller = open()
  const answers = [laterAnswer<boolean>(), laterAnswer<boolean>()]
  for (const { promise } of answers) probe.mockReturnValueOnce(promise)
  poller.start('a')
  await pass(2)
  for (const { resolve } of answers) resolve(true)
  await pass(3)
  expect(onPaid.mock.calls).toEqual([['a']])
  expect(probe).toHaveBeenCalledTimes(2)
})

it('is silent while suspended, and starts again only afterwards', async () => {
  const poller = open()
  const answer = laterAnswer<boolean>()
  probe.mockReturnValueOnce(answer.promise)
  poller.start('a')
  await pass(1)
  poller.suspend()
  poller.start('b')
  answer.resolve(true)
  await pass(2)
  expect([poller.polling(), onPaid.mock.calls]).toEqual([[], []])
  poller.resume()
  expect(poller.polling()).toEqual([])
  poller.start('b')
  expect(poller.polling()).toEqual(['b'])
})
