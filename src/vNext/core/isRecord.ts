type Fields = Readonly<Record<string, unknown>>

/** Whether a value from outside, such as parsed JSON, has fields that can be asked for. */
export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The same value, or a record without fields: each is examined anyway. */
export const recordOf = (value: unknown): Fields => (isRecord(value) ? value : {})
