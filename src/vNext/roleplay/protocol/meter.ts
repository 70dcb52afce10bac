import type { StateboardValue } from '../../core/api/types'

/** A value read as a gauge. */
export interface Meter {
  readonly cur: number
  readonly max: number
  /** How full the gauge is, 0 to 100. */
  readonly pct: number
  readonly label: string
}

const FRACTION_METER_PATTERN = /^\s*(-?\d+(?:\.\d+)?)\s*[/／]\s*(\d+(?:\.\d+)?)\s*$/
const PERCENT_METER_PATTERN = /^\s*(\d+(?:\.\d+)?)\s*%\s*$/
const DECIMAL_PATTERN = /^-?\d+(?:\.\d+)?$/

/** 72, "6/10" and "62%" are gauges; 1200 and "很高" are not. */
export function parseMeter(value: StateboardValue): Meter | null {
  if (typeof value === 'number') {
    return value >= 0 && value <= 100 ? { cur: value, max: 100, pct: value, label: String(value) } : null
  }
  if (typeof value !== 'string') return null

  const [, part, whole] = FRACTION_METER_PATTERN.exec(value) ?? []
  if (part && whole) {
    const [cur, max] = [Number(part), Number(whole)]
    if (!Number.isFinite(cur) || !Number.isFinite(max) || max === 0) return null
    return { cur, max, pct: toPercent((cur / max) * 100), label: `${part}/${whole}` }
  }
  const [, percent] = PERCENT_METER_PATTERN.exec(value) ?? []
  if (!percent) return null
  return { cur: Number(percent), max: 100, pct: toPercent(Number(percent)), label: `${percent}%` }
}

/** The number behind a value, for telling how much it changed. */
export function meterCurrentValue(value: StateboardValue): number | null {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null
  if (typeof value !== 'string') return null
  const meter = parseMeter(value)
  if (meter) return meter.cur
  return DECIMAL_PATTERN.test(value.trim()) ? Number(value) : null
}

const toPercent = (value: number) => Math.min(100, Math.max(0, value))
