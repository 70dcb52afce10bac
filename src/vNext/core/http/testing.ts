import { createServer, type IncomingHttpHeaders, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { onTestFinished, vi } from 'vitest'
import type { AuthResult } from '../api/types'
import { demoAuthResult } from '../demo/session'

export interface LoggedRequest {
  method: string
  /** Path and query. */
  url: string
  headers: IncomingHttpHeaders
  body: string
}

/** "cut" destroys the socket, which is a real network failure; a function writes by hand. */
export type Answer =
  { status?: number; json?: unknown; text?: string } | 'cut' | ((to: ServerResponse) => void)

/** A backend on the loopback that logs what it is asked; a list answers in order, its last entry for good. */
export async function startServer(
  answers: Answer[] | ((request: LoggedRequest) => Answer | Promise<Answer>),
) {
  const requests: LoggedRequest[] = []
  const server = createServer(async (incoming, outgoing) => {
    let body = ''
    for await (const chunk of incoming) body += chunk
    const request = {
      method: incoming.method ?? '',
      url: incoming.url ?? '',
      headers: incoming.headers,
      body,
    }
    requests.push(request)
    const answer =
      typeof answers === 'function'
        ? await answers(request)
        : answers[Math.min(requests.length, answers.length) - 1]
    if (answer === undefined || answer === 'cut') incoming.socket.destroy()
    else if (typeof answer === 'function') answer(outgoing)
    else {
      outgoing.statusCode = answer.status ?? 200
      outgoing.end(answer.text ?? (answer.json === undefined ? '' : JSON.stringify(answer.json)))
    }
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  const { port } = server.address() as AddressInfo
  return { baseUrl: `http://127.0.0.1:${port}`, requests }
}

export const signIn = (accessToken: string): AuthResult => ({
  ...demoAuthResult,
  accessToken,
  refreshToken: `refresh-${accessToken}`,
})

/** Gives the test a device storage of its own and answers its entries. */
export function stubDeviceStorage(): Map<string, string> {
  const entries = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    get length() {
      return entries.size
    },
    key: (index: number) => [...entries.keys()][index] ?? null,
    getItem: (key: string) => entries.get(key) ?? null,
    setItem: (key: string, value: string) => entries.set(key, value),
    removeItem: (key: string) => entries.delete(key),
    clear: () => entries.clear(),
  })
  return entries
}
