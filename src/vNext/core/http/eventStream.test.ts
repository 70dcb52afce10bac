import { describe, expect, it, vi } from 'vitest'
import type { ChatStreamRequest, StreamEvent } from '../api/types'
import { createMemorySessionStore } from '../session/memory'
import { createHttpQichuanApi } from './client'
import { readChatEvents } from './eventStream'
import { startServer } from './testing'

const frame = (name: string, sequence: unknown, fields: object = {}) =>
  `event: ${name}\ndata: ${JSON.stringify({ requestId: 'r', sequence, ...fields })}\n\n`

const bodyOf = (chunks: Uint8Array[]) =>
  new ReadableStream<Uint8Array>({
    start(controller) {
      for (const chunk of chunks) controller.enqueue(chunk)
      controller.close()
    },
  })

async function read(text: string, chunkSize = text.length * 4): Promise<StreamEvent[]> {
  const bytes = new TextEncoder().encode(text)
  const chunks: Uint8Array[] = []
  for (let start = 0; start < bytes.length; start += chunkSize)
    chunks.push(bytes.slice(start, start + chunkSize))
  const events: StreamEvent[] = []
  for await (const event of readChatEvents(bodyOf(chunks))) events.push(event)
  return events
}

describe('reading a chat reply', () => {
  const reply = `: hello\n\n${frame('delta', 1, { text: '栖川' })}event: delta\ndata: {"requestId":"r",\ndata: "sequence":2,"text":"好"}\n\n${frame('completed', 3)}`

  it.each([
    ['whole', reply, undefined],
    ['byte by byte', reply, 1],
    ['with the other line end, byte by byte', reply.replaceAll('\n', '\r\n'), 1],
  ])('gives the same events %s', async (_, text, chunkSize) => {
    expect(await read(text, chunkSize)).toEqual([
      { type: 'delta', requestId: 'r', sequence: 1, text: '栖川' },
      { type: 'delta', requestId: 'r', sequence: 2, text: '好' },
      { type: 'completed', requestId: 'r', sequence: 3 },
    ])
  })

  it('drops repeated, unknown, unreadable and unfinished frames and all after the end', async () => {
    const events = await read(
      [
        frame('ping', 1),
        `data: ${JSON.stringify({ requestId: 'r', sequence: 1 })}\n\n`,
        frame('delta', '3'),
        'event: delta\ndata: {"requestId"\n\n',
        frame('delta', 1, { text: 'a' }),
        frame('delta', 1, { text: 'other' }),
        frame('delta', 1, { requestId: 's', text: 'b' }),
        frame('cancelled', 2),
        frame('delta', 3, { text: 'late' }),
      ].join(''),
    )
    expect(events.map(event => ('text' in event ? event.text : event.type))).toEqual(['a', 'b', 'cancelled'])
    expect(await read(frame('delta', 1, { text: 'cut short' }).trimEnd())).toEqual([])
  })

  it.each(['delta', 'completed'])('gives the connection back after its last event (%s)', async last => {
    const cancel = vi.fn()
    const body = new ReadableStream<Uint8Array>({
      start: controller => controller.enqueue(new TextEncoder().encode(frame(last, 1))),
      cancel,
    })
    for await (const { type } of readChatEvents(body)) if (type === 'delta') break
    expect([body.locked, cancel.mock.calls.length]).toEqual([false, 1])
  })
})

describe('chat.stream', () => {
  const request = { conversationId: 'c' } as Partial<ChatStreamRequest> as ChatStreamRequest

  it('is sent when it is first read, and ends without a further event once aborted', async () => {
    const { baseUrl, requests } = await startServer([
      to => {
        to.writeHead(200, { 'Content-Type': 'text/event-stream' })
        to.write(frame('delta', 1, { text: 'a' }) + frame('delta', 2, { text: 'b' }))
      },
    ])
    const api = createHttpQichuanApi({ baseUrl, session: createMemorySessionStore() })
    const abort = new AbortController()
    const stream = api.chat.stream(request, { idempotencyKey: 'key', signal: abort.signal })
    await new Promise(resolve => setTimeout(resolve, 20))
    expect(requests).toHaveLength(0)

    const seen: number[] = []
    const reading = (async () => {
      for await (const event of stream) {
        seen.push(event.sequence)
        abort.abort()
      }
    })()
    // The abort either ends the sequence or fails the read under way; both are an end.
    await reading.catch(failure => expect(failure).toHaveProperty('name', 'AbortError'))
    expect(seen).toEqual([1])
    expect(requests[0]).toMatchObject({
      method: 'POST',
      url: '/app/v1/chat/completions',
      headers: { accept: 'text/event-stream', 'idempotency-key': 'key' },
    })
  })

  it('hands on a refusal and a connection that breaks half way', async () => {
    const { baseUrl } = await startServer([
      { status: 402, json: { code: 'INSUFFICIENT_BALANCE' } },
      to => {
        to.writeHead(200)
        to.write(frame('delta', 1), () => setTimeout(() => to.destroy(), 20))
      },
    ])
    const api = createHttpQichuanApi({ baseUrl, session: createMemorySessionStore() })
    const readAll = async () => {
      const events: StreamEvent[] = []
      for await (const event of api.chat.stream(request, { idempotencyKey: 'key' })) events.push(event)
      return events
    }
    await expect(readAll()).rejects.toMatchObject({ code: 'INSUFFICIENT_BALANCE', status: 402 })
    await expect(readAll()).rejects.toThrow('terminated')
  })
})
