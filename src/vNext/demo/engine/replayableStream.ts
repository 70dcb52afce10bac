import { copyRecords } from './copies'

/** Under this key a replayable stream holds the promise of its source's end. */
export const STREAM_COMPLETION = Symbol('mock-idempotency-stream-completion')

export interface ReplayableStream<T> extends AsyncIterable<T> {
  readonly [STREAM_COMPLETION]: Promise<void>
}

/**
 * A one-shot source as a stream that can be read any number of times, always from the first event.
 * The first reader starts the source, which then runs to its end whether or not anyone still reads.
 */
export function replayableStream<T>(source: AsyncIterable<T>): ReplayableStream<T> {
  const events: T[] = []
  let waiting: (() => void)[] = []
  let state: 'idle' | 'running' | 'ended' = 'idle'
  let complete = () => {}
  let fail = (_error: unknown) => {}
  const completion = new Promise<void>((resolve, reject) => {
    complete = resolve
    fail = reject
  })
  // Every reader awaits it at the end; without readers left, nobody needs to hear of a failure.
  completion.catch(() => {})

  const wakeReaders = () => {
    const readers = waiting
    waiting = []
    for (const wake of readers) wake()
  }

  async function drain() {
    state = 'running'
    try {
      for await (const event of source) {
        events.push(copyRecords(event))
        wakeReaders()
      }
      complete()
    } catch (error) {
      fail(error)
    }
    state = 'ended'
    wakeReaders()
  }

  async function* read(): AsyncGenerator<T> {
    if (state === 'idle') void drain()
    for (let position = 0; ; ) {
      const next = events.slice(position, position + 1)
      position += next.length
      if (next.length > 0) yield* next.map(copyRecords)
      else if (state === 'ended') return await completion
      else await new Promise<void>(resolve => waiting.push(resolve))
    }
  }

  return { [STREAM_COMPLETION]: completion, [Symbol.asyncIterator]: read }
}

/** A stream that is still being opened, handed out at once; a failure to open it reaches the reader. */
export function streamOf<T>(opening: Promise<AsyncIterable<T>>): AsyncIterable<T> {
  opening.catch(() => {})
  return {
    async *[Symbol.asyncIterator]() {
      yield* await opening
    },
  }
}
