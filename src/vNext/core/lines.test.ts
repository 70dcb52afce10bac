import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { createNetworkError } from './errors'
import { parseApiLines } from './lineList'
import { createApiLineManager } from './lines'

const [A, B, C] = ['https://a.example', 'https://b.example', 'https://c.example'] as const

/** Lines that answer after the given time; one without a time never does. */
function network(times: Record<string, number | null>, stored?: unknown) {
  const record = { value: stored }
  const fetchFn = vi.fn<typeof fetch>(
    (input, init) =>
      new Promise((resolve, reject) => {
        const ms = times[new URL(String(input)).origin] ?? null
        if (ms !== null) setTimeout(() => resolve(new Response('{}')), ms)
        init?.signal?.addEventListener('abort', () => reject(init.signal?.reason))
      }),
  )
  const lines = createApiLineManager({
    lines: Object.keys(times),
    storage: {
      getJson: () => record.value,
      setJson: (_, value) => {
        record.value = value
        return true
      },
    },
    fetchFn,
  })
  return { lines, fetchFn, record }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'info').mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
})

describe('API lines', () => {
  it.each([
    ['clearly faster', { [A]: 1000, [B]: 700 }, B],
    ['faster by too small a share', { [A]: 1000, [B]: 750 }, A],
    ['faster by too few milliseconds', { [A]: 400, [B]: 210 }, A],
    ['the first of two equals, when the active line is gone', { [A]: null, [B]: 300, [C]: 300 }, B],
    ['none answers', { [A]: null, [B]: null }, A],
  ])('chooses a line: %s', async (_, times, expected) => {
    const { lines, record } = network(times)
    const probe = lines.probe('启动')
    await vi.advanceTimersByTimeAsync(5000)
    await probe
    expect(lines.getActiveBase()).toBe(expected)
    expect(record.value).toEqual(expected === A ? undefined : { base: expected, at: expect.any(Number) })
  })

  it('does not take a hotel’s sign-in page for the backend', async () => {
    const fetchFn: typeof fetch = async address =>
      new Response(String(address).startsWith(B) ? '{}' : '<html>')
    const lines = createApiLineManager({ lines: [A, B], storage: null, fetchFn })
    await lines.probe('启动')
    expect(lines.getActiveBase()).toBe(B)
  })

  it('starts with the remembered line while it is still configured', () => {
    expect(network({ [A]: 1, [B]: 1 }, { base: `${B}/`, at: 1 }).lines.getActiveBase()).toBe(B)
    expect(network({ [A]: 1, [B]: 1 }, { base: C, at: 1 }).lines.getActiveBase()).toBe(A)
  })

  it('sends every request to the active line, and nothing else there', async () => {
    const { lines } = network({ [A]: 1, [B]: 1 }, { base: B, at: 1 })
    const send = vi.fn<typeof fetch>(async () => new Response())
    const wrapped = lines.wrapFetch(send)
    for (const address of [`${A}/app/v1`, new URL(`${A}/x`), `${A}?q=1`, `${A}.evil.test/x`, `${A}:81/x`]) {
      await wrapped(address)
    }
    expect(send.mock.calls.map(([address]) => address)).toEqual([
      `${B}/app/v1`,
      `${B}/x`,
      `${B}?q=1`,
      `${A}.evil.test/x`,
      `${A}:81/x`,
    ])
  })

  it('probes after a network failure, at most every 30 seconds, and not after a cancelled request', async () => {
    const { lines } = network({ [A]: 10, [B]: 10 })
    const failWith = (error: unknown, signal?: AbortSignal) =>
      lines
        .wrapFetch(() => Promise.reject(error))(A, { signal: signal ?? null })
        .catch(() => {})
    const probesAfter = async (ms: number, ...failure: Parameters<typeof failWith>) => {
      await vi.advanceTimersByTimeAsync(ms)
      await failWith(...failure)
      return lines.getState().probing
    }
    const cutOff = new TypeError('Failed to fetch')
    const cancelled = new DOMException('gone', 'AbortError')
    expect(await probesAfter(0, cancelled, AbortSignal.abort())).toBe(false)
    expect(await probesAfter(0, cutOff)).toBe(true)
    expect(await probesAfter(10_000, cutOff)).toBe(false)
    // Given up for want of an answer.
    expect(await probesAfter(21_000, cancelled, AbortSignal.abort(createNetworkError()))).toBe(true)
  })
})

it('reads the build setting of further lines', () => {
  const setting = ` ${B}/ ,${A}, ftp://x, http://plain.example, ${B},,${C}//,http://localhost:81`
  expect(parseApiLines(setting, `${A}/`)).toEqual([B, C, 'http://localhost:81'])
})
