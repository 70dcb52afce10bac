import { translate } from '../../../core/i18n/translate'
import { dropTrailingZeros, fixed, formatGroupedNumber } from './numbers'

/** Money is a whole number of micro-units: one yuan has a million. */
export const MICROUNITS_PER_YUAN = 1_000_000

export interface MoneyFormat {
  /** Puts "+" before amounts that are not negative. */
  readonly signed?: boolean
  readonly symbol?: string
  /** Most decimals to show; without it nothing is rounded away. */
  readonly maxFrac?: number
}

/** At least two decimals, at most six: "¥1.50", "¥2.756789". */
export function formatMoney(
  microunits: number,
  { signed = false, symbol = '¥', maxFrac = 6 }: MoneyFormat = {},
): string {
  const step = 10 ** Math.max(0, 6 - maxFrac)
  const units = Math.round(Math.abs(Math.round(microunits)) / step) * step
  const digits = String(units % MICROUNITS_PER_YUAN).padStart(6, '0')
  const fraction = digits.replace(/0+$/, '').padEnd(2, '0')
  const sign = microunits < 0 ? '-' : signed ? '+' : ''
  return `${sign}${symbol}${formatGroupedNumber(Math.floor(units / MICROUNITS_PER_YUAN))}.${fraction}`
}

/** Always four decimals, so that a balance keeps its width while it runs down. */
export function formatBalance(microunits: number): string {
  const tenThousandths = Math.round(Math.abs(microunits) / 100)
  const whole = formatGroupedNumber(Math.floor(tenThousandths / 10_000))
  const fraction = String(tenThousandths % 10_000).padStart(4, '0')
  return `${microunits < 0 ? '-' : ''}¥${whole}.${fraction}`
}

export function formatPerMillion(microunits: number): string {
  return translate('{price} / 百万', { price: formatMoney(microunits) })
}

export const yuanToMicrounits = (yuan: number): number => Math.round(yuan * MICROUNITS_PER_YUAN)

/** Yuan as people type them: digits with at most two decimals. */
export function parseMoney(text: string, { allowNegative = false } = {}): number | null {
  const trimmed = text.trim()
  return parsePlain(allowNegative ? trimmed.replace(/^-/, '') : trimmed, 2) === null ? null : Number(trimmed)
}

/** Multipliers and prices in forms: digits with at most six decimals. */
export const parseDecimal6 = (text: string): number | null => parsePlain(text.trim(), 6)

function parsePlain(text: string, maxDecimals: number): number | null {
  const [, whole, decimals = ''] = /^(\d+)(?:\.(\d+))?$/.exec(text) ?? []
  if (whole === undefined || decimals.length > maxDecimals) return null
  const value = Number(text)
  // In micro-units it must still count exactly.
  return Number.isSafeInteger(Math.round(value * MICROUNITS_PER_YUAN)) ? value : null
}

const multiplierText = (micros: number, digits: number) =>
  `×${dropTrailingZeros(fixed(micros / 1_000_000, digits))}`

export const formatMultiplier = (multiplierMicros: number): string => multiplierText(multiplierMicros, 6)
export const formatMultiplierShort = (multiplierMicros: number): string => multiplierText(multiplierMicros, 4)
