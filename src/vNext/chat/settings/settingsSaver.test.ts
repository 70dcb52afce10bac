/*
 * Drives the saver with fake timers to check its delay, closing, repetition, failure and
 * withdrawal.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createSettingsSaver, SETTINGS_SAVE_DELAY_MS } from './settingsSaver'

const onSaved = vi.fn()
const store = vi.fn(async () => true)
/**
 * Every field reads 'old' as stored, so saving 'old' counts as no change.
 */
const makeSaver = () => createSettingsSaver<'name' | 'limit'>({ stored: () => 'old', onSaved })

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.clearAllMocks()
})

it('saves once the typing rests, with a word', async () => {
  const saver = makeSaver()
  saver.saveSoon('name', 'n', store)
  await vi.advanceTimersByTimeAsync(SETTINGS_SAVE_DELAY_MS - 1)
  // Restarts the delay: 1398 ms pass in total without a save.
  saver.saveSoon('name', 'new', store)
  await vi.advanceTimersByTimeAsync(SETTINGS_SAVE_DELAY_MS - 1)
  expect(store).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  // The value was already sent by the timer, so flushing adds no second call.
  saver.flush()
  expect([store.mock.calls.length, onSaved.mock.calls.length]).toEqual([1, 1])
})

it('saves what is typed when the form closes, once and silently', async () => {
  const saver = makeSaver()
  saver.saveSoon('name', 'new', store)
  // Equal to the stored value, hence the single call expected below.
  saver.saveSoon('limit', 'old', store)
  saver.flush()
  await vi.runAllTimersAsync()
  expect([store.mock.calls.length, onSaved.mock.calls.length]).toEqual([1, 0])
})

it('sends a released value once, and again after a failure', async () => {
  const saver = makeSaver()
  const refused = vi.fn(async () => false)
  saver.save('limit', 5, store)
  saver.save('limit', 5, store)
  expect(store).toHaveBeenCalledOnce()
  saver.save('limit', 6, refused)
  // Lets the refusal settle; until then the saver holds 6 as sent and would skip the repetition.
  await vi.runAllTimersAsync()
  saver.save('limit', 6, refused)
  expect(refused).toHaveBeenCalledTimes(2)
})

it('forgets a name that was emptied before it was saved', async () => {
  const saver = makeSaver()
  saver.saveSoon('name', 'new', store)
  saver.forget('name')
  // Finds nothing to send, as `forget` removed both the entry and its timer.
  saver.flush()
  await vi.runAllTimersAsync()
  expect(store).not.toHaveBeenCalled()
})
