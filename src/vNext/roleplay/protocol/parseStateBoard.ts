import type { Stateboard, StateboardValue } from '../../core/api/types'
import { type Meter, parseMeter } from './meter'

/** Keys that the backend asks every story for. */
export const STATE_BOARD_SCENE_KEY = '时间地点'
export const STATE_BOARD_PRESENT_KEY = '在场角色'

export interface MeterEntry {
  readonly kind: 'meter'
  readonly key: string
  readonly meter: Meter
}

export interface RelationEntry {
  readonly kind: 'relation'
  readonly key: string
  readonly pairs: readonly {
    readonly name: string
    readonly value: StateboardValue
    readonly meter: Meter | null
  }[]
}

export interface ListEntry {
  readonly kind: 'list'
  readonly key: string
  readonly items: readonly StateboardValue[]
}

export interface TextEntry {
  readonly kind: 'text'
  readonly key: string
  readonly text: string | boolean | null
}

/** A state board sorted by how its values are shown, each list in the board's own order. */
export interface ParsedStateBoard {
  readonly scene: string | null
  readonly present: readonly StateboardValue[]
  readonly meters: readonly MeterEntry[]
  readonly relations: readonly RelationEntry[]
  readonly lists: readonly ListEntry[]
  readonly texts: readonly TextEntry[]
}

export function parseStateBoard(board: Stateboard): ParsedStateBoard {
  let scene: string | null = null
  let present: readonly StateboardValue[] = []
  const entries: (MeterEntry | RelationEntry | ListEntry | TextEntry)[] = []
  for (const [key, value] of Object.entries(board)) {
    if (key === STATE_BOARD_SCENE_KEY && typeof value === 'string') scene = value
    else if (key === STATE_BOARD_PRESENT_KEY && Array.isArray(value)) present = value
    else entries.push(classify(key, value))
  }
  return {
    scene,
    present,
    meters: entries.filter(entry => entry.kind === 'meter'),
    relations: entries.filter(entry => entry.kind === 'relation'),
    lists: entries.filter(entry => entry.kind === 'list'),
    texts: entries.filter(entry => entry.kind === 'text'),
  }
}

export function firstStateBoardMeters(parsed: ParsedStateBoard, count: number): readonly MeterEntry[] {
  return parsed.meters.slice(0, count)
}

function classify(key: string, value: StateboardValue): MeterEntry | RelationEntry | ListEntry | TextEntry {
  if (Array.isArray(value)) return { kind: 'list', key, items: value }
  if (typeof value === 'object' && value !== null) {
    const pairs = Object.entries(value).map(([name, inner]) => ({
      name,
      value: inner,
      meter: parseMeter(inner),
    }))
    return { kind: 'relation', key, pairs }
  }
  const meter = parseMeter(value)
  if (meter) return { kind: 'meter', key, meter }
  return { kind: 'text', key, text: typeof value === 'number' ? String(value) : value }
}
