export const HOUR_MS = 3_600_000
export const DAY_MS = 24 * HOUR_MS

/** The calendar day in UTC+8, as "YYYY-MM-DD". */
export function businessDay(epochMs: number): string {
  return new Date(epochMs + 8 * HOUR_MS).toISOString().slice(0, 10)
}

export function addBusinessDays(day: string, count: number): string {
  return businessDay(Date.parse(`${day}T00:00:00+08:00`) + count * DAY_MS)
}

/** The calendar day of the device, as "YYYY-MM-DD". */
export function localDay(date: Date): string {
  const two = (value: number) => String(value).padStart(2, '0')
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
}
