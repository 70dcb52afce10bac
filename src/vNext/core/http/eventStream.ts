import type { StreamEvent } from '../api/types'

export const STREAM_EVENT_TYPES: readonly string[] = [
  'delta',
  'reasoning',
  'usage',
  'heartbeat',
  'completed',
  'failed',
  'cancelled',
] satisfies StreamEvent['type'][]

/** After one of these the stream has nothing more to say. */
export const TERMINAL_EVENT_TYPES: readonly string[] = [
  'completed',
  'failed',
  'cancelled',
] satisfies StreamEvent['type'][]

const BLANK_LINE = /\r?\n\r?\n/

/** The events of a chat reply as they arrive, each once, up to the first terminal one. */
export async function* readChatEvents(
  body: ReadableStream<Uint8Array>,
  { signal }: { signal?: AbortSignal | undefined } = {},
): AsyncGenerator<StreamEvent, void> {
  const reader = body.getReader()
  const stopReading = () => {
    reader.cancel(signal?.reason).catch(() => {
      // The abort has already failed the stream; the pending read tells the caller.
    })
  }
  signal?.addEventListener('abort', stopReading)
  try {
    const decoder = new TextDecoder()
    const seen = new Set<string>()
    let buffer = ''
    while (!signal?.aborted) {
      const { done, value } = await reader.read()
      if (done || signal?.aborted) return
      buffer += decoder.decode(value, { stream: true })
      for (let end = BLANK_LINE.exec(buffer); end; end = BLANK_LINE.exec(buffer)) {
        const event = parseSseEvent(buffer.slice(0, end.index))
        buffer = buffer.slice(end.index + end[0].length)
        if (!event) continue
        const key = `${event.requestId}#${event.sequence}`
        if (seen.has(key)) continue
        seen.add(key)
        if (signal?.aborted) return
        yield event
        if (TERMINAL_EVENT_TYPES.includes(event.type)) return
      }
    }
  } finally {
    signal?.removeEventListener('abort', stopReading)
    // Some servers keep the connection open after the last event, and a browser has six of them.
    stopReading()
    reader.releaseLock()
  }
}

/** One frame of the stream, or nothing when it is a comment, of an unknown kind or unreadable. */
export function parseSseEvent(frame: string): StreamEvent | undefined {
  let name = ''
  const data: string[] = []
  for (const line of frame.split(/\r?\n/)) {
    const colon = line.indexOf(':')
    const field = colon < 0 ? line : line.slice(0, colon)
    const value = colon < 0 ? '' : line.slice(colon + 1).replace(/^ /, '')
    if (field === 'event') name = value
    if (field === 'data') data.push(value)
  }
  if (!STREAM_EVENT_TYPES.includes(name)) return undefined
  const event = parseJson(data.join('\n'))
  if (typeof event !== 'object' || event === null || Array.isArray(event)) return undefined
  if (!('requestId' in event) || typeof event.requestId !== 'string') return undefined
  if (!('sequence' in event) || typeof event.sequence !== 'number') return undefined
  return { type: name, ...event } as StreamEvent
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    // A frame that is not JSON is skipped; the stream goes on.
    return undefined
  }
}
