import { translate } from '../../../core/i18n/translate'

/** Stands for a missing or impossible value. */
export const NO_VALUE = '—'

/** The decimal text with exactly `digits` decimals; halves go up, which toFixed does not always do. */
export function fixed(value: number, digits: number): string {
  // A half may come out a hair too small: 1.005 * 100 is 100.49999999999999.
  const scaled = Math.round(Number((value * 10 ** digits).toPrecision(15)))
  const text = String(Math.abs(scaled)).padStart(digits + 1, '0')
  const whole = text.slice(0, text.length - digits)
  return `${scaled < 0 ? '-' : ''}${whole}${digits > 0 ? `.${text.slice(-digits)}` : ''}`
}

export const dropTrailingZeros = (decimal: string): string =>
  decimal.includes('.') ? decimal.replace(/\.?0+$/, '') : decimal

/** A whole number with commas between every three digits. */
export const groupDigits = (whole: string): string => whole.replace(/\B(?=(\d{3})+$)/g, ',')

/** Commas between every three digits, whatever the browser's own language would do. */
export function formatGroupedNumber(value: number): string {
  const text = Number.isInteger(value) ? String(value) : dropTrailingZeros(fixed(value, 3))
  const [whole = '', fraction] = text.split('.')
  return fraction === undefined ? groupDigits(whole) : `${groupDigits(whole)}.${fraction}`
}

export function formatCount(value: unknown): string {
  return typeof value === 'number' && Number.isFinite(value) ? formatGroupedNumber(value) : NO_VALUE
}

const tenthsOf = (unit: number, count: number): number => Math.round(count / (unit / 10)) / 10

export function formatTokenCount(value: number): string {
  const count = Math.max(0, Math.round(value))
  if (count < 1000) return String(count)
  if (count < 10_000) return `${tenthsOf(1000, count)}k`
  if (count < 1_000_000) return `${Math.round(count / 1000)}k`
  return `${tenthsOf(1_000_000, count)}M`
}

export function formatCompactCount(value: number): string {
  const count = Math.max(0, Math.round(value))
  if (count < 1000) return String(count)
  if (count < 100_000) return `${tenthsOf(1000, count)}K`
  if (count < 1_000_000) return `${Math.round(count / 1000)}K`
  return `${tenthsOf(1_000_000, count)}M`
}

/** "20 万" in Chinese, "200K" in English; sizes that are no round number of 万 read the same in both. */
export function formatContextWindow(tokens: number): string {
  if (tokens >= 10_000 && tokens % 10_000 === 0) {
    const isRoundMillion = tokens >= 1_000_000 && tokens % 100_000 === 0
    const west = isRoundMillion
      ? `${tenthsOf(1_000_000, tokens)}M`
      : `${formatGroupedNumber(Math.round(tokens / 1000))}K`
    return translate('{n} 万', { n: formatGroupedNumber(tokens / 10_000), west })
  }
  return tokens >= 1000 ? `${Math.round(tokens / 1000)}K` : String(tokens)
}

export const formatPercent = (ratio: number, digits = 1): string => `${fixed(ratio * 100, digits)}%`

const KB = 1024
const MB = KB * KB

export function formatBytes(bytes: number): string {
  if (bytes < KB) return `${bytes} B`
  return bytes < MB ? `${fixed(bytes / KB, 0)} KB` : `${fixed(bytes / MB, 1)} MB`
}
