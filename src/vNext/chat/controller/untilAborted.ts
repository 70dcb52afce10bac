/** The entries of a source until it ends. An abort ends the wait at once, whatever the source does about it. */
export async function* untilAborted<T>(source: AsyncIterable<T>, signal: AbortSignal): AsyncGenerator<T> {
  signal.throwIfAborted()
  const entries = source[Symbol.asyncIterator]()
  let giveUp = () => {}
  const aborted = new Promise<never>((_, reject) => {
    giveUp = () => reject(signal.reason)
  })
  aborted.catch(() => {})
  signal.addEventListener('abort', giveUp)
  try {
    for (;;) {
      const next = await Promise.race([entries.next(), aborted])
      if (next.done) return
      yield next.value
    }
  } finally {
    signal.removeEventListener('abort', giveUp)
    // Not awaited: a source that hangs would hold the page.
    entries.return?.().catch(() => {})
  }
}
