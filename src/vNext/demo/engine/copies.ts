const isRecord = (value: object): value is Record<string, unknown> => {
  const prototype = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}

/** A deep copy of lists, maps, sets and plain records; binaries, streams and functions are passed on as they are. */
export function copyRecords<T>(value: T): T
export function copyRecords(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(copyRecords)
  if (value instanceof Map) return new Map(Array.from(value, copyRecords))
  if (value instanceof Set) return new Set(Array.from(value, copyRecords))
  if (!isRecord(value) || Symbol.asyncIterator in value) return value
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, copyRecords(entry)]))
}

/** A copy as it would come over the wire: absent fields are gone. Streams are passed on. */
export function cloneResult<T>(value: T): T {
  if (value === undefined) return value
  if (typeof value === 'object' && value !== null && Symbol.asyncIterator in value) return value
  return JSON.parse(JSON.stringify(value))
}
