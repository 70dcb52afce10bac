import { expect, test, vi } from 'vitest'
import { createIdempotency } from './idempotency'
import { replayableStream, streamOf } from './replayableStream'

async function readAll<T>(stream: AsyncIterable<T>): Promise<T[]> {
  const events: T[] = []
  for await (const event of stream) events.push(event)
  return events
}

test('overlapping calls with the same body, in any order of its fields, share one run', async () => {
  const { idempotent } = createIdempotency()
  const run = vi.fn(async () => ({ id: 1 }))
  const first = idempotent('op', 'key', { a: 1, b: { c: 2, d: undefined } }, run)
  const second = idempotent('op', 'key', { b: { c: 2 }, a: 1 }, run)
  // The run waits for its entry to stand.
  expect(run).not.toHaveBeenCalled()
  expect(await Promise.all([first, second])).toEqual([{ id: 1 }, { id: 1 }])
  expect(run).toHaveBeenCalledTimes(1)
})

test('a repeated call gets the result as it was, whatever became of the state and of earlier copies', async () => {
  const { idempotent } = createIdempotency()
  const record = { balance: 5 }
  const call = () => idempotent('op', 'key', {}, () => record)
  const first = await call()
  first.balance = 1
  record.balance = 2
  expect(await call()).toEqual({ balance: 5 })
})

test('a key is refused for another body and free for another action', async () => {
  const { idempotent } = createIdempotency()
  const run = vi.fn(() => 'done')
  await idempotent('op', 'key', { n: 1 }, run)
  await expect(idempotent('op', 'key', { n: 2 }, run)).rejects.toMatchObject({
    code: 'IDEMPOTENCY_KEY_REUSED',
    status: 409,
    message: '同一幂等键不能用于不同请求内容',
  })
  expect(run).toHaveBeenCalledTimes(1)
  expect(await idempotent('other', 'key', { n: 2 }, run)).toBe('done')
})

test('a failure reaches everyone who waits and forgets the key at once', async () => {
  const { idempotent } = createIdempotency()
  const run = vi.fn(() => 'done').mockRejectedValueOnce(new Error('no'))
  const call = () => idempotent('op', 'key', {}, run)
  const retried = call().catch(() => call())
  await expect(call()).rejects.toThrow('no')
  expect(await retried).toBe('done')
  expect(run).toHaveBeenCalledTimes(2)
})

test('a repeated streaming call reads every event again, from a source that ran once', async () => {
  const { idempotent } = createIdempotency()
  let runs = 0
  async function* source() {
    runs++
    yield { text: 'a' }
    yield { text: 'b' }
  }
  const call = () => streamOf(idempotent('chat', 'key', {}, () => replayableStream(source())))
  const leaver = call()[Symbol.asyncIterator]()
  expect((await leaver.next()).value).toEqual({ text: 'a' })
  await leaver.return?.()
  expect(await Promise.all([readAll(call()), readAll(call())])).toEqual(
    Array(2).fill([{ text: 'a' }, { text: 'b' }]),
  )
  expect(runs).toBe(1)
})

test('a stream that fails gives its events, then the error, and frees its key', async () => {
  const { idempotent } = createIdempotency()
  const source = vi.fn(async function* () {
    yield 'a'
    throw new Error('broken')
  })
  const call = () => streamOf(idempotent('chat', 'key', {}, () => replayableStream(source())))
  const seen: string[] = []
  const read = async () => {
    for await (const event of call()) seen.push(event)
  }
  await expect(read()).rejects.toThrow('broken')
  await expect(read()).rejects.toThrow('broken')
  expect(seen).toEqual(['a', 'a'])
  expect(source).toHaveBeenCalledTimes(2)
})
