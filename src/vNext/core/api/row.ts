/** Where one argument of an operation goes in its request. */
export type Slot =
  | { readonly to: 'path'; readonly name: string }
  | { readonly to: 'param'; readonly name: string }
  /** A record of which the named fields become parameters; without names, every field. */
  | { readonly to: 'params'; readonly names?: readonly string[] }
  | { readonly to: 'body' }
  | { readonly to: 'field'; readonly name: string; readonly optional?: boolean }
  | { readonly to: 'key' }
  | { readonly to: 'signal' }
  /** A record that may hold a `signal`. */
  | { readonly to: 'options' }

/** How an answer is read: as JSON when there is any, as JSON whatever the status, as a file, not at all. */
export type Reading = 'json' | 'always' | 'file' | 'dropped'

/** One operation as data: the request that its arguments make and how the answer is read. */
export interface Row<Slots extends readonly Slot[] = readonly Slot[]> {
  readonly method: string
  readonly path: string
  /** One for each argument, in call order. */
  readonly slots: Slots
  /** Sent with every call, beside what the arguments give. */
  readonly query?: Readonly<Record<string, string>>
  readonly body?: Readonly<Record<string, unknown>>
  /** Sends the device's offset, so that the server counts the user's own days. */
  readonly tzOffset?: boolean
  /** False for requests that need no session. */
  readonly auth?: boolean
  /** Sent once more after a network failure although it is no GET. */
  readonly retry?: boolean
  readonly read?: Reading
  /** Takes as long as it takes: a file is sent, or a model works before the backend answers. */
  readonly patient?: boolean
  /** The file behind the address never changes: it is kept for as long as the page and its user stay. */
  readonly lasting?: boolean
  /** Asked at the start, when the token is gone: the session is renewed first, not after a refusal. */
  readonly wakes?: boolean
  /** The one field of the answer that callers get. */
  readonly unwrap?: string
}

type PathSlot = { readonly to: 'path'; readonly name: string }
type PathSlots<Path extends string> = Path extends `${string}{${string}}${infer Rest}`
  ? [PathSlot, ...PathSlots<Rest>]
  : []

const method =
  (name: string) =>
  <Path extends string, Slots extends readonly Slot[]>(
    path: Path,
    ...slots: Slots
  ): Row<[...PathSlots<Path>, ...Slots]> => {
    const names = Array.from(path.matchAll(/{(\w+)}/g), ([, name]) => name)
    const pathSlots = names.map(name => ({ to: 'path', name })) as PathSlots<Path>
    return { method: name, path: `app/v1/${path}`, slots: [...pathSlots, ...slots] }
  }

// The arguments named in a path come first, in its order; the slots tell where the others go.
export const get = method('GET')
export const post = method('POST')
export const put = method('PUT')
export const patch = method('PATCH')
export const del = method('DELETE')

export const BODY = { to: 'body' } as const
export const KEY = { to: 'key' } as const
export const SIGNAL = { to: 'signal' } as const
export const OPTIONS = { to: 'options' } as const

/** A parameter or field name; "name=text" is a flag, sent as that text and only while it is set. */
export const param = (name: string) => ({ to: 'param', name }) as const
export const params = (...names: string[]) => ({ to: 'params', names }) as const
export const ALL_PARAMS = { to: 'params' } as const
export const pageQuery = (...more: string[]) => params('cursor', 'limit', ...more)
export const field = (name: string) => ({ to: 'field', name }) as const
/** A field left out while it is empty; the body is sent all the same. */
export const optionalField = (name: string) => ({ to: 'field', name, optional: true }) as const
