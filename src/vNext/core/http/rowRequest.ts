import type { Row } from '../api/row'
import { API_ERROR_CODES, createApiError, httpStatusMessage } from '../errors'
import { timeZoneOffsetMinutes } from './requestCore'
import type { RequestOptions } from './types'

/** The request that one call of an operation makes. */
export function rowRequest(row: Row, args: readonly unknown[]): { path: string; options: RequestOptions } {
  const options: RequestOptions = { method: row.method, auth: row.auth, retryOnNetworkError: row.retry }
  const query: Record<string, unknown> = {}
  let fields = row.body
  let path = row.path

  row.slots.forEach((slot, index) => {
    const value = args[index]
    switch (slot.to) {
      case 'path':
        path = path.replace(`{${slot.name}}`, () => pathSegment(value))
        break
      case 'param':
        setParam(query, slot.name, value)
        break
      case 'params': {
        const record = (value ?? {}) as Record<string, unknown>
        for (const name of slot.names ?? Object.keys(record)) {
          setParam(query, name, record[name.replace(/=.*/, '')])
        }
        break
      }
      case 'body':
        options.body = value
        break
      case 'field':
        fields = { ...fields, ...(!(slot.optional && !value) && { [slot.name]: value }) }
        break
      case 'key':
        options.idempotencyKey = value as string
        break
      case 'signal':
        options.signal = value as AbortSignal | undefined
        break
      case 'options':
        options.signal = (value as { signal?: AbortSignal } | undefined)?.signal
        break
    }
  })

  if (row.tzOffset) query.tzOffset = timeZoneOffsetMinutes()
  options.query = { ...query, ...row.query }
  if (fields) options.body = fields
  return { path, options }
}

function setParam(query: Record<string, unknown>, name: string, value: unknown): void {
  const [key = name, flagText] = name.split('=')
  if (flagText === undefined) query[key] = value
  else if (value) query[key] = flagText
}

/** One value inside a path. These three would change which address is meant, so they are never sent. */
export function pathSegment(value: unknown): string {
  const text = String(value ?? '')
  if (text === '' || text === '.' || text === '..') {
    throw createApiError({ code: API_ERROR_CODES.NOT_FOUND, message: httpStatusMessage(404) })
  }
  return encodeURIComponent(text)
}
