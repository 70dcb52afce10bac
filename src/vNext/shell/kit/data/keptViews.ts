import { isRecord } from '../../../core/isRecord'
import { acceptsLocalData } from '../../../core/storage/caches'
import { keptViewsKey } from '../../../core/storage/keys'
import { tabStorage } from '../../../core/storage/safe'

/** Where a page keeps one value: under its name, for one user, with one entry of the browser's history. */
export interface KeptPlace {
  readonly userId: string
  readonly entryId: string
  readonly name: string
}

/** How many entries are remembered. */
const MAX_ENTRIES = 50

type Values = Readonly<Record<string, unknown>>
/** By entry; the one that was written last stands at the end. */
type Views = readonly (readonly [entryId: string, values: Values])[]

/** The stored value, or undefined. */
export function readKept({ userId, entryId, name }: KeptPlace): unknown {
  const values = valuesOf(readViews(userId), entryId)
  return Object.hasOwn(values, name) ? values[name] : undefined
}

export function writeKept({ userId, entryId, name }: KeptPlace, value: unknown): void {
  if (!acceptsLocalData(userId)) return
  const views = readViews(userId)
  const others = views.filter(([id]) => id !== entryId).slice(1 - MAX_ENTRIES)
  const values = { ...valuesOf(views, entryId), [name]: value }
  tabStorage.setJson(keptViewsKey(userId), [...others, [entryId, values]])
}

/** Of all users: every page opens as if for the first time. */
export function forgetViews(): void {
  const prefix = keptViewsKey('')
  for (const key of tabStorage.keys()) if (key.startsWith(prefix)) tabStorage.remove(key)
}

/**
 * Whether a stored value can stand where the sample stands: of the same type, a record with the same fields.
 * What is nothing in the sample may be any word, number or yes and no.
 */
export function isAlike<T>(stored: unknown, sample: T): stored is T {
  if (sample === null || sample === undefined) return stored === null || typeof stored !== 'object'
  if (Array.isArray(sample)) return Array.isArray(stored)
  if (!isRecord(sample)) return typeof stored === typeof sample
  return (
    isRecord(stored) &&
    Object.keys(stored).every(field => Object.hasOwn(sample, field)) &&
    Object.entries(sample).every(([field, part]) => isAlike(stored[field], part))
  )
}

const valuesOf = (views: Views, entryId: string): Values => views.find(([id]) => id === entryId)?.[1] ?? {}

function readViews(userId: string): Views {
  const stored = tabStorage.getJson(keptViewsKey(userId))
  return Array.isArray(stored) ? stored.filter(isView) : []
}

const isView = (view: unknown): view is Views[number] =>
  Array.isArray(view) && typeof view[0] === 'string' && isRecord(view[1])
