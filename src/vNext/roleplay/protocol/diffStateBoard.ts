import type { Stateboard, StateboardValue } from '../../core/api/types'
import { meterCurrentValue } from './meter'

export type StateBoardChange =
  | { readonly kind: 'new' }
  | {
      readonly kind: 'items'
      readonly added: readonly StateboardValue[]
      readonly removed: readonly StateboardValue[]
    }
  | {
      readonly kind: 'sub'
      /** By nested name, new minus old. */
      readonly subs: ReadonlyMap<string, number>
      readonly addedNames: readonly string[]
    }
  /** New minus old, never 0. */
  | { readonly kind: 'delta'; readonly delta: number }
  | { readonly kind: 'text' }

export interface StateBoardDiff {
  readonly changed: number
  /** A map, because the model chooses the keys, and one may be "constructor". */
  readonly byKey: ReadonlyMap<string, StateBoardChange>
}

/** What a turn changed. Keys that the new board dropped do not count. */
export function diffStateBoard(previous: Stateboard | null, current: Stateboard): StateBoardDiff {
  const byKey = new Map<string, StateBoardChange>()
  if (previous) {
    for (const [key, value] of Object.entries(current)) {
      const before = ownValue(previous, key)
      const change = before === undefined ? ({ kind: 'new' } as const) : changeOf(before, value)
      if (change) byKey.set(key, change)
    }
  }
  return { changed: byKey.size, byKey }
}

/** "+5", "-12", "0": rounded to two decimals. */
export function formatMeterDelta(delta: number): string {
  const rounded = Math.round(delta * 100) / 100
  return rounded > 0 ? `+${rounded}` : String(rounded)
}

export function jsonEqual(one: unknown, other: unknown): boolean {
  return JSON.stringify(one) === JSON.stringify(other)
}

type NestedBoard = Extract<StateboardValue, Stateboard>

const isNested = (value: StateboardValue): value is NestedBoard =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const ownValue = (board: Stateboard, key: string) => (Object.hasOwn(board, key) ? board[key] : undefined)

function changeOf(before: StateboardValue, after: StateboardValue): StateBoardChange | null {
  if (jsonEqual(before, after)) return null
  if (Array.isArray(before) && Array.isArray(after)) return itemsChange(before, after)
  if (isNested(before) && isNested(after)) return nestedChange(before, after)
  const delta = numericChange(before, after)
  if (delta === null) return { kind: 'text' }
  return delta === 0 ? null : { kind: 'delta', delta }
}

function itemsChange(before: StateboardValue[], after: StateboardValue[]): StateBoardChange | null {
  const added = without(after, before)
  const removed = without(before, after)
  return added.length + removed.length > 0 ? { kind: 'items', added, removed } : null
}

/** The items that the other list lacks. Only single values are ever found there. */
function without(items: StateboardValue[], others: StateboardValue[]): StateboardValue[] {
  const known = new Set(others)
  return items.filter(item => (typeof item === 'object' && item !== null) || !known.has(item))
}

function nestedChange(before: NestedBoard, after: NestedBoard): StateBoardChange | null {
  const subs = new Map<string, number>()
  const addedNames: string[] = []
  for (const [name, value] of Object.entries(after)) {
    const old = ownValue(before, name)
    if (old === undefined) addedNames.push(name)
    else {
      const delta = numericChange(old, value)
      if (delta) subs.set(name, delta)
    }
  }
  return subs.size + addedNames.length > 0 ? { kind: 'sub', subs, addedNames } : null
}

/** Null unless both values read as numbers. */
function numericChange(before: StateboardValue, after: StateboardValue): number | null {
  const [from, to] = [meterCurrentValue(before), meterCurrentValue(after)]
  return from === null || to === null ? null : to - from
}
