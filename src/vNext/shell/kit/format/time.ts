import { translate } from '../../../core/i18n/translate'
import { fixed, formatGroupedNumber, NO_VALUE } from './numbers'

const two = (value: number): string => String(value).padStart(2, '0')
const isValid = (date: Date): boolean => !Number.isNaN(date.getTime())
const monthDay = (date: Date): string => `${two(date.getMonth() + 1)}-${two(date.getDate())}`
const yearText = (date: Date): string => String(date.getFullYear()).padStart(4, '0')

/** Month, day and time on this device; with the year when it is not the present one. */
export function formatDateTime(timestamp: string): string {
  const date = new Date(timestamp)
  if (!isValid(date)) return timestamp
  const year = date.getFullYear() === new Date().getFullYear() ? '' : `${yearText(date)}-`
  return `${year}${monthDay(date)} ${two(date.getHours())}:${two(date.getMinutes())}`
}

export function formatDate(timestamp: string): string {
  const date = new Date(timestamp)
  return isValid(date) ? `${yearText(date)}-${monthDay(date)}` : timestamp
}

/** The first moment of a day from a date field, on this device's clock. */
export const dayStartIso = (day: string): string | null => localDay(day)?.toISOString() ?? null

export function dayEndIso(day: string): string | null {
  const date = localDay(day)
  date?.setHours(23, 59, 59, 999)
  return date?.toISOString() ?? null
}

export const startOfLocalDay = (time: number): number => new Date(time).setHours(0, 0, 0, 0)
/** For `useNow`, where only the day counts. */
export const startOfToday = (): number => startOfLocalDay(Date.now())

function localDay(text: string): Date | null {
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})$/.exec(text) ?? []
  const date = new Date(Number(year), Number(month) - 1, Number(day))
  // A day that the month does not have would roll over into the next one.
  return isValid(date) && formatDate(date.toISOString()) === text ? date : null
}

export function formatDuration(ms: number): string {
  if (!Number.isFinite(ms) || ms < 0) return NO_VALUE
  if (ms < 1000) return translate('{n} 毫秒', { n: formatGroupedNumber(Math.round(ms)) })
  if (ms < 60_000) return translate('{n} 秒', { n: fixed(ms / 1000, 1) })
  return minutesAndSeconds(Math.round(ms / 1000))
}

/** A running clock of whole seconds. */
export function formatElapsed(seconds: number): string {
  return seconds < 60 ? translate('{n} 秒', { n: seconds }) : minutesAndSeconds(seconds)
}

export function formatEta(seconds: number): string {
  return seconds < 60
    ? translate('{n} 秒', { n: Math.max(1, Math.ceil(seconds)) })
    : translate('{n} 分钟', { n: Math.ceil(seconds / 60) })
}

/** How long a code from an e-mail stays valid, in whole minutes. */
export function secondsToMinutes(seconds: number | null | undefined): number | null {
  return typeof seconds === 'number' && Number.isFinite(seconds) && seconds > 0
    ? Math.max(1, Math.round(seconds / 60))
    : null
}

function minutesAndSeconds(seconds: number): string {
  return translate('{m} 分 {s} 秒', { m: Math.floor(seconds / 60), s: two(seconds % 60) })
}
